import { TextBox } from '../engine/textBox.ts';
import { custom, group, label, sprite } from '../engine/tree.ts';
import { Button } from '../ui/button.ts';
import { TINT } from '../ui/capsule.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { ProgressBar } from '../ui/progress.ts';
import { RewardCell } from '../ui/rewardCell.ts';
import { COLOUR, onColour, onPaper } from '../ui/style.ts';
import { LevelTabs } from './levelTabs.ts';
import { VipBadge } from './vipBadge.ts';

const WIDTH = 700;
/** Heights with and without the last row, which leads to the store. */
const HEIGHT = { sells: 1110, closed: 1012 };
const BOX_WIDTH = 620;

/** Returns the positions of the rows. `top` is the upper edge of the popup. */
const rowsOf = (top: number) => ({
  level: top - 116,
  tabs: top - 250,
  privileges: top - 492,
  gift: top - 770,
  code: top - 916,
  pay: top - 1010,
});

/** A box with its heading on the upper edge. */
const box = <Name extends string>(name: Name, y: number, height: number) =>
  group(
    '',
    { y },
    sprite('', 'ui/row', { width: BOX_WIDTH, height }),
    sprite('', 'ui/capsule', { y: height / 2 - 2, width: 280, height: 46, tint: TINT.violet }),
    label(name, '', onColour(27), { y: height / 2 - 2 }),
  );

/** Horizontal positions of the gifts. The first one is gold, which has the longest amounts. */
const GIFT_X = [-232, -114, -14, 86];
const gift = <Name extends string>(name: Name, index: number, y: number) =>
  custom(name, new RewardCell({}, 92), { x: GIFT_X[index], y });

/** Layout of the window with the VIP levels: their privileges and gifts, and the progress to the next level. */
export function vipLayout(sells = true, support = '如有充值长时间不到账，请尝试重启游戏') {
  const height = HEIGHT[sells ? 'sells' : 'closed'];
  const row = rowsOf(height / 2);
  return onPanel(
    'popup',
    new Popup({ width: WIDTH, height, title: 'VIP特权' }),
    custom('badge', new VipBadge(136), { x: -242, y: row.level }),
    label('need', '', onPaper(29), { x: -150, y: row.level + 28 }, { align: 'left', marked: true, fitWidth: 450 }),
    custom('progress', new ProgressBar(456, 44, 'yellow'), { x: 78, y: row.level - 22 }),
    custom('levels', new LevelTabs(), { y: row.tabs }),
    box('privilegeTitle', row.privileges, 306),
    // The crest of the selected level.
    custom('crest', new VipBadge(190), { x: 196, y: row.privileges - 16, opacity: 150 }),
    label(
      'privileges',
      '',
      { ...onPaper(27), lineHeight: 1.38 },
      { x: -284, y: row.privileges - 14 },
      { align: 'left', maxWidth: 570 },
    ),
    box('giftTitle', row.gift, 194),
    gift('gift0', 0, row.gift + 14),
    gift('gift1', 1, row.gift + 14),
    gift('gift2', 2, row.gift + 14),
    gift('gift3', 3, row.gift + 14),
    custom('claimBtn', new Button('领取', { width: 148, height: 92 }), { x: 226, y: row.gift - 10 }),
    sprite('', 'ui/counter', { x: -86, y: row.code, width: 448, height: 66 }),
    custom('code', new TextBox(400, 60, onColour(26), '请输入礼包码...'), { x: -86, y: row.code }),
    custom('codeBtn', new Button('兑换', { colour: 'yellow', width: 160, height: 78 }), { x: 230, y: row.code }),
    custom('payBtn', new Button('去充值', { colour: 'blue', width: 300, height: 84, style: onColour(36) }), {
      x: -160,
      y: row.pay,
      active: sells,
    }),
    label(
      '',
      support,
      { ...onPaper(21, COLOUR.secondary), lineHeight: 1.4 },
      { x: 16, y: row.pay, active: sells },
      { align: 'left', maxWidth: 290 },
    ),
  );
}
