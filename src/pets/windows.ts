/** The pet screen and its windows. They form one lazy-loaded chunk, which is fetched once the battle is running. */
export { petAlbum, petSets } from './albumWindows.ts';
export { petGear, petRecycle } from './gearWindow.ts';
export { petFood, petHelp } from './petFoodWindow.ts';
export { petWindow } from './petWindow.ts';
export { petRelics } from './relicsWindow.ts';
export { petTravel } from './travelWindow.ts';
