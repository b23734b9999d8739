/*
 * Builds the node trees of the four upgrade pages: attributes, transformation, equipment and
 * washing. Each call creates new nodes with their fixed texts and positions, but no behaviour. The
 * names given to labels and custom nodes are the keys under which the tab code finds them in
 * `parts`, where it fills in values and attaches taps. Renaming a node therefore means changing
 * its tab as well. The price and button rows come from `UPGRADE_ROWS`, so they stay in the same
 * place on the pages that have them.
 */
import { ITEM } from '../data/itemIds.ts';
import { custom, group, label, sprite } from '../engine/tree.ts';
import { Button, MAIN } from '../ui/button.ts';
import { Capsule, TINT } from '../ui/capsule.ts';
import { card } from '../ui/fullScreenWindow.ts';
import { ItemCell } from '../ui/itemCell.ts';
import { PetView } from '../ui/petView.ts';
import { UPGRADE_ROWS } from '../ui/podium.ts';
import { Price } from '../ui/price.ts';
import { COLOUR, onColour, onPaper } from '../ui/style.ts';
import { GearCell } from './gearCell.ts';

/**
 * Spread into the label options of the action cards, where x is then the left edge of the text. A
 * label from -204 with a fit width of 310 ends at 106, before the 196 wide button around 232
 * begins at 134.
 */
const LEFT = { align: 'left' } as const;

/** A card with a picture, a value, a hint below it, and a button on the right. */
const actionCard = <Name extends string, Action extends string>(
  y: number,
  picture: string,
  [name, hint]: readonly [Name, string],
  [action, text]: readonly [Action, string],
) =>
  card(
    y,
    150,
    custom('', new ItemCell(108, { picture }), { x: -276, y: 4 }),
    label(name, '', onPaper(33), { x: -204, y: 28 }, { ...LEFT, fitWidth: 310 }),
    label(`${name}Hint`, hint, onPaper(24, COLOUR.secondary), { x: -204, y: -20 }, { ...LEFT, fitWidth: 310 }),
    custom(action, new Button(text, { colour: 'blue', width: 196, height: 96, style: onColour(34) }), { x: 232, y: 2 }),
  );

/** 属性 (attributes): levels cost satiety. Bread increases the satiety, journeys use it up. */
export const attributesPage = () =>
  group(
    'attributesPage',
    {},
    actionCard(-98, 'item/1011', ['satiety', '喂食面包可提升宠物饱食度'], ['feed', '喂食']),
    actionCard(-258, 'icon/travel', ['travelTime', '有几率带回宠物装备'], ['travel', '游历']),
    custom('cost', new Price('item/1011', '', { label: 390 }), { y: UPGRADE_ROWS.price }),
    custom('lvUp', new Button('升级', MAIN), { y: UPGRADE_ROWS.button }),
  );

/** 蜕变 (transformation): a golden pill turns the pet into another kind with a different skill. */
export const transformPage = () =>
  group(
    'transformPage',
    {},
    card(
      -180,
      310,
      custom('now', new PetView(), { x: -206, y: 36, scale: 0.72 }),
      sprite('', 'ui/next', { x: -72, y: 34, scale: 1.5 }),
      sprite('', 'item/1009', { y: 36, scale: 1.4 }),
      sprite('', 'ui/next', { x: 72, y: 34, scale: 1.5 }),
      custom('next', new PetView(), { x: 206, y: 36, scale: 0.72 }),
      label('', '？', onColour(92), { x: 206, y: 36 }),
      label('', '服用金丹后可蜕变一次，获得新技能', onPaper(27), { y: -106 }),
    ),
    custom('count', new Price('item/1009', '', { label: 250 }), { y: UPGRADE_ROWS.price }),
    custom('transform', new Button('蜕变', MAIN), { y: UPGRADE_ROWS.button }),
  );

/**
 * Places a gear cell by its index around the middle one: 0, 1 and 2 give x = -222, 0 and 222,
 * which leaves 46 between cells 176 wide. The name type stays a literal, so that `parts` has a
 * typed key for each cell.
 */
const slot = <Name extends string>(name: Name, item: number, caption: string, index: number) =>
  group(
    '',
    { x: (index - 1) * 222, y: 20 },
    custom(name, new GearCell(item, 176)),
    label('', caption, onPaper(28), { y: -118 }),
  );

/** 装备 (equipment): three slots. Three pieces of the same set activate its skill. */
export const gearPage = () =>
  group(
    'gearPage',
    {},
    card(
      -180,
      310,
      slot('collar', ITEM.collar, '项圈', 0),
      slot('helmet', ITEM.helmet, '头盔', 1),
      slot('bracelet', ITEM.bracelet, '手镯', 2),
    ),
    custom('sets', new Button('套装图鉴', { ...MAIN, colour: 'blue' }), { y: UPGRADE_ROWS.button }),
  );

/**
 * Creates one of the two capsules beside the pill. The name lets the washing tab enlarge the one
 * that matches the result. The text is fixed and isn't derived from the possible changes in
 * `WASHES`, so both have to be changed together.
 */
const chance = <Name extends string>(name: Name, x: number, tint: number, text: string) =>
  custom(name, new Capsule(text, { width: 180, height: 56, tint }), { x, y: 36 });

/** 洗髓 (washing): pills change the damage rate by a random amount, mostly upwards. */
export const washPage = () =>
  group(
    'washPage',
    {},
    card(
      -180,
      310,
      sprite('', 'fx/flash', { y: 36, scale: 1.9, tint: 0xffe37a, opacity: 170 }),
      sprite('', 'item/1018', { y: 36, scale: 1.8 }),
      chance('gain', -208, TINT.green, '+1～3%'),
      chance('loss', 208, TINT.red, '－1%'),
      label('', '洗髓成功可提升伤害率1～3%，失败则损失1%', onPaper(27), { y: -106 }, { fitWidth: 640 }),
    ),
    custom('count', new Price('item/1018', '', { label: 250 }), { y: UPGRADE_ROWS.price }),
    custom('wash', new Button('洗髓', MAIN), { y: UPGRADE_ROWS.button }),
  );
