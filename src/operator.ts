/**
 * Whoever runs the game with servers, advertising or a shop of his own puts them in here; README.md lists all doors. The
 * game itself needs none of them, and keeps to the device.
 */
export function openDoors(): void {}
