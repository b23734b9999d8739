import type { Effect } from '../../engine/audio/effect.ts';
import type { Voice } from '../../engine/audio/synth.ts';

/** Loudness of each kind, in decibels: together they are the mix. */
const HIT = -35;
const SHOT = -33;
const CRIT = -29;
const BUTTON = -24;
const ACTION = -22;
const REWARD = -19;
const WARNING = -17;

/** Tones come from c d e g a, the notes that all three themes share. */
function bell(note: string, at: number, decay: number, level = 1): Voice[] {
  return [
    { wave: 'sine', note, at, decay, level },
    { wave: 'sine', note, pitch: 2.76, at, decay: decay / 3, level: level / 5 },
  ];
}

/** Bells one after the other. */
function chime(notes: string, at: number, step: number, decay: number, level = 1): Voice[] {
  return notes.split(' ').flatMap((note, i) => bell(note, at + i * step, decay, level));
}

/** A short toy trumpet. */
function horn(note: string, at: number, hold: number, decay: number, level = 1): Voice {
  return { wave: 'saw', note, at, attack: 0.02, hold, decay, level, filter: ['low', [2400, 900]] };
}

/** By their names in the game. What plays often is short, soft, below 2 kHz and varied. */
export const effects: Record<string, Effect> = {
  // A soft bubble pops.
  btn: {
    loudness: BUTTON,
    vary: 0.3,
    voices: [
      { wave: 'sine', pitch: [480, 940], decay: 0.06 },
      { wave: 'noise', decay: 0.012, level: 0.15, filter: ['band', 2600] },
    ],
  },
  // Two rounder, deeper bubbles: a page turns.
  bottomBtn: {
    loudness: BUTTON,
    voices: [
      { wave: 'sine', pitch: [330, 520], decay: 0.045 },
      { wave: 'sine', pitch: [500, 800], at: 0.035, decay: 0.05 },
    ],
  },
  // A wooden toy is set down on felt.
  movePut: {
    loudness: BUTTON,
    vary: 0.5,
    voices: [
      { wave: 'sine', pitch: [400, 190], decay: 0.09 },
      { wave: 'sine', pitch: [820, 560], decay: 0.035, level: 0.4 },
      { wave: 'noise', decay: 0.04, level: 0.35, filter: ['low', 900] },
    ],
  },
  // A tiny hammer taps, and a new cannon plops out.
  add: {
    loudness: BUTTON,
    vary: 0.5,
    voices: [
      { wave: 'sine', note: 'a5', decay: 0.05, level: 0.4, fm: [2.4, 1.5] },
      { wave: 'sine', pitch: [360, 740], at: 0.03, decay: 0.11 },
    ],
  },
  // Two blobs squeeze into one, which answers with a bright fifth.
  compose: {
    loudness: ACTION,
    vary: 0.2,
    voices: [
      { wave: 'sine', pitch: [760, 280], decay: 0.08, level: 0.8 },
      ...chime('c5 g5', 0.06, 0.07, 0.24),
      ...bell('c6', 0.13, 0.2, 0.3),
    ],
  },
  // A little till springs open.
  buy: {
    loudness: ACTION,
    voices: [
      { wave: 'noise', decay: 0.04, level: 0.5, filter: ['band', 2200] },
      { wave: 'sine', pitch: [300, 180], decay: 0.06, level: 0.8 },
      ...chime('e6 a6', 0.07, 0.06, 0.35, 0.7),
    ],
  },
  // Coins drop into a purse.
  coin: {
    loudness: ACTION,
    vary: 0.2,
    voices: [...chime('g6 e6 a6 g6', 0, 0.055, 0.2, 0.7), ...bell('c7', 0.22, 0.28, 0.6)],
  },
  // A box springs open and stars tumble out.
  giftOut: {
    loudness: REWARD,
    voices: [
      { wave: 'noise', attack: 0.06, decay: 0.18, level: 0.3, filter: ['band', [700, 4500]] },
      { wave: 'sine', pitch: [220, 520], decay: 0.12 },
      ...chime('c5 e5 g5 c6 e6', 0.06, 0.065, 0.3, 0.7),
      ...chime('g6 c7', 0.385, 0.03, 0.45, 0.5),
    ],
  },
  // A flask bubbles up the scale and rings.
  researchLvUp: {
    loudness: REWARD,
    voices: [
      { wave: 'sine', pitch: [260, 520], decay: 0.08 },
      { wave: 'sine', pitch: [330, 660], at: 0.07, decay: 0.08 },
      { wave: 'sine', pitch: [390, 780], at: 0.14, decay: 0.08 },
      { wave: 'sine', pitch: [520, 1040], at: 0.21, decay: 0.08 },
      ...chime('g5 c6 e6', 0.29, 0.02, 0.4, 0.7),
    ],
  },
  // A star shoots up and bursts into a chord.
  shengxing: {
    loudness: REWARD,
    voices: [
      { wave: 'sine', pitch: [420, 1560], attack: 0.05, hold: 0.12, decay: 0.16, level: 0.5, vibrato: [18, 0.5] },
      { wave: 'noise', at: 0.26, decay: 0.2, level: 0.15, filter: ['high', 5000] },
      ...chime('c5 g5 c6 e6 g6', 0.27, 0.018, 0.54, 0.6),
      ...chime('c7 g6 c7', 0.42, 0.09, 0.25, 0.25),
    ],
  },
  // A round bubble slips out of the portal.
  born: {
    loudness: SHOT,
    vary: 1.5,
    voices: [
      { wave: 'sine', pitch: [240, 560], attack: 0.02, decay: 0.15, vibrato: [22, 0.6] },
      { wave: 'sine', pitch: [480, 1120], attack: 0.03, decay: 0.09, level: 0.2 },
    ],
  },
  // A cork leaves a toy gun.
  cannonPao: {
    loudness: SHOT,
    vary: 1.5,
    voices: [
      { wave: 'sine', pitch: [760, 280], decay: 0.075 },
      { wave: 'noise', decay: 0.05, level: 0.4, filter: ['low', [2400, 500]] },
    ],
  },
  // A drop falls upwards.
  magicPao: {
    loudness: SHOT,
    vary: 1.5,
    voices: [{ wave: 'sine', pitch: [370, 700], attack: 0.008, decay: 0.095, fm: [2, 0.7] }],
  },
  // A small dry spark.
  bulletLighting: {
    loudness: SHOT,
    vary: 2,
    voices: [
      { wave: 'noise', decay: 0.08, filter: ['band', [4200, 1300]] },
      { wave: 'saw', pitch: [1300, 320], decay: 0.1, level: 0.3, vibrato: [45, 2], filter: ['low', 2200] },
    ],
  },
  // A rubber ball bounces off wood.
  cannonHit: {
    loudness: HIT,
    vary: 2,
    voices: [
      { wave: 'sine', pitch: [540, 340], decay: 0.055 },
      { wave: 'noise', decay: 0.03, level: 0.4, filter: ['band', 1000] },
    ],
  },
  // A drop touches glass.
  magicHit: {
    loudness: HIT,
    vary: 2,
    voices: [
      { wave: 'sine', pitch: [980, 860], attack: 0.004, decay: 0.08 },
      { wave: 'sine', pitch: 430, attack: 0.004, decay: 0.05, level: 0.5 },
    ],
  },
  // A heavier smack with a spark on top.
  cannonCritHit: {
    loudness: CRIT,
    vary: 1,
    voices: [
      { wave: 'sine', pitch: [620, 170], decay: 0.12 },
      { wave: 'noise', decay: 0.07, level: 0.5, filter: ['low', [4500, 700]] },
      ...bell('e6', 0.01, 0.1, 0.2),
    ],
  },
  // A glass star cracks.
  MagicCritHit: {
    loudness: CRIT,
    vary: 1,
    voices: [
      { wave: 'sine', note: 'a5', decay: 0.14, fm: [1.5, 1.6] },
      { wave: 'sine', pitch: [900, 330], decay: 0.1, level: 0.7 },
      { wave: 'noise', decay: 0.05, level: 0.2, filter: ['high', 4000] },
    ],
  },
  // Uh-oh: a toy trumpet hangs its head while the screen turns red.
  dieRed: {
    loudness: WARNING,
    overMusic: true,
    voices: [
      horn('a4', 0, 0.12, 0.12),
      horn('g4', 0.25, 0.12, 0.12),
      // From e4 down to c4.
      { ...horn('e4', 0.5, 0.25, 0.45), pitch: [1, 2 ** (-4 / 12)], vibrato: [6, 0.4] },
      ...[0, 0.25, 0.5].map((at): Voice => ({ wave: 'sine', pitch: [240, 90], at, decay: 0.2, level: 0.9 })),
    ],
  },
  // A thin ray switches on and settles.
  jiguang: {
    loudness: CRIT,
    vary: 0.5,
    voices: [
      { wave: 'saw', pitch: [1500, 590], decay: 0.32, level: 0.5, vibrato: [30, 0.4], filter: ['low', [3600, 900]] },
      { wave: 'sine', pitch: [1500, 590], decay: 0.35 },
    ],
  },
  // A warm breath of flame.
  fire: {
    loudness: CRIT,
    vary: 1,
    voices: [
      { wave: 'noise', attack: 0.07, decay: 0.4, filter: ['band', [350, 1300]] },
      { wave: 'noise', attack: 0.03, decay: 0.3, level: 0.6, filter: ['low', 500] },
      { wave: 'sine', pitch: [330, 140], decay: 0.18, level: 0.5 },
    ],
  },
  // A wooden clock ticks.
  pvp_daojishi: {
    loudness: ACTION,
    voices: [
      { wave: 'sine', note: 'a5', decay: 0.11, fm: [2.7, 0.8] },
      { wave: 'sine', note: 'a4', decay: 0.08, level: 0.6 },
    ],
  },
  // Drum and horns open the ring.
  pvp_enterBanPick: {
    loudness: WARNING,
    voices: [
      { wave: 'sine', pitch: [260, 70], decay: 0.35 },
      { wave: 'sine', pitch: [260, 70], at: 0.2, decay: 0.45 },
      { wave: 'noise', at: 0.2, decay: 0.25, level: 0.3, filter: ['low', [3000, 400]] },
      horn('a3', 0, 0.08, 0.1, 0.6),
      horn('e4', 0, 0.08, 0.1, 0.6),
      horn('a3', 0.2, 0.25, 0.55, 0.5),
      horn('e4', 0.2, 0.25, 0.55, 0.5),
      horn('a4', 0.2, 0.25, 0.55, 0.5),
    ],
  },
  // A call, and a far answer.
  pvp_pipei: {
    loudness: ACTION,
    voices: [...chime('e5 a5', 0, 0.1, 0.3), ...chime('e5 a5', 0.3, 0.1, 0.35, 0.3)],
  },
  // A swish that bursts.
  pvp_skill: {
    loudness: REWARD,
    voices: [
      { wave: 'noise', attack: 0.12, decay: 0.1, level: 0.7, filter: ['band', [500, 3600]] },
      { wave: 'sine', pitch: [720, 130], at: 0.13, decay: 0.22 },
      ...chime('a5 e6', 0.14, 0.03, 0.32, 0.5),
    ],
  },
};

/** Heard only while the battle can be seen. */
export const battleSounds: ReadonlySet<string> = new Set([
  'born',
  'cannonPao',
  'magicPao',
  'bulletLighting',
  'cannonHit',
  'magicHit',
  'cannonCritHit',
  'MagicCritHit',
  'dieRed',
  'jiguang',
  'fire',
]);
