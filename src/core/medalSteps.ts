/** Returns the research level, as displayed, that every cannon of a type needs for the next step of its medal. */
export function getLvUpNeed(step: number): number {
  if (step === 0) return 1;
  return step === 1 ? 10 : 25 * (step - 1);
}

/** Returns the damage bonus of a medal in percent. From level 2 on it grows by 100 and 200 in turn. */
export function getBuffPer(level: number): number {
  if (level < 2) return 50 * level;
  return 200 + 200 * Math.floor((level - 2) / 2) + 100 * Math.floor((level - 3) / 2);
}
