/** The windows for visiting a player, which are lazy-loaded together once the battle is running. */
export { jubaoNode, visit } from './visitWindow.ts';
