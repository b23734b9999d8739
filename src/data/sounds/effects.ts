import type { Effect } from '../../engine/audio/effect.ts';
import type { Voice } from '../../engine/audio/synth.ts';

/**
 * Loudness of each kind, in decibels: together they are the mix. A shot alone is as loud as a button, but the many of
 * a battle lie well below the music.
 */
const HIT = -29;
const SHOT = -26;
const CRIT = -25;
const BUTTON = -25;
const ACTION = -23;
const REWARD = -21;
const WARNING = -20;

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

/** A knuckle on a thick board. */
const knock = (at: number, level = 1): Voice[] => [
  { wave: 'sine', pitch: [400, 270], at, attack: 0.003, decay: 0.07, level },
  { wave: 'sine', pitch: [690, 560], at, attack: 0.003, decay: 0.03, level: 0.35 * level },
  { wave: 'noise', at, decay: 0.03, level: 0.35 * level, filter: ['low', 700] },
];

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
      { wave: 'sine', pitch: [460, 230], decay: 0.09 },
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
    voices: [...chime('e6 c6 g6 e6', 0, 0.055, 0.2, 0.7), ...bell('a6', 0.22, 0.28, 0.6)],
  },
  // Two coins touch.
  killGold: {
    loudness: HIT,
    vary: 1,
    voices: [
      { wave: 'sine', note: 'e6', attack: 0.003, decay: 0.035 },
      { wave: 'sine', note: 'a6', at: 0.035, attack: 0.003, decay: 0.06, level: 0.6 },
    ],
  },
  // No, no.
  refused: { loudness: BUTTON, vary: 0.3, voices: [...knock(0), ...knock(0.1, 0.6)] },
  // A wooden tongue slips over the pegs of a turning wheel.
  plate: {
    loudness: BUTTON,
    vary: 0.6,
    voices: [
      { wave: 'sine', pitch: [980, 640], attack: 0.002, decay: 0.03 },
      { wave: 'sine', pitch: [430, 330], attack: 0.002, decay: 0.05, level: 0.6 },
      { wave: 'noise', decay: 0.014, level: 0.35, filter: ['band', 1900] },
    ],
  },
  // A box springs open and stars tumble out.
  giftOut: {
    loudness: REWARD,
    voices: [
      { wave: 'noise', attack: 0.06, decay: 0.18, level: 0.3, filter: ['band', [700, 3000]] },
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
      { wave: 'noise', at: 0.26, decay: 0.2, level: 0.2, filter: ['band', 3000] },
      ...chime('c5 g5 c6 e6 g6', 0.27, 0.018, 0.54, 0.6),
      ...chime('c7 g6 c7', 0.42, 0.09, 0.25, 0.25),
    ],
  },
  // A round bubble slips out of the portal.
  born: {
    loudness: HIT,
    vary: 2,
    voices: [
      { wave: 'sine', pitch: [240, 560], attack: 0.02, decay: 0.15, vibrato: [22, 0.6] },
      { wave: 'sine', pitch: [480, 1120], attack: 0.03, decay: 0.09, level: 0.2 },
    ],
  },
  // Something heavy takes two steps, and a toy tuba growls.
  bossCome: {
    loudness: REWARD,
    overMusic: true,
    voices: [
      ...[0, 0.28].flatMap((at): Voice[] => [
        { wave: 'sine', pitch: [340, 90], at, decay: 0.26 },
        { wave: 'noise', at, decay: 0.09, level: 0.4, filter: ['low', [1500, 300]] },
      ]),
      { ...horn('a3', 0.3, 0.12, 0.16, 0.5), vibrato: [24, 0.5] },
      { ...horn('g3', 0.52, 0.2, 0.45, 0.6), vibrato: [24, 0.5] },
    ],
  },
  // A cork leaves a toy gun.
  cannonPao: {
    loudness: SHOT,
    vary: 2,
    voices: [
      { wave: 'sine', pitch: [860, 340], attack: 0.003, decay: 0.08 },
      { wave: 'noise', decay: 0.05, level: 0.4, filter: ['low', [2000, 500]] },
    ],
  },
  // A drop falls upwards.
  magicPao: {
    loudness: SHOT,
    vary: 2,
    voices: [
      { wave: 'sine', pitch: [460, 860], attack: 0.012, decay: 0.1, fm: [2, 0.7] },
      { wave: 'noise', attack: 0.02, decay: 0.06, level: 0.15, filter: ['band', [900, 1800]] },
    ],
  },
  // A small dry spark.
  bulletLighting: {
    loudness: HIT,
    vary: 2,
    voices: [
      { wave: 'noise', attack: 0.006, decay: 0.08, filter: ['band', [1900, 800]] },
      { wave: 'saw', pitch: [900, 260], decay: 0.1, level: 0.4, vibrato: [45, 2], filter: ['low', 1600] },
    ],
  },
  // A rubber ball bounces off wood.
  cannonHit: {
    loudness: HIT,
    vary: 3,
    voices: [
      { wave: 'sine', pitch: [620, 410], attack: 0.003, decay: 0.055 },
      { wave: 'noise', attack: 0.003, decay: 0.035, level: 0.6, filter: ['band', 900] },
    ],
  },
  // A pinch of glitter lands on felt.
  magicHit: {
    loudness: HIT,
    vary: 3,
    voices: [
      { wave: 'sine', pitch: [760, 620], attack: 0.006, decay: 0.07 },
      { wave: 'noise', attack: 0.01, decay: 0.07, level: 0.6, filter: ['band', [1900, 1100]] },
    ],
  },
  // A heavier smack with a spark on top.
  cannonCritHit: {
    loudness: CRIT,
    vary: 1.5,
    voices: [
      { wave: 'sine', pitch: [620, 170], decay: 0.12 },
      { wave: 'noise', decay: 0.07, level: 0.5, filter: ['low', [3000, 600]] },
      ...bell('e6', 0.01, 0.1, 0.2),
    ],
  },
  // A glass star cracks.
  MagicCritHit: {
    loudness: CRIT,
    vary: 1.5,
    voices: [
      { wave: 'sine', note: 'e5', decay: 0.14, fm: [1.5, 1.4] },
      { wave: 'sine', pitch: [800, 300], decay: 0.1, level: 0.7 },
      { wave: 'noise', attack: 0.004, decay: 0.05, level: 0.25, filter: ['band', 2000] },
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
    loudness: SHOT,
    vary: 1,
    voices: [
      {
        wave: 'saw',
        pitch: [980, 440],
        attack: 0.01,
        decay: 0.3,
        level: 0.4,
        vibrato: [30, 0.4],
        filter: ['low', [2000, 700]],
      },
      { wave: 'sine', pitch: [980, 440], attack: 0.01, decay: 0.35 },
    ],
  },
  // A warm breath of flame.
  fire: {
    loudness: SHOT,
    vary: 1.5,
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
  // A horn that gives up.
  pvp_lost: {
    loudness: REWARD,
    voices: [...chime('g4 e4 c4', 0, 0.17, 0.3), { wave: 'sine', pitch: [262, 196], at: 0.5, decay: 0.7, level: 0.5 }],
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
  'bossCome',
  'killGold',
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
