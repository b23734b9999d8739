/**
 * The windows of research, forge, crystal library, runes and star cannons. They form one lazy-loaded chunk, which is
 * fetched once the battle is running.
 */
export { crystalPicker } from './cannon/crystalPicker.ts';
export { starCannon } from './cannon/starCannonScreen.ts';
export { bookHall, starCannonAttr, starCannonHelp, starMaterials } from './cannon/starCannonWindows.ts';
export { changePao } from './forge/forge.ts';
export { forgeBatch, forgeOdds, towerActivation, towerHelp, towerOverview, towerWash } from './forge/forgeWindows.ts';
export { crystalDetails } from './library/crystalDetails.ts';
export { crystalHelp, equipWindow } from './library/library.ts';
export { normalDetails } from './research/cannonPanel.ts';
export { fastLvUp } from './research/medalUpgrade.ts';
export { stoneBuyNode } from './runeBoard/chestWindow.ts';
export { stoneNode } from './runeBoard/runeBoardWindow.ts';
export { stoneBookNode } from './runeBoard/runeListWindow.ts';
export { stoneAttrNode, stoneChangeNode, stoneLvUpNode } from './runeBoard/slotWindows.ts';
