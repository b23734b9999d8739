/**
 * Called before the first scene. Operators who run the game with their own servers, ads or shop connect them here;
 * README.md lists all options. The game itself needs none of them.
 */
export function registerServices(): void {}
