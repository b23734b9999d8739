/*
 * Builds the node tree of the start scene and hands out its named nodes as `parts`, through which
 * the other start modules move, show and animate them. Coordinates are written as on the design
 * and converted by `at`; `arrange` then shifts the whole `hanging` group to the lower edge of the
 * real screen. Some groups start empty: `arrange` fills `wall` with stones, and Siege puts the
 * cannons' shots into `shots`. The start button begins inactive, almost exactly where the progress
 * bar is, until Loading swaps the two.
 */
import { custom, group, label, sprite } from '../engine/tree.ts';
import { ADChannelConfig } from '../host/kit.ts';
import { settings } from '../settings.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { Cannon, Monster } from './siege.ts';

/** Converts a position on the 750 x 1334 design, from the top left, to one relative to the middle of the lower edge. */
const at = (x: number, y: number) => ({ x: x - 375, y: 1334 - y });

/**
 * Siege compares the positions of monsters, cannons and shots directly, so their three groups must
 * keep the same origin. Each cannon also needs a monster less than 17 degrees from straight up to
 * aim at: the cannon at (92, 941) has boss1 at (146, 672), 54 across and 269 up, which is about 11
 * degrees.
 */
const monster = (key: string, x: number, y: number) => custom('', new Monster(key), at(x, y));
/**
 * The scale also moves the point where a shot appears, because Siege multiplies the barrel length
 * of 60 by it: 72 at the default 1.2, and 102 at 1.7.
 */
const cannon = (id: number, shot: string, x: number, y: number, scale = 1.2) =>
  custom('', new Cannon(id, shot), { ...at(x, y), scale });

const plain = (size: number, colour: string) => ({ size, colour });
/**
 * `Name` keeps the literal type of the name, so that `parts.privacy` and the others are known to
 * the compiler. The default y is the row of the consent sentence, into which the two legal links
 * are fitted.
 */
const link = <Name extends string>(name: Name, text: string, x: number, y = 1246) =>
  group(
    name,
    { ...at(x, y), width: 80, height: 28 },
    label('', text, plain(20, COLOUR.diamond)),
    sprite('', 'start/line', { y: -13, width: 80, height: 2, tint: 0xbdf3ff }),
  );

const PERMISSION_HINT = plain(18, '#A9B4F0');

/**
 * The start scene from back to front. Everything but the sky and the logo is placed relative to the lower edge of the
 * screen.
 */
export const startLayout = () =>
  group(
    'start',
    {},
    sprite('sky', 'start/sky'),
    group(
      'hanging',
      {},
      sprite('rays', 'start/rays', at(375, 450)),
      group(
        'clouds',
        {},
        sprite('', 'start/cloud1', { ...at(640, 70), scale: 0.7, opacity: 110 }),
        sprite('', 'start/cloud1', { ...at(62, 149), scale: 0.78, opacity: 110 }),
        sprite('', 'start/cloud1', { ...at(72, 490), scale: 0.88 }),
        sprite('', 'start/cloud1', { ...at(690, 446), scale: 0.98 }),
      ),
      sprite('land', 'start/land', at(375, 730)),
      sprite('portal', 'start/portal', { ...at(471, 567), scale: 0.6 }),
      group(
        'monsters',
        {},
        monster('20', 423, 592),
        monster('00', 352, 600),
        monster('50', 300, 620),
        monster('40', 532, 638),
        monster('30', 456, 651),
        monster('31', 236, 655),
        monster('boss2', 610, 662),
        monster('boss1', 146, 672),
        monster('boss0', 367, 688),
        monster('10', 500, 716),
      ),
      sprite('leftTower', 'start/tower', at(60, 929)),
      sprite('rightTower', 'start/tower', at(690, 929)),
      group('wall'),
      group('shots'),
      group(
        'cannons',
        {},
        cannon(111, 'red', 92, 941),
        cannon(204, 'violet', 660, 941),
        cannon(114, 'ice', 226, 951, 1.35),
        cannon(213, 'honey', 524, 951, 1.35),
        cannon(112, 'red', 375, 947, 1.7),
      ),
      sprite('door', 'start/door', at(375, 1100)),
      group(
        'progress',
        at(375, 1114),
        sprite('', 'start/bar', { width: 404, height: 54 }),
        sprite('fill', 'start/bar-fill', { x: -197, anchorX: 0, height: 44 }),
        label('percent', '', onColour(34)),
      ),
      group(
        'startBtn',
        { ...at(375, 1112), width: 370, height: 118, active: false },
        sprite('face', 'start/button', { width: 370, height: 118 }, label('', '开始游戏', onColour(50), { y: 9 })),
      ),
      group(
        'menu',
        {},
        link('age', '适龄提示', 74, 1080),
        link('help', '常见问题', 74, 1156),
        link('more', '更多游戏', 676, 1004),
        sprite('shortCut', 'start/phone', at(676, 1106), label('shortCutLb', '放到桌面', onColour(19), { y: -37 })),
      ),
      label('', '合理搭配炮台和路线是制胜的关键', onColour(25, COLOUR.gold), at(375, 1213)),
      label('', '开始游戏表示同意', plain(20, COLOUR.white), at(278, 1246)),
      link('agreement', '用户协议', 403),
      label('', '和', plain(20, COLOUR.white), at(457, 1246)),
      link('privacy', '隐私政策', 512),
      // Only apps need permissions.
      group(
        '',
        { active: ADChannelConfig.sdkType === ADChannelConfig.SDK_TYPE.android },
        label('', '如果无法进入游戏，请检查权限是否开启：', PERMISSION_HINT, at(375, 1272)),
        label(
          '',
          `在设置->应用程序->${settings.title}->权限管理里 打开读写手机存储，获取手机信息等权限`,
          PERMISSION_HINT,
          at(375, 1294),
        ),
      ),
    ),
    // The positions of the gleams are those of the highlights in the logo.
    sprite(
      'logo',
      'start/logo',
      { scale: 0.95 },
      sprite('gleam1', 'start/gleam', { x: -214, y: 190 }),
      sprite('gleam2', 'start/gleam', { x: 250, y: -12 }),
    ),
  );

/**
 * Derived from the tree, so that renaming or removing a named node shows up as a type error
 * wherever the part is used.
 */
export type StartParts = ReturnType<typeof startLayout>['parts'];
