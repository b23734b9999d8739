import { type Bundle, pictures, plain } from '../bundle.ts';
import { ORBS } from '../effect.ts';
import { book, CHESTS, CRYSTALS, ITEMS, item, smallChest, smallCrystal } from '../item.ts';
import { icon } from '../picture.ts';
import { SIGNS, sign } from '../smallWidgets.ts';

/** Icons for round buttons. */
const ICONS = {
  sword: 'crossed-swords',
  scroll: 'scroll',
  menu: 'clutch-bag',
  rocket: 'rocket',
  crazy: 'zany-face',
  party: 'party-popper',
  map: 'world-map',
  gear: 'gear',
  tools: 'hammer-and-wrench',
  magnet: 'magnet',
  folder: 'card-index-dividers',
  bolt: 'high-voltage',
  video: 'clapper-board',
  boss: 'ogre',
  gift: 'wrapped-gift',
  share: 'link',
  bag: 'backpack',
  mail: 'envelope',
  edit: 'pencil',
  search: 'magnifying-glass-tilted-left',
  calendar: 'spiral-calendar',
  bell: 'bell',
};

/** Icons of the pages, larger than those in round buttons. */
const PAGES = {
  trophy: 'trophy',
  research: 'alembic',
  battle: 'crossed-swords',
  trials: 'dragon-face',
  store: 'convenience-store',
  hammer: 'hammer',
};

export const items = (): Bundle => ({
  ...pictures('item/', ITEMS, (look) => plain(item(look))),
  ...pictures('item/', CHESTS, (metal) => plain(smallChest(metal))),
  ...pictures('item/', CRYSTALS, (paint) => plain(smallCrystal(paint))),
  'crystal/4101': plain(smallCrystal(CRYSTALS[4101])),
  'item/4201': plain(item('closed-book')),
  ...pictures('item/4201/', ORBS, ([beast]) => plain(book(beast))),
  'icon/gold': plain(icon('coin', 62, 3.5)),
  'icon/diamond': plain(icon('gem-stone', 62, 3.5)),
  'icon/gem': plain(smallCrystal('teal')),
  'icon/fragment': plain(item('puzzle-piece')),
  ...pictures('icon/', ICONS, (name) => plain(icon(name))),
  ...pictures('icon/', SIGNS, (_, name) => plain(sign(name))),
  ...pictures('icon/', PAGES, (name) => plain(icon(name, 70, 3))),
});
