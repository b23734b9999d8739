import { custom, group, sprite } from '../engine/tree.ts';
import { channel } from '../host/channel.ts';
import { PlayerInfo } from '../singletons.ts';
import { Countdown } from '../ui/countdown.ts';
import { Purse } from '../ui/purse.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { FieldButton, SIDE } from './game/fieldButton.ts';
import { LeftMenu } from './game/leftMenu.ts';
import { MenuButton } from './game/menuButton.ts';
import { UnlockButton } from './game/unlockButton.ts';

/**
 * Layout of the battle page, from top to bottom: counters and stages, the field between its buttons, the tabs, and the
 * merge grid. `rowHeights` gives the positions of the rows; everything else is relative to its row.
 */
export const battlePage = () =>
  group(
    'page',
    {},
    // The dark background below the field. It reaches down behind the bottom bar.
    sprite('groundNode', 'page/ground', { anchorY: 1 }),
    // The field with its monsters and shots.
    group('mapBgNode', {}),
    group('mapNode', {}),
    group(
      'sideNode',
      {},
      custom(
        'doubleDamageBtn',
        new FieldButton('icon/sword', { colour: 'yellow', caption: '双倍伤害', short: '伤害', from: 'doubleDamage' }),
        { x: -SIDE, y: 253 },
      ),
      custom('questBtn', new FieldButton('icon/scroll', { caption: '任务', from: 'quests' }), { x: -SIDE, y: 122 }),
      custom('creazyBtn', new FieldButton('icon/crazy', { colour: 'red', caption: '疯狂' }), { x: -SIDE, y: -9 }),
      // Only one of these two is visible, depending on the edition.
      custom('vipLevelBtn', new FieldButton('item/1022', { caption: 'VIP' }), { x: -SIDE, y: -9 }),
      custom('svipBtn', new FieldButton('icon/trophy', { colour: 'yellow', caption: 'SVIP' }), {
        x: -SIDE,
        y: -137,
        active: channel.agent,
      }),
      custom('menuBtn', new MenuButton(), { x: -SIDE, y: -266 }),
      custom(
        'doubleSpeedBtn',
        new FieldButton('icon/rocket', { colour: 'yellow', caption: '双倍速度', short: '速度' }),
        {
          x: SIDE,
          y: 253,
        },
      ),
      custom('activityBtn', new FieldButton('icon/party', { caption: '活动' }), { x: SIDE, y: 122 }),
      custom('packBtn', new FieldButton('icon/gift', { colour: 'yellow', caption: '礼包' }), { x: SIDE, y: -9 }),
      custom('followBtn', new FieldButton('icon/bell', { caption: '关注' }), {
        x: SIDE,
        y: -137,
        active: channel.agent,
      }),
      custom('formationBtn', new FieldButton('icon/map', { caption: '阵型', from: 'editing' }), { x: SIDE, y: -266 }),
    ),
    group(
      'topUiNode',
      {},
      group('stripNode', { y: -17 }),
      custom('gold', new Purse('gold'), { x: -265, y: 45 }),
      custom('diamond', new Purse('diamond'), { x: -65, y: 45 }),
      custom(
        'doubleMoneyNode',
        new Countdown(() => PlayerInfo.userData.doubleMoney ?? 0, 'brief', { prefix: '双倍 ' }),
        {
          x: -290,
          y: 4,
        },
      ),
      custom('unlockBtn', new UnlockButton(), { x: 156, y: 49 }),
      custom('setBtn', new RoundButton('icon/gear', { size: 80 }), { x: 330, y: 39 }),
    ),
    // Numbers for damage and gains.
    group('numberNode', {}),
    // The tabs, and in front of them the panel of the merge grid.
    group('midUiNode', {}),
    group('composeTable', {}),
    // Round buttons on both sides of the build button.
    group(
      'toolNode',
      {},
      custom('autoAddBtn', new FieldButton('icon/tools', { colour: 'green', caption: '自动打造', from: 'automatic' }), {
        x: -315,
      }),
      custom('autoComposeBtn', new FieldButton('icon/magnet', { caption: '自动合成', from: 'automatic' }), { x: -207 }),
      custom('sortBtn', new FieldButton('icon/folder', { caption: '整理', from: 'sort' }), { x: 207 }),
      custom('fastAddBtn', new FieldButton('icon/bolt', { colour: 'yellow', caption: '加速打造', from: 'fastBuild' }), {
        x: 315,
      }),
    ),
    // Everything that flies over the page.
    group('flyNode', {}),
    custom('leftMenu', new LeftMenu()),
  );

export type BattlePage = ReturnType<typeof battlePage>['parts'];

/** Returns the vertical positions of the rows. `H` is the height of the screen, `T` its top inset. */
export function rowHeights(H: number, T: number) {
  const extra = (H - 1334 - T) / 2;
  return {
    topUiNode: H / 2 - 87 - T,
    midUiNode: -H / 2 + 517 + extra / 2,
    composeTable: -H / 2 + 352 + extra / 2,
    mapNode: -H / 2 + 867 + extra,
    toolNode: -H / 2 + 172,
  };
}
