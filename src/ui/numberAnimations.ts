/** How a flying number moves. `crit` is critical damage, `gain` an amount that a counter gains. */
export type NumberAnimation = 'damage' | 'crit' | 'gain';

/** Result of `move`: scale, height above the start and opacity. All flying numbers share this object. */
export const pose = { scaleX: 1, scaleY: 1, y: 0, opacity: 1 };

interface Animation {
  /** Duration in ticks. */
  ticks: number;
  /** Maximum width, as a multiple of the width of the text. */
  maxWidth: number;
  /** Returns how far the upper edge of a number rises above its start. */
  maxRise(height: number): number;
  /** Writes the state at this age to `pose`. */
  move(age: number, height: number): void;
}

const progress = (age: number, from: number, to: number): number =>
  Math.min(1, Math.max(0, (age - from) / (to - from)));

export const ANIMATIONS: Readonly<Record<NumberAnimation, Animation>> = {
  /** Stretches upwards like a spring, then contracts towards its upper edge. */
  damage: {
    ticks: 57,
    maxWidth: 1.2,
    maxRise: (height) => 2.4 * height + 50,
    move(age, height) {
      const stretch = age < 9 ? 1 + progress(age, 0, 9) : 2 - progress(age, 9, 15);
      pose.scaleX = 1.2;
      pose.scaleY = 1.2 * stretch;
      pose.y = age < 9 ? 0 : 1.2 * height * (2 - stretch) + 20 * progress(age, 9, 15) + 30 * progress(age, 15, 45);
      pose.opacity = 1 - progress(age, 45, 57);
    },
  },
  /** Pops up at twice its size. */
  crit: {
    ticks: 72,
    maxWidth: 3.2,
    maxRise: (height) => Math.max(3.2 * height + 20, 1.6 * height + 50),
    move(age) {
      const size = 1.6 * (age < 12 ? 2 * progress(age, 0, 12) : 2 - progress(age, 12, 24));
      pose.scaleX = size;
      pose.scaleY = size;
      pose.y = 20 * progress(age, 0, 12) + 30 * progress(age, 12, 60);
      pose.opacity = 1 - progress(age, 60, 72);
    },
  },
  /** Rises towards the counter. */
  gain: {
    ticks: 48,
    maxWidth: 1,
    maxRise: (height) => 1.5 * height + 50,
    move(age) {
      pose.scaleX = 1;
      pose.scaleY = 1.5 - 0.5 * progress(age, 0, 12);
      pose.y = 20 * progress(age, 0, 6) + 30 * progress(age, 6, 36);
      pose.opacity = 1 - progress(age, 36, 48);
    },
  },
};
