import { group, own, sprite } from '../engine/tree.ts';
import { PlayerInfo } from '../singletons.ts';
import { Countdown } from '../ui/countdown.ts';
import { Purse } from '../ui/purse.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { LeftMenu } from './game/leftMenu.ts';
import { UnlockButton } from './game/unlockButton.ts';

/**
 * The battle page: counters and stage strip above, the field between its buttons, then the tabs and the merge grid.
 * The rows are placed by the height of the screen; everything in them counts from its row.
 */
export const battlePage = () =>
  group(
    'page',
    {},
    // The dark ground below the field; it reaches down behind the bottom bar.
    sprite('groundNode', 'page/ground', { anchorY: 1 }),
    // The field and what lives on it.
    group('mapBgNode', {}),
    group('mapNode', {}),
    group(
      'sideNode',
      {},
      own('doubleDamageBtn', new RoundButton('icon/sword', { colour: 'yellow', caption: '双倍伤害' }), { y: 253 }),
      own('questBtn', new RoundButton('icon/scroll', { caption: '任务' }), { y: 122 }),
      own('creazyBtn', new RoundButton('icon/crazy', { colour: 'red', caption: '疯狂' }), { y: -9 }),
      // Each edition has one of the two.
      own('vipLevelBtn', new RoundButton('item/1022', { caption: 'VIP' }), { y: -9 }),
      own('menuBtn', new RoundButton('icon/menu', { caption: '菜单', sound: null }), { y: -266 }),
      own('doubleSpeedBtn', new RoundButton('icon/rocket', { colour: 'yellow', caption: '双倍速度' }), { y: 253 }),
      own('activityBtn', new RoundButton('icon/party', { caption: '活动' }), { y: 122 }),
      own('packBtn', new RoundButton('icon/gift', { colour: 'yellow', caption: '礼包' }), { y: -9 }),
      own('formationBtn', new RoundButton('icon/map', { caption: '布阵' }), { y: -266 }),
    ),
    group(
      'topUiNode',
      {},
      group('stripNode', { y: -17 }),
      own('gold', new Purse('gold'), { x: -265, y: 45 }),
      own('diamond', new Purse('diamond'), { x: -65, y: 45 }),
      own('doubleMoneyNode', new Countdown(() => PlayerInfo.userData.doubleMoney ?? 0, 'clock', { prefix: '双倍 ' }), {
        x: -290,
        y: 4,
      }),
      own('unlockBtn', new UnlockButton(), { x: 156, y: 49 }),
      own('setBtn', new RoundButton('icon/gear', { size: 80 }), { x: 330, y: 39 }),
    ),
    /** Damage and gains. */
    group('numberNode', {}),
    // The tabs, and the panel that they stand behind.
    group('midUiNode', {}),
    group('composeTable', {}),
    // Round tools on both sides of the build button.
    group(
      'toolNode',
      {},
      own('autoAddBtn', new RoundButton('icon/tools', { colour: 'green', caption: '自动打造' }), { x: -315 }),
      own('autoComposeBtn', new RoundButton('icon/magnet', { caption: '自动合成' }), { x: -207 }),
      own('sortBtn', new RoundButton('icon/folder', { caption: '整理' }), { x: 207 }),
      own('fastAddBtn', new RoundButton('icon/bolt', { colour: 'yellow', caption: '加速打造' }), { x: 315 }),
    ),
    /** Everything that flies over the page. */
    group('flyNode', {}),
    own('leftMenu', new LeftMenu()),
  );

export type BattlePage = ReturnType<typeof battlePage>['parts'];

/** Heights of the rows on a screen of height H with the top inset T. */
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
