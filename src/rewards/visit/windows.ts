/** A visit to another player, as one piece of code that comes once the battle runs. */
export { jubaoNode, visit } from './visitWindow.ts';
