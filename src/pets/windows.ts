/** The room of the pets and all that opens from it, as one piece of code that comes once the battle runs. */
export { petAlbum, petSets } from './albumWindows.ts';
export { petGear, petRecycle } from './gearEquip.ts';
export { petRelics } from './relicsWindow.ts';
export { petWindow } from './room.ts';
export { petFood, petHelp } from './roomWindows.ts';
export { petTravel } from './travelWindow.ts';
