import type { StoreTab } from '../contracts/store.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { Store } from '../singletons.ts';
import { notEnoughLayout } from './notEnoughLayout.ts';

/** Popup for missing items that the store sells. `leave` closes the window that needs them before the store opens. */
export const itemNotEnough: WindowKind<[text: string, tab: StoreTab, leave?: () => void]> = {
  bundles: ['shared'],
  make(text, tab, leave) {
    const { node, parts } = notEnoughLayout();
    parts.text.text = text;
    parts.goBtn.tapped = () =>
      node.close(() => {
        leave?.();
        Store?.show(tab);
      });
    return node;
  },
};
