/** Something waits for the player. */
export const stonesCall = (): boolean => false;
