import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { host } from '../../host/index.ts';
import { PlayerInfo } from '../../singletons.ts';
import { resetLayout } from './resetLayout.ts';

/** Resets the account. It only exists on this device, so it is enough to delete what is stored here. */
export const deleteCheck: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = resetLayout();
    const { sure, confirm } = parts;
    confirm.enabled = false;
    sure.changed = (on) => {
      confirm.enabled = on;
    };
    confirm.tapped = () => {
      if (PlayerInfo.forgetAll()) host.restart();
      else tip('重置失败，请稍后再试');
    };
    return node;
  },
};
