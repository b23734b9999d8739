import { buildButton, darkPanel, emptyCell, gaugeTrough, rainbow, stageDisc, typeBadge } from '../battlePage.ts';
import { type Bundle, group, plain, steps, stretched, tiled } from '../bundle.ts';
import { box, Drawing } from '../drawing.ts';
import { bubble, hand, instruction, king, spotlight } from '../guide.ts';
import { PAINT, SKY, SURFACE } from '../palette.ts';
import { icon } from '../picture.ts';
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
  timeBadge,
  tip,
  toggle,
} from '../smallWidgets.ts';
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

const PRESSED = Object.fromEntries(Object.keys(BUTTON).map((colour) => [`${colour}-down`, colour])) as Record<
  string,
  ButtonColour
>;

export const widgets = (): Bundle => ({
  'ui/panel': stretched(panel(150, 156), [64, 64, 64, 72]),
  'ui/row': stretched(row(64, 64), [26, 26, 26, 26]),
  'ui/card': stretched(card(72, 160), [32, 30, 32, 36]),
  'ui/ribbon': stretched(ribbon(460), [92, 45, 92, 45]),
  ...group('ui/button-', BUTTON, (_, colour) => stretched(button(84, 84, colour), [36, 38, 36, 38])),
  ...group('ui/button-', PRESSED, (colour) => stretched(button(84, 84, colour, true), [36, 38, 36, 38])),
  ...group('ui/round-', BUTTON, (_, colour) => plain(roundButton(88, colour))),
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
  ...group('ui/bar-', BUTTON, (_, colour) => stretched(barFill(22, colour), [14, 10, 14, 10])),
  ...group('ui/item-', steps(3), (grade) => stretched(itemCell(96, grade), [44, 40, 40, 40])),
  ...group('ui/cell-', steps(6), (ground) => stretched(gridCell(100, 110, ground), [26, 26, 26, 26])),
  'ui/cell-empty': stretched(emptyCell(100, 110), [26, 26, 26, 26]),
  ...group('ui/star-', steps(4), (band) => plain(starBadge(band))),
  ...group('ui/type-', steps(5), (type) => plain(typeBadge(type))),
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

export const pages = (): Bundle => ({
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
