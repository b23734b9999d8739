import type { PaintName } from './palette.ts';

export type Muzzle = 'flare' | 'rim' | 'brake' | 'rocket' | 'blade' | 'crystal';
export type Side = 'pods' | 'plates' | 'tanks' | 'spikes' | 'armour' | 'fins' | 'horns';
export type Focus =
  'rod' | 'spark' | 'fork' | 'crystal' | 'coil' | 'flame' | 'dragon' | 'ring' | 'bolt' | 'trident' | 'claws' | 'bow';

export interface Barrels {
  /** Top and width of the barrel on the axis. */
  middle?: [number, number];
  /** Distance from the axis, top and width of a pair. */
  outer?: [number, number, number];
  muzzle?: Muzzle;
  /** Heights of the rings around the barrels. */
  rings?: number[];
}

export interface LightLook extends Barrels {
  paint: PaintName;
  side?: Side;
}

export interface ShadowLook {
  paint: PaintName;
  focus: Focus;
  /** Number of blades on each side. */
  wings?: number;
}

/** The icon on top of a cannon. */
export interface Medal {
  paint: PaintName;
  emblem: string;
}

/** Light line, levels 1-12: round bodies, metal barrels. */
export const LIGHT: LightLook[] = [
  { paint: 'green', middle: [24, 28] },
  { paint: 'yellow', middle: [10, 22], rings: [30], side: 'pods' },
  { paint: 'blue', outer: [15, 16, 22] },
  { paint: 'red', middle: [10, 24], muzzle: 'flare', side: 'plates' },
  { paint: 'pink', outer: [17, 12, 21], rings: [32], side: 'pods' },
  { paint: 'honey', middle: [18, 50], muzzle: 'rim', side: 'plates' },
  { paint: 'teal', middle: [5, 21], outer: [23, 16, 19], rings: [32] },
  { paint: 'lime', middle: [8, 26], rings: [28, 40], side: 'tanks' },
  { paint: 'red', middle: [16, 50], muzzle: 'rim', side: 'spikes' },
  { paint: 'steel', middle: [5, 40], muzzle: 'brake', side: 'armour' },
  { paint: 'blue', outer: [20, 12, 27], muzzle: 'rocket', side: 'fins' },
  { paint: 'gold', middle: [4, 36], outer: [31, 24, 18], muzzle: 'brake', side: 'horns' },
];

/** Shadow line, levels 1-12: pointed dark hulls with a glowing head. */
export const SHADOW: ShadowLook[] = [
  { paint: 'teal', focus: 'rod' },
  { paint: 'yellow', focus: 'spark' },
  { paint: 'blue', focus: 'fork' },
  { paint: 'violet', focus: 'crystal', wings: 1 },
  { paint: 'pink', focus: 'coil', wings: 1 },
  { paint: 'honey', focus: 'flame', wings: 1 },
  { paint: 'green', focus: 'dragon', wings: 2 },
  { paint: 'ice', focus: 'ring', wings: 2 },
  { paint: 'yellow', focus: 'bolt', wings: 2 },
  { paint: 'pink', focus: 'trident', wings: 3 },
  { paint: 'lime', focus: 'claws', wings: 3 },
  { paint: 'red', focus: 'bow', wings: 3 },
];

/** Star cannons, levels 13-18: each has wings, a star-shaped stand and a theme of its own. */
export const STAR_LIGHT: (LightLook & Medal)[] = [
  { paint: 'teal', middle: [4, 22], outer: [20, 16, 20], emblem: 'droplet' },
  { paint: 'ice', middle: [4, 26], outer: [22, 26, 18], muzzle: 'crystal', emblem: 'snowflake' },
  { paint: 'blue', middle: [10, 52], muzzle: 'rim', emblem: 'water-wave' },
  { paint: 'steel', middle: [3, 32], muzzle: 'blade', emblem: 'crossed-swords' },
  { paint: 'yellow', middle: [6, 30], muzzle: 'flare', emblem: 'glowing-star' },
  { paint: 'green', outer: [18, 12, 24], muzzle: 'crystal', emblem: 'lotus' },
];
export const STAR_SHADOW: (ShadowLook & Medal)[] = [
  { paint: 'red', focus: 'flame', emblem: 'dragon' },
  { paint: 'ice', focus: 'ring', emblem: 'feather' },
  { paint: 'honey', focus: 'bolt', emblem: 'dagger' },
  { paint: 'yellow', focus: 'spark', emblem: 'dizzy' },
  { paint: 'blood', focus: 'claws', emblem: 'crystal-ball' },
  { paint: 'pink', focus: 'bow', emblem: 'heart-with-arrow' },
];

/** Guardian beasts: an animal on an eight-sided stand, with one short barrel. */
export const BEAST: Record<number, Medal & { plate: PaintName }> = {
  121: { paint: 'teal', plate: 'gold', emblem: 'dragon-face' },
  122: { paint: 'night', plate: 'gold', emblem: 'turtle' },
  221: { paint: 'red', plate: 'teal', emblem: 'phoenix-bird' },
  222: { paint: 'steel', plate: 'blue', emblem: 'tiger-face' },
};

/** Gods (131-136) and demons (231-236), the largest cannons. */
export const GOD: Medal[] = [
  { paint: 'honey', emblem: 'ogre' },
  { paint: 'red', emblem: 'dragon' },
  { paint: 'steel', emblem: 'ox' },
  { paint: 'teal', emblem: 'unicorn' },
  { paint: 'lime', emblem: 'peacock' },
  { paint: 'yellow', emblem: 'crown' },
];
export const DEMON: Medal[] = [
  { paint: 'violet', emblem: 'skull' },
  { paint: 'ice', emblem: 'snowflake' },
  { paint: 'red', emblem: 'bullseye' },
  { paint: 'blue', emblem: 'ringed-planet' },
  { paint: 'pink', emblem: 'comet' },
  { paint: 'honey', emblem: 'fire' },
];
