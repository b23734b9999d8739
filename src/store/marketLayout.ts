import { currencyNames } from '../data/gains.ts';
import { custom, group } from '../engine/tree.ts';
import { Sections } from '../ui/sections.ts';
import { OfferGrid, PAGE_WIDTH } from './offerGrid.ts';
import { Section } from './section.ts';

/** Numbers of the pictures for the packs of each section, smallest first. */
export const PACK_PICTURES = {
  diamond: [0, 1, 2, 3, 4, 5, 6, 7, 8],
  gold: [2, 4, 8],
  gem: [2, 4, 8],
  point: [1, 3, 4, 6, 8],
  fragment: [1, 4, 7],
  exp: [1, 4, 7],
} as const;

/** Minimum and maximum height of a card. In between, three rows fill the page. */
const CARD = { min: 256, max: 320 };
/** Height of two headings and the gaps between them. */
const HEADINGS_HEIGHT = 120;

/** Layout of the market: packs of resources, the free ones first. Hidden sections and offers leave no gap. */
export function marketLayout(height: number) {
  const card = Math.min(CARD.max, Math.max(CARD.min, (height - HEADINGS_HEIGHT) / 3));
  const grid = (count: number, columns: 2 | 3 = 3) => new OfferGrid(count, columns, card);
  const parts = {
    videos: grid(2, 2),
    diamonds: new Section(currencyNames.diamond, grid(9)),
    exps: new Section('对战经验', grid(3)),
    golds: new Section(currencyNames.gold, grid(3)),
    gems: new Section(currencyNames.gem, grid(3)),
    points: new Section('活动积分', grid(5)),
    matchFragments: new Section('对战碎片', grid(3)),
  };
  parts.exps.name = 'exps';
  const page = new Sections(PAGE_WIDTH + 20, height, Object.values(parts));
  return { ...group('marketPage', {}, custom('market', page, { y: -height / 2 })), sections: parts };
}
