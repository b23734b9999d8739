/**
 * Called before the first scene. Operators connect their own servers, ads or shop here; docs/services.md describes all
 * options. The game itself needs none of them.
 */
export function registerServices(): void {}
