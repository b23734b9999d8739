import { type Bundle, group, plain } from '../bundle.ts';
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
  sound: 'speaker-high-volume',
  muted: 'muted-speaker',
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
  ...group('item/', ITEMS, (look) => plain(item(look))),
  ...group('item/', CHESTS, (metal) => plain(smallChest(metal))),
  ...group('item/', CRYSTALS, (paint) => plain(smallCrystal(paint))),
  ...group('crystal/', CRYSTALS, (paint) => plain(smallCrystal(paint))),
  'item/4201': plain(item('closed-book')),
  ...group('item/4201/', ORBS, ([beast]) => plain(book(beast))),
  'icon/gold': plain(icon('coin', 62, 3.5)),
  'icon/diamond': plain(icon('gem-stone', 62, 3.5)),
  'icon/gem': plain(smallCrystal('teal')),
  'icon/fragment': plain(item('puzzle-piece')),
  ...group('icon/', ICONS, (name) => plain(icon(name))),
  ...group('icon/', SIGNS, (_, name) => plain(sign(name))),
  ...group('icon/', PAGES, (name) => plain(icon(name, 70, 3))),
});
