/** The pet screen and its windows. They form one lazy-loaded chunk, which is fetched once the battle is running. */
export { petAlbum, petSets } from './albumWindows.ts';
export { petGear, petRecycle } from './gearEquip.ts';
export { petWindow } from './petWindow.ts';
export { petRelics } from './relicsWindow.ts';
export { petFood, petHelp } from './roomWindows.ts';
export { petTravel } from './travelWindow.ts';
