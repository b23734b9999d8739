import {
  bossBanner,
  buildButton,
  darkPanel,
  emptyCell,
  gaugeTrough,
  hitPoints,
  putMark,
  rainbow,
  rangeCircle,
  stageDisc,
  typeBadge,
} from '../battlePage.ts';
import { bullet } from '../bullet.ts';
import { type Bundle, group, plain, stretched, tiled } from '../bundle.ts';
import { CANNONS, cannon, LAYERS } from '../cannon.ts';
import { box, Drawing } from '../drawing.ts';
import {
  confetti,
  flash,
  groundShadow,
  hit,
  laser,
  lightning,
  muzzleFlash,
  ORB_BEASTS,
  orb,
  puff,
  ring,
  smallStar,
  smoke,
  spark,
} from '../effect.ts';
import { gate, plate, portal, stone, tile } from '../field.ts';
import { bubble, hand, instruction, king, spotlight } from '../guide.ts';
import { book, CHESTS, CRYSTALS, ITEMS, item, smallChest, smallCrystal } from '../item.ts';
import { MONSTERS, monster } from '../monster.ts';
import { CELL_GROUND, PAINT, SKY, STAR_BAND, SURFACE } from '../palette.ts';
import { icon } from '../picture.ts';
import { road } from '../road.ts';
import { cloud, prizeLight, rays, sky } from '../scene.ts';
import {
  arrow,
  barFill,
  blueCard,
  capsule,
  check,
  medallion,
  nextValue,
  pedestal,
  sign,
  signs,
  timeBadge,
  tip,
  toggle,
} from '../smallWidgets.ts';
import { TOWERS, tower } from '../tower.ts';
import {
  BUTTON,
  type ButtonColour,
  button,
  card,
  closeButton,
  counter,
  gridCell,
  itemCell,
  pageBar,
  pageLight,
  panel,
  progress,
  redPoint,
  ribbon,
  roundButton,
  row,
  starBadge,
  tab,
} from '../widgets.ts';

/** Steps 0, 1 ... of a picture that comes in several. */
const steps = (count: number) => Array.from({ length: count }, (_, i) => i);

function cannons(): Bundle {
  const bundle: Bundle = {};
  for (const id of CANNONS) {
    for (const layer of LAYERS) {
      const drawing = cannon(id, [layer]);
      if (drawing) bundle[`${id}/${layer}`] = plain(drawing, 1.5);
    }
  }
  for (const kind of TOWERS) {
    for (const grade of [1, 2, 3]) bundle[`talou/${kind}/${grade}`] = plain(tower(kind, grade), 1.5);
  }
  return bundle;
}

const field = (): Bundle => ({
  'floor/0': tiled(tile(false)),
  'floor/1': tiled(tile(true)),
  plate: stretched(plate(96, 100), [40, 40, 40, 44]),
  'stone/0': plain(stone(0)),
  'stone/1': plain(stone(1)),
  ...group('road', steps(12), (index) => tiled(road(index))),
  portal: plain(portal()),
  'portal/ring': plain(portal('ring')),
  'portal/swirl': plain(portal('swirl')),
  gate: plain(gate()),
  put: plain(putMark()),
  range: plain(rangeCircle(), 1),
});

const monsters = (): Bundle => ({
  ...group('monster', MONSTERS, (_, key) => plain(monster(key, key.startsWith('boss') ? 112 : 76))),
  'hp/frame': stretched(hitPoints('frame'), [7, 7, 7, 7]),
  'hp/fill': stretched(hitPoints('fill'), [4, 4, 4, 4]),
  'hp/trail': stretched(hitPoints('trail'), [4, 4, 4, 4]),
  ...group('mark', MARKS, (name) => plain(icon(name, 32, 2.5))),
});

const MARKS = {
  poison: 'test-tube',
  slow: 'snail',
  lock: 'dizzy',
  mabi: 'high-voltage',
  freeze: 'snowflake',
  burn: 'fire',
  fire: 'collision',
  biaoji: 'bullseye',
  xi: 'cyclone',
  focus: 'red-triangle-pointed-down',
};

const effects = (): Bundle => ({
  ...Object.fromEntries(CANNONS.map((id) => [`bullet/${id}`, plain(bullet(id), 1.5)])),
  ...group('lightning', steps(3), (frame) => plain(lightning(frame), 1)),
  ...group('laser', steps(2), (frame) => tiled(laser(frame), 1)),
  ...group('orb', steps(12), (kind) => plain(orb(kind), 1.5)),
  ...group('hit', steps(4), (frame) => plain(hit(frame, 'honey'), 1.5)),
  ...group('hit1', steps(4), (frame) => plain(hit(frame, 'violet'), 1.5)),
  muzzle: plain(muzzleFlash(), 1.5),
  'fx/cloud': plain(puff()),
  'fx/ring': plain(ring(), 1),
  'fx/star': plain(smallStar()),
  'fx/flash': plain(flash(), 0.5),
  'fx/smoke': plain(smoke(), 1),
  'fx/spark': plain(spark()),
  'fx/shadow': plain(groundShadow(), 1),
  ...Object.fromEntries(steps(4).map((kind) => [`fx/confetti${kind + 1}`, plain(confetti(kind))])),
  banner: stretched(bossBanner(160), [60, 65, 60, 65]),
});

const ICONS = {
  sword: 'crossed-swords',
  scroll: 'scroll',
  menu: 'clutch-bag',
  rocket: 'rocket',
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

const items = (): Bundle => ({
  ...group('item', ITEMS, (look) => plain(item(look))),
  ...group('item', CHESTS, (metal) => plain(smallChest(metal))),
  ...group('item', CRYSTALS, (paint) => plain(smallCrystal(paint))),
  ...group('crystal', CRYSTALS, (paint) => plain(smallCrystal(paint))),
  'item/4201': plain(item('closed-book')),
  ...group('item/4201', ORB_BEASTS, (beast) => plain(book(beast))),
  'icon/gold': plain(icon('coin', 62, 3.5)),
  'icon/diamond': plain(icon('gem-stone', 62, 3.5)),
  'icon/gem': plain(smallCrystal('teal')),
  'icon/fragment': plain(item('puzzle-piece')),
  ...group('icon', ICONS, (name) => plain(icon(name))),
  ...Object.fromEntries(signs.map((name) => [`icon/${name}`, plain(sign(name))])),
  ...group('icon', PAGES, (name) => plain(icon(name, 70, 3))),
});

const colours = Object.keys(BUTTON) as ButtonColour[];
const each = <Entry extends string>(name: string, entries: readonly Entry[], draw: (entry: Entry) => Bundle[string]) =>
  Object.fromEntries(entries.map((entry) => [`${name}-${entry}`, draw(entry)]));

const widgets = (): Bundle => ({
  'ui/panel': stretched(panel(150, 156), [64, 64, 64, 72]),
  'ui/row': stretched(row(64, 64), [26, 26, 26, 26]),
  'ui/card': stretched(card(72, 160), [32, 30, 32, 36]),
  'ui/ribbon': stretched(ribbon(460), [92, 45, 92, 45]),
  ...each('ui/button', colours, (colour) => stretched(button(84, 84, colour), [36, 38, 36, 38])),
  ...Object.fromEntries(
    colours.map((colour) => [`ui/button-${colour}-down`, stretched(button(84, 84, colour, true), [36, 38, 36, 38])]),
  ),
  ...each('ui/round', colours, (colour) => plain(roundButton(88, colour))),
  'ui/close': plain(closeButton()),
  'ui/tab': stretched(tab(72, 66, false), [30, 32, 30, 10]),
  'ui/tab-on': stretched(tab(72, 72, true), [30, 32, 30, 10]),
  'ui/tab-dark': stretched(tab(72, 66, false, true), [30, 32, 30, 10]),
  'ui/tab-dark-on': stretched(tab(72, 72, true, true), [30, 32, 30, 10]),
  'ui/counter': stretched(counter(56), [25, 22, 25, 22]),
  'ui/stagestrip': stretched(counter(56), [25, 22, 25, 22]),
  'ui/stage': plain(stageDisc(false)),
  'ui/stage-on': plain(stageDisc(true)),
  'ui/bar': stretched(progress(48, 32, 0), [16, 15, 16, 15]),
  ...each('ui/bar', ['green', 'blue', 'yellow', 'red'], (colour) => stretched(barFill(22, colour), [14, 10, 14, 10])),
  ...each('ui/item', ['0', '1', '2'], (grade) => stretched(itemCell(96, Number(grade)), [44, 40, 40, 40])),
  ...Object.fromEntries(
    CELL_GROUND.map((_, ground) => [`ui/cell-${ground}`, stretched(gridCell(100, 110, ground), [26, 26, 26, 26])]),
  ),
  'ui/cell-empty': stretched(emptyCell(100, 110), [26, 26, 26, 26]),
  ...Object.fromEntries(STAR_BAND.map((_, band) => [`ui/star-${band}`, plain(starBadge(band))])),
  ...Object.fromEntries(steps(5).map((type) => [`ui/type-${type}`, plain(typeBadge(type))])),
  'ui/pedestal-0': plain(pedestal()),
  'ui/point': plain(redPoint()),
  'ui/lock': plain(icon('locked', 32, 2.5)),
  'ui/check': plain(check()),
  'ui/toggle-on': plain(toggle(true)),
  'ui/toggle-off': plain(toggle(false)),
  'ui/arrow-left': plain(arrow('left')),
  'ui/arrow-right': plain(arrow('right')),
  'ui/next': plain(nextValue()),
  'ui/pagebar': tiled(pageBar(16)),
  'ui/pagelight': plain(pageLight()),
  'ui/tip': stretched(tip(), [34, 34, 34, 34]),
  'ui/badge': stretched(timeBadge(), [15, 14, 15, 14]),
  'ui/capsule': stretched(capsule(), [18, 16, 18, 16]),
  'ui/panel-dark': stretched(darkPanel(100, 160), [42, 42, 42, 42]),
  'ui/card-blue': stretched(blueCard(false), [30, 30, 30, 36]),
  'ui/card-blue-locked': stretched(blueCard(true), [30, 30, 30, 36]),
  'ui/medal': plain(medallion(PAINT.gold)),
  'ui/medal-blue': plain(medallion(['#9AA8F0', '#5363BC', '#2C3A82'])),
  'ui/pixel': tiled(new Drawing(4, 4).add(box(0, 0, 4, 4, 0, '#fff')), 1),
  'ui/king': plain(king(), 1.5),
  'ui/bubble': stretched(bubble(430, 160), [360, 84, 44, 50], 1.5),
  'ui/instruction': stretched(instruction(84), [36, 36, 36, 36]),
  'ui/hand': plain(hand()),
  'ui/spotlight': stretched(spotlight(90, 90), [70, 70, 70, 70]),
  'ui/prizelight': plain(prizeLight(), 0.6),
});

const battlePage = (): Bundle => ({
  'build/ring': plain(gaugeTrough()),
  'build/rainbow': plain(rainbow()),
  'build/button': plain(buildButton(false)),
  'build/button-down': plain(buildButton(true)),
  'page/sky': tiled(sky(8, 256, SKY.day), 1),
  'page/ground': tiled(sky(8, 128, [SURFACE.panel, SURFACE.panelDeep]), 1),
  'page/rays': plain(rays(1000, 1000, { reach: 500 }), 0.6),
  'page/cloud1': plain(cloud(0), 1),
  'page/cloud2': plain(cloud(1), 1),
});

/** All that the battle page and its popups show. */
export const gameBundle = (): Bundle => ({
  ...cannons(),
  ...field(),
  ...monsters(),
  ...effects(),
  ...items(),
  ...widgets(),
  ...battlePage(),
});
