/*
 * Turns the look of an item into a small picture. The tables lead from item ids to a look or a
 * paint, and the functions take that entry, not the id. Chests and crystals have tables of their
 * own because they are drawings scaled down, while the other items come from the icon set.
 */
import { Drawing, path, star } from './drawing.ts';
import { PAINT, type PaintName } from './palette.ts';
import { icon, picture } from './picture.ts';
import { chest, crystal } from './treasure.ts';

type Look = string | [name: string, extra: 'star'];

/** Icons of the items by id. If two items share an icon, the better one also has a star. */
export const ITEMS: Record<string, Look> = {
  1001: 'name-badge',
  1002: 'hammer',
  1003: 'lotion-bottle',
  1004: ['lotion-bottle', 'star'],
  1005: 'honey-pot',
  1006: ['honey-pot', 'star'],
  1007: 'admission-tickets',
  1008: 'ticket',
  1009: 'moon-cake',
  1010: 'puzzle-piece',
  1011: 'bread',
  1012: 'croissant',
  1013: 'money-with-wings',
  1014: 'credit-card',
  1015: 'blue-heart',
  1016: 'military-medal',
  1017: 'identification-card',
  1018: 'pill',
  1019: 'sun-with-face',
  1020: 'nazar-amulet',
  1021: 'label',
  1022: 'crown',
  1023: 'star',
  1024: 'shield',
  1025: 'game-die',
  1026: 'boxing-glove',
  1027: 'ferris-wheel',
  1028: 'scroll',
  1029: ['boxing-glove', 'star'],
  1030: 'wrapped-gift',
  1031: 'flower-playing-cards',
  1032: 'rock',
  1033: 'large-orange-diamond',
  1034: 'old-key',
  1035: 'page-with-curl',
  1036: 'glowing-star',
  1037: 'clipboard',
  1038: 'rosette',
  1039: 'love-letter',
  1040: 'notebook-with-decorative-cover',
  1041: 'diamond-with-a-dot',
  2004: 'toolbox',
  4001: 'prayer-beads',
  4002: 'military-helmet',
  4003: 'ring',
};

export const CHESTS: Record<string, PaintName> = { 2001: 'honey', 2002: 'steel', 2003: 'gold' };
export const CRYSTALS: Record<string, PaintName> = { 4101: 'violet', 4102: 'blue', 4103: 'red', 4104: 'green' };

/**
 * Equals the box that icon makes for the items: 62 + 4 x 3.5 = 76. The scale below comes from the
 * width alone, so a drawing taller than wide would reach past the lower edge.
 */
const SIZE = 76;

/** Scales a drawing to the size of an item. */
const fitted = (drawing: Drawing) => new Drawing(SIZE, SIZE).add(drawing.group(`scale(${SIZE / drawing.width})`));
export const smallChest = (metal: PaintName) => fitted(chest(metal));
export const smallCrystal = (paint: PaintName) => fitted(crystal(paint));

/**
 * For a pair it calls itself with the name, which is a plain string, so this ends after one step.
 * Item 1004 thus gets the same bottle as 1003, plus a star in the upper right corner.
 */
export function item(look: Look): Drawing {
  if (typeof look === 'string') return icon(look, 62, 3.5);
  return item(look[0]).add(path(star(62, 14, 12.5, 6, 5), PAINT.yellow[1], 3.5));
}

/** An ancient book with the animal of its magic orb. */
export const book = (beast: string) => icon('closed-book', 62, 3.5).add(picture(beast, 41, 34, 30, { outline: 2 }));
