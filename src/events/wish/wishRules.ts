/** Something waits for the player. */
export const wishCalls = (): boolean => false;
