import type { WindowKind } from '../../contracts/windows.ts';
import { Global, game, PlayerInfo, runs } from '../../singletons.ts';
import { connectSpeedSwitch } from './boostWindows.ts';
import { CREAZY_BAR, creazyLayout } from './creazyLayout.ts';
import { CREAZY_GOALS } from './creazyRules.ts';

/** Window that shows the progress towards the crazy state, and its advantages. */
export const creazyNode: WindowKind = {
  bundles: ['shared'],
  button: 'creazyBtn',
  hasRedDot: () => !Global.payGame && PlayerInfo.userData.todyAdTimes === 0,
  make() {
    const { node, parts } = creazyLayout(game.getCreazyType() === 2 && runs.doubleSpeed.on);
    const [half, full] = CREAZY_GOALS;
    const videos = PlayerInfo.userData.todyAdTimes;
    parts.bar.active = videos > 0;
    parts.bar.width = CREAZY_BAR * Math.min(1, videos / full);
    parts.half.active = videos >= half;
    parts.full.active = videos >= full;
    connectSpeedSwitch(parts.speedSwitch);
    return node;
  },
};
