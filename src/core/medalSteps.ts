/** Shown research level that every cannon of a type needs for the next step of its medal. */
export function getLvUpNeed(step: number): number {
  if (step === 0) return 1;
  return step === 1 ? 10 : 25 * (step - 1);
}

/** Damage in percent; from level 2 on the steps are 100 and 200 in turn. */
export function getBuffPer(level: number): number {
  if (level < 2) return 50 * level;
  return 200 + 200 * Math.floor((level - 2) / 2) + 100 * Math.floor((level - 3) / 2);
}
