/*
 * Folds the match state byte by byte into one 32-bit FNV-1a hash, in which the order of the values
 * counts as well as the values.
 */
import type { Match } from './match.ts';

/** Returns a checksum of the match state. If two devices get different checksums, they are out of sync. */
export function digest({ sides, time, loser }: Match): number {
  let sum = 0x811c9dc5;
  const add = (value: number | undefined): void => {
    // Match values have two decimals.
    let left = Math.round((value ?? -1) * 100);
    for (let i = 0; i < 6; i++) {
      sum = Math.imul(sum ^ (left & 0xff), 0x01000193);
      // A shift would cut the value to 32 bits. Rounding down keeps negatives in two's complement:
      // a missing value gives -100, so bytes 0x9c, then 0xff five times.
      left = Math.floor(left / 256);
    }
  };
  add(time);
  add(loser);
  for (const side of sides) {
    for (const value of [
      side.hp,
      side.silver,
      side.stock,
      side.monsterCount,
      side.time,
      side.cannonsBought,
      side.cannonsReplaced,
    ])
      add(value);
    for (const id of side.techs.slots) add(side.techLevel(id));
    for (const id of side.skills.slots) add(side.skills.cooldown(id));
    for (const { cannon } of side.grid.cells) {
      // An empty cell still adds four values, so a cannon's position counts too.
      for (const value of [cannon?.id, cannon?.tigers, cannon?.turtles, cannon?.damage]) add(value);
    }
    for (const { x, y, hp, shield } of side.monsters) for (const value of [x, y, hp, shield]) add(value);
    for (const { x, y, damage } of side.shots.list) for (const value of [x, y, damage]) add(value);
  }
  // `Math.imul` returns signed numbers; this makes the result unsigned.
  return sum >>> 0;
}
