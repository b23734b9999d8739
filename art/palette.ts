/** Colours of the game. */
export const INK = '#231F45'; // all outlines and the darkest text

/** A light, a middle and a dark shade of one colour. */
export type Paint = readonly [string, string, string];

/** A gradient stop: a colour, or [offset, colour, opacity]. */
export type Stop = string | readonly [number, string, number?];

const paints = <Name extends string>(table: Record<Name, Paint>): Record<Name, Paint> => table;

/** Colours of things and glows. */
export const PAINT = paints({
  green: ['#C9F58A', '#6FCB3C', '#2F8A2B'],
  yellow: ['#FFF3A0', '#FFCB2E', '#D98A0B'],
  blue: ['#A9E2FF', '#3FA2F7', '#1B5DB8'],
  red: ['#FFB3A1', '#F4523F', '#A81F2B'],
  pink: ['#FFD0EA', '#FA7DBE', '#B93B86'],
  honey: ['#FFDFA0', '#F79A2B', '#B3560F'],
  teal: ['#B6FFF0', '#2CCFB8', '#0E7F7C'],
  violet: ['#E6C8FF', '#A55CF2', '#5A22A6'],
  steel: ['#F4F8FF', '#A9B7D0', '#5C6A8C'],
  gold: ['#FFF6BF', '#FFC93C', '#C07A10'],
  ice: ['#FFFFFF', '#A6E9FF', '#4A9FD6'],
  white: ['#FFFFFF', '#F3ECDD', '#BFAE97'],
  night: ['#7A68B8', '#453680', '#281D57'],
  blood: ['#FF9C8A', '#B3202E', '#5E0E24'],
  lime: ['#F0FF9A', '#A8E31C', '#568A0B'],
});
export type PaintName = keyof typeof PAINT;

/** Colours of panels and paper. */
export const SURFACE = {
  panel: '#2C3A78',
  panelDeep: '#1E2860',
  panelLit: '#3B4A94',
  cellDeep: '#38478C',
  paper: '#FFF4DC',
  paperDeep: '#F3DFB4',
  paperLine: '#D9B87C',
};

/** Sky colours from top to bottom: `day` for the pages, `morning` for the start screen. */
export const SKY: Record<'day' | 'morning', Stop[]> = {
  day: ['#5BD0E6', '#2F8FC4', '#256FAE'],
  morning: ['#1E7FC2', [0.45, '#45BDE6'], [0.8, '#B8F0EC'], '#FFF2C0'],
};

/** Colours of item cells, by grade from 0 to 2. */
export const GRADE = [
  { frame: '#3E97EA', ground: ['#B9E2FF', '#6DB6F5'] },
  { frame: '#9A4FE0', ground: ['#EBCBFF', '#BF84F3'] },
  { frame: '#F0850F', ground: ['#FFE6A8', '#FFB84A'] },
];

/** Background colours of the cells in the merge grid: 0 without a star, 1-4 by star count, 5 for towers. */
export const CELL_GROUND = [
  ['#5C6EC2', '#46569F'],
  ['#6CC3F5', '#2E78C4'],
  ['#C58BF7', '#7E3FC4'],
  ['#FFC765', '#D97A16'],
  ['#FF8F80', '#C22F43'],
  ['#7FD9B4', '#2F8E7A'],
];

/** Colours of the star badges: 1-5 stars, 6-8, 9-11, 12 and more. */
export const STAR_BAND = [PAINT.gold, PAINT.violet, PAINT.red, PAINT.ice];
