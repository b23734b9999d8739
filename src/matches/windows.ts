/** The windows of the match feature. This module is lazy-loaded. */
export { banPick } from './ban/banPick.ts';
export { hezongSet } from './battle/hezongSet.ts';
export { zhandou } from './battle/zhandou.ts';
export { editeMap } from './loadout/editeMap.ts';
export { editSkill } from './loadout/editSkill.ts';
export { editZS } from './loadout/editZS.ts';
export { matchRules } from './lobby/matchRules.ts';
export { pvpWindow } from './lobby/pvpWindow.ts';
export { pvpEndGame } from './result/pvpEndGame.ts';
export { giftWindow } from './rewards/giftWindow.ts';
