/*
 * Builds the node trees for the quest and exchange tabs and for two popups, without any game
 * logic. Callers fill in texts and tap handlers through `parts`, under the names given here, so
 * renaming a piece means changing its callers too. Pieces with an empty name are fixed once built,
 * which is why pictures are passed in as arguments. The buy buttons of both popups have `sound:
 * null`, as their handlers play a different sound for success and refusal. The 80 in the level
 * button's text is written out and must change together with `LEVEL_PRICE`.
 */
import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { BuyButton } from '../../ui/buyButton.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { ProgressBar } from '../../ui/progress.ts';
import { Purse } from '../../ui/purse.ts';
import { Stepper } from '../../ui/stepper.ts';
import { COLOUR, onColour, onPaper, TEXT } from '../../ui/style.ts';
import { PassRewardRow } from './passRewardCell.ts';

/**
 * `as const` keeps the type at the literal 'left' instead of widening it to string when this is
 * spread into label options.
 */
const LEFT = { align: 'left' } as const;

/* 任务: quests */

export const QUEST_ROW = { width: 702, height: 134, gap: 8 } as const;

/** The quests tab: today's experience with its limit, and below it the list of quests, which begins at `LIST_TOP`. */
export const questsPage = () =>
  group('quest', {}, label('capLb', '', onColour(28, COLOUR.gold), { y: -50 }), group('listNode', {}));

/**
 * Positions are measured from the centre of the row. The bar, 340 wide at x = -44, runs from -214
 * to 126, so it lines up with the left-aligned labels. The button begins at 240 - 90 = 150, and
 * `fitWidth` 350 ends the labels at 136, just before it. Widening one of them means moving the
 * others.
 */
export const questRow = (picture: string) =>
  sprite(
    '',
    'ui/card',
    { width: QUEST_ROW.width, height: QUEST_ROW.height },
    sprite('', 'ui/item-0', { x: -282, y: 3, width: 104, height: 104 }),
    sprite('', picture, { x: -282, y: 3 }),
    label('title', '', TEXT.rowTitle, { x: -214, y: 36 }, { ...LEFT, fitWidth: 350 }),
    custom('progress', new ProgressBar(340, 34, 'green'), { x: -44, y: -4 }),
    label('gain', '', onPaper(23, COLOUR.positive), { x: -214, y: -40 }, { ...LEFT, fitWidth: 350 }),
    custom('claim', new Button('领取', { width: 180, height: 92 }), { x: 240, y: 2 }),
  );

/* 兑换: exchange */

/** Size of the cells: two boxes or three items fit in a row. */
const EXCHANGE = { box: { width: 346, height: 292 }, item: { width: 228, height: 292 } } as const;

/** A box with the text about its top prize. */
export const boxCell = (picture: string) =>
  sprite(
    '',
    'ui/card',
    EXCHANGE.box,
    label('name', '', onPaper(31), { y: 112 }),
    sprite('', picture, { x: -90, y: 28, scale: 0.88 }),
    label('limit', '', onPaper(22, COLOUR.secondary), { x: 72, y: 70 }, { fitWidth: 180 }),
    label('about', '', { ...onPaper(23, COLOUR.emphasis), lineHeight: 1.35 }, { x: 72, y: 10 }, { maxWidth: 178 }),
    custom('buy', new BuyButton('coin', '', { width: 306, height: 84 }), { y: -88 }),
  );

/**
 * The exchange tab takes its cell type from this function, so `boxCell` must keep offering the
 * same part names. Three cells 228 wide, placed 237 apart, span 2 × 237 + 228 = 702, the same as
 * two boxes at ±178 and as a quest row.
 */
export const itemCell = (picture: string) =>
  sprite(
    '',
    'ui/card',
    EXCHANGE.item,
    label('name', '', onPaper(29), { y: 112 }, { fitWidth: 200 }),
    sprite('', picture, { y: 44, scale: 1.24 }),
    label('limit', '', onPaper(22, COLOUR.secondary), { y: -24 }, { fitWidth: 204 }),
    custom('buy', new BuyButton('coin', '', { width: 198, height: 84 }), { y: -88 }),
  );

/** Purchase popup: contents, number and price. */
export const exchangeLayout = () =>
  onPanel(
    'duihuanDetails',
    new Popup({ width: 680, height: 740, title: '兑换' }),
    label('about', '', { ...onPaper(24), lineHeight: 1.45 }, { y: 236 }, { maxWidth: 612 }),
    sprite('', 'ui/row', { y: 48, width: 612, height: 190 }),
    /** Possible contents of a box. */
    custom('contents', new PassRewardRow(88), { y: 50 }),
    custom('count', new Stepper(300), { y: -106 }),
    label('left', '', onPaper(26, COLOUR.secondary), { y: -172 }),
    custom('buyBtn', new BuyButton('coin', '', { ...MAIN, sound: null }), { y: -262 }),
  );

/* 提升等级: gaining levels */

export const buyLevelLayout = () =>
  onPanel(
    'lvUpNode',
    new Popup({ width: 620, height: 640, title: '提升等级' }),
    custom('money', new Purse('diamond'), { y: 226 }),
    sprite('', 'ui/prizelight', { y: 98, scale: 0.28 }),
    group('badge', { y: 98 }, sprite('', 'mode/badge-on', { scale: 1.5 }), label('level', '', onColour(46), { y: 4 })),
    custom('questBtn', new Button('前往任务', { colour: 'blue', width: 470, height: 104 }), { y: -56 }),
    custom('buyBtn', new BuyButton('diamond', '花80钻石购买升级', { width: 470, height: 104, sound: null }), {
      y: -174,
    }),
    label('left', '', onPaper(25, COLOUR.secondary), { y: -258 }),
  );
