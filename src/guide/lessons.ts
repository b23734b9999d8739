import type { Lesson } from '../contracts/guide.ts';
import { lightLevels } from '../core/growth.ts';
import { cannonsOnFullerTab } from '../core/pieces.ts';
import { salaryLeft } from '../core/salary.ts';
import type { Node } from '../engine/node.ts';
import { ScrollList } from '../engine/scroll.ts';
import { PublicConstant } from '../host/kit.ts';
import { bottom, composeBoxs, Global, Main, monsters, PlayerInfo } from '../singletons.ts';
import { findNode, type Place } from './findNode.ts';
import { ensureCannon, isFieldWeak, MERGE, MERGE_ON_FIELD, type Move, PLACE, planFormation } from './moves.ts';

/** A step of a lesson. If it asks for nothing, the king says its line. Words between asterisks are highlighted. */
export interface Step {
  line: string;
  /** A button to tap. If there are several, the hand points at the first, but any of them will do. */
  tap?: Node | Place | readonly string[];
  /**
   * The button must be dragged to this place on another node, in fractions of its size. The code that receives it there
   * reports the tap.
   */
  dragTo?: readonly [node: string, x: number, y: number];
  move?: Move;
  /** A card that the previous tap has opened. The player can read it, and the next touch only closes it. */
  card?: Place;
  /** The player only has to wait until this returns true. */
  waitUntil?(): boolean;
  /** The player may also touch anything else. */
  allowsTouches?: true;
  /** Popups may also open by themselves. */
  allowsPopups?: true;
  /** The step waits until this node is visible. */
  waitFor?: Place;
  /** Stage of the first game at which the step comes, counted from 0. */
  stage?: number;
  /** The monsters don't wait until the step is done. */
  wavesContinue?: true;
  /** If this returns false, the step is skipped. */
  when?(): boolean;
  /** Called once, when the step can be shown for the first time. */
  begin?(): void;
}

/* Short forms for the kinds of steps */

const say = (line: string, more: Partial<Step> = {}): Step => ({ line, ...more });
const tap = (button: Place | readonly string[], line: string, more: Partial<Step> = {}): Step => ({
  line,
  tap: button,
  ...more,
});
const move = (wanted: Move, line: string, more: Partial<Step> = {}): Step => ({ line, move: wanted, ...more });
const inStage = (stage: number, ...steps: Step[]): Step[] => steps.map((step): Step => ({ ...step, stage }));

const BUILD_COUNT = 8;
/** The monsters come again from this cannon on. */
const FIRST_BUILD_WITH_WAVES = 5;
const MERGE_COUNT = 7;

const canBuild = (): boolean => PlayerInfo.userData.addNum > 0 && composeBoxs.checkCanAdd();

const firstGame = (): Step[] => [
  ...inStage(
    0,
    say('哦，天呐！护驾护驾，敌人来了，快保护我'),
    move(PLACE, '*拖动*炮台，部署到战场', { begin: ensureCannon }),
  ),
  ...inStage(
    1,
    say('敌人越来越强大了，我们需要*更强力*的炮', {
      begin: () => composeBoxs.addBox(1, 1, 0, true),
      when: isFieldWeak,
    }),
    move(MERGE_ON_FIELD, '*拖动*炮台，在战场上合成*2阶炮*', { when: isFieldWeak }),
  ),
  ...inStage(
    2,
    say('干得漂亮，下面该学会如何*打造炮台*了', { when: canBuild }),
    ...Array.from({ length: BUILD_COUNT }, (_, at) =>
      tap('buildBtn/face', `*请点击*打造炮台（${at + 1}/${BUILD_COUNT}）`, {
        when: canBuild,
        ...(at + 1 >= FIRST_BUILD_WITH_WAVES && { wavesContinue: true }),
      }),
    ),
  ),
  ...inStage(
    3,
    ...Array.from({ length: MERGE_COUNT }, (_, at) => move(MERGE, `${at === 0 ? '试试' : ''}*拖动合并*相同的炮台`)),
    move(PLACE, '把新合成的*高阶炮*拖动到战场', { begin: ensureCannon }),
    say('就是这样，你已经学会了！继续*打造合成*保卫家园吧'),
  ),
];

/** Returns a function that is true once the first monster has come, and has then died or reached the end. */
function firstMonsterIsGone(): () => boolean {
  let first: unknown;
  return () => {
    first ??= monsters.monstersJs[0];
    return first !== undefined && !monsters.monstersJs.some((monster) => monster === first && !monster.die);
  };
}

const formation = (): Step[] => [
  ...[
    say('好的*阵型*可以使炮台最大化发挥，让敌人*绕远路*'),
    say('现在我们就来摆一个把敌人绕晕的*阵型*吧！'),
    ...planFormation().map((wanted, at) => move(wanted, `请${at % 2 ? '再' : ''}跟着*提示*移动炮台`)),
    say('编辑完毕，现在*保存阵型*去战场看看效果吧！'),
    tap('editNode/main', '请点击*保存并退出*按钮'),
  ].map((step): Step => ({ ...step, waitFor: 'editNode' })),
  // A monster must have walked the new road before any celebration covers it.
  { line: '', waitUntil: firstMonsterIsGone(), wavesContinue: true, allowsTouches: true },
];

/**
 * Scrolls to the end of the list, and returns the upgrade button of the strongest cannon that the player knows. It is
 * in the last row but one, because the last row shows the next cannon.
 */
function strongestUpgradeButton(): Node | undefined {
  const list = findNode('researchPage/listNode')?.children[0];
  if (!(list instanceof ScrollList)) return undefined;
  list.offset = list.maxOffset;
  const rows = list.find('content')!.children.filter(({ active }) => active);
  return rows.sort((a, b) => a.y - b.y)[1]?.find('lvUp');
}

const research = (): Step[] => [
  say('*强化*可以使我们更加强大哦，来*升级*吧！', { waitFor: strongestUpgradeButton }),
  ...['请点击按钮*升级*一次', '请再*升级*一次', '请再点击按钮*升级*一次']
    .slice(lightLevels())
    .map((line) => tap(strongestUpgradeButton, line)),
  say('*勋章*可以再次升华炮台，满足条件即可*解锁*'),
  tap('researchPage/medal1', '请点击*勋章*查看解锁条件'),
  { line: '', card: 'researchPage/tips' },
  tap('researchPage/tab3', '请点击选择*科技标签*'),
  say('*科技*有很多的种类，*钻石*多的时候可以常来光顾'),
  say('两个相同的12阶炮可以合成*星级炮*'),
  say('合成后可以去*星级炮*标签页进行强化哦'),
  tap('battleBtn', '点击下方按钮回到*战场*', { allowsTouches: true }),
];

/** Free cells that the fuller tab needs for rainbow time. Half of the new cannons go to the other tab. */
const RAINBOW_CELLS = 3;

const hasRainbow = (): boolean => PlayerInfo.userData.rainbowExp >= Global.rainbowExpMax;
const hasRainbowCells = (): boolean =>
  cannonsOnFullerTab(PlayerInfo.boxData) + RAINBOW_CELLS <= PlayerInfo.userData.maxComposeNum;

const rainbow = (): Step[] => [
  // The gift of the boss has filled the merge grid, so wait for free cells.
  {
    line: '',
    waitUntil: () => hasRainbowCells() || !hasRainbow(),
    wavesContinue: true,
    allowsTouches: true,
    allowsPopups: true,
  },
  tap('buildBtn/rainbowTimeBg', '请点击*彩虹槽*，然后疯狂*打造*吧！', {
    when: () => hasRainbow() && composeBoxs.checkCanAdd(),
  }),
];

function rank(): Step[] {
  // With a slow connection the page may still be empty. The first result counts for all steps, so that they fit
  // together.
  let found: boolean | undefined;
  const hasSalaryButton = (): boolean => (found ??= findNode('getMoneyBtn')?.live === true);
  return [
    say('这里的*排行榜*是我们王国的英雄*闯关榜*', { waitFor: 'rankPage' }),
    say('我会向*所有*排行榜内的英雄们发放*俸禄*哦！'),
    ...(PlayerInfo.userData.rankMoneyTime
      ? []
      : [
          tap('getMoneyBtn', '请点击*赚俸禄*按钮', { when: hasSalaryButton }),
          tap('getRankMoney/startCountBtn', '请点击*确定*按钮，开始倒计时', { when: hasSalaryButton }),
        ]),
    // After a restart the salary may be ready already.
    say('好了，*8小时*后记得过来领取哦！', { when: () => hasSalaryButton() && Boolean(salaryLeft()) }),
    say('好像你的*网络*不是很好', { when: () => !hasSalaryButton() }),
    say('等网络连接好了，记得点右下角的*赚俸禄*按钮看看哦', { when: () => !hasSalaryButton() }),
    tap('battleBtn', '点击下方按钮回到*战场*'),
  ];
}

/** Tells the kit that a lesson leads to a video. */
function needVideo(): void {
  PublicConstant.isNeedVideo = true;
}

const doubleDamage = (): Step[] => [
  say('开启*双倍伤害*可以使炮台的威力翻倍哦！', { waitFor: 'doubleDamageNode', begin: needVideo }),
  tap(
    ['watch', 'pay', 'close'].map((name) => `doubleDamageNode/${name}`),
    '请点按钮开启*双倍伤害*，或点关闭',
  ),
];

const doubleSpeed = (): Step[] => [
  say('开启*双倍速度*可以加速闯关，更爽更刺激！', { waitFor: 'doubleSpeedNode', begin: needVideo }),
  tap(
    ['watch', 'close'].map((name) => `doubleSpeedNode/${name}`),
    '请点按钮开启*双倍速度*，或点关闭',
  ),
];

const firstRune = (): Step[] => [
  say('我们先来抽取*符文*吧,第一次*免费*哦！'),
  tap('stoneNode/main', '请点击获得符文*宝箱*'),
  tap('stoneBuyNode/oneBtn', '请点击*购买1个*按钮，本次*免费*'),
  tap(['getItemNode/boxSp', 'getItemNode/skipBtn'], '请点击*宝箱*来打开它'),
  say('太棒了，抽到一个加暴击伤害的*符文*！', { waitFor: 'getItemNode/getBtnNode' }),
  tap('getItemNode/getBtnNode', '请点击*领取*按钮'),
];
const firstRuneUpgrade = (): Step[] => [
  say('哇，发现有*符文*可以*升级*,先升一级吧！', { waitFor: 'stoneAttrNode' }),
  tap('stoneAttrNode/listNode/0', '请点击可升级的*符文*'),
  tap('stoneAttrNode/levelUpBtn', '请点击*升级*按钮'),
  say('只要*符文*和*水晶*的数量达到要求，就可以*升级*哦！', { waitFor: 'stoneLvUpNode' }),
  tap('stoneLvUpNode/okBtn', '请点击*升级*按钮，开始升级'),
  tap('stoneLvUpNode/close', '请点击*关闭*按钮'),
];

/** Explains runes. The lesson's gifts are given only once, even if the player has left it in the middle. */
function runes(): Step[] {
  const { num, lv } = Main.getStoneById(0)!;
  return [
    tap('trialsPage/runes', '请点击*符文*'),
    say('*镶嵌符文*可以大幅提高我们的实力！', { waitFor: 'stoneNode' }),
    ...(num + lv > 0 ? [] : firstRune()),
    say('好了，我们开始镶嵌*符文*吧！'),
    tap('stoneNode/slot21', '请点击可镶嵌的*符文槽*'),
    ...(lv > 0 ? [tap('stoneAttrNode/listNode/0', '请点击*符文*')] : firstRuneUpgrade()),
    tap('stoneAttrNode/saveBtn', '请点击*保存并关闭*按钮'),
    say('我们就先用这个*2级符文*吧，可以随时来*切换*'),
    say('闯关可解锁更多*符文槽*，到*100关*可以解锁*绿色槽*哦！'),
  ];
}

const challenge = (): Step[] => [
  say('*趣味闯关*，我来出题，你来解！', { waitFor: 'tiaozhanWindow' }),
  say('有什么不懂的，就点击顶部上方的*？号圈圈*哦'),
  say('每天第一次的挑战是*免费*的哦'),
  tap('tiaozhanWindow/start', '请点击*立即挑战*按钮'),
  say('别急着开始，先仔细*观察战局*', { waitFor: 'monsterBtn' }),
  tap('monsterBtn', '请点击*怪物详情*按钮'),
  say('在这里可以看到怪物的*血量和速度*'),
  tap('monsterList/close', '请点击*关闭*按钮'),
  say('好钢用在刀刃上，所以上场的炮台不能超过*战力限制*哦'),
  say('而且这里的炮台*跟以往的不同*'),
  say('*点击炮台*可以查看属性哦！'),
  say('有什么不懂的，就点击顶部上方的*？号圈圈*哦'),
  tap('challengeHelp', '点击*？号圈圈*查看说明'),
];

const trials = (): Step[] => [
  say('历练中更多的系统敬请期待', { waitFor: 'trialsPage/pvp' }),
  tap('trialsPage/pvp', '请点击*对战入口*按钮'),
];

const starFeatures = (): Step[] => [tap(() => bottom.node.find('trials'), '*试练塔*和*悬赏令*开启了，请点击*历练*')];

/* Skills and technologies are chosen and equipped in the same way. `kind` is the word for one of them. */

const choose = (entry: number, kind: string): Step =>
  tap(`editSkill/stock/content/${entry}`, `请点击*选择*目标${kind}`);
const equip = (entry: number, kind: string, ordinal: string): Step[] => [
  choose(entry, kind),
  tap('editSkill/mainBtn', `点击*装备*按钮，装备第${ordinal}个${kind}`),
];
const composeFirst = (kind: string, owned: readonly number[]): Step[] => [
  choose(0, kind),
  ...(owned.includes(1) ? [] : [tap('editSkill/mainBtn', '点击*合成*按钮，将碎片合成')]),
  tap('editSkill/mainBtn', '点击*装备*按钮'),
];

const road = (): Step[] => [
  say('首先，我们先编辑一下*战场布局*吧'),
  tap('pvpWindow/mapBtn', '请点击*战场布局*配置区'),
  say('这里跟外面的编辑阵型一样，*拖动占位图*即可编辑', { waitFor: 'editeMap' }),
  // On this cell, the placeholder makes the road longer.
  tap('editeMap/boxParent', '请拖动*占位图*到战场', { dragTo: ['editeMap/mapPlace/0', 0.25, -0.25] }),
  say('*占位图*可重复使用，但它不是炮台，不参与战斗的哦'),
  tap('editeMap/main', '请点击*保存*按钮'),
];
const skills = (owned: readonly number[]): Step[] => [
  tap('pvpWindow/skillBtn', '请点击*主动技能*配置区'),
  say('*主动技能*很强大，在对战中使用可以改变战局！'),
  ...composeFirst('技能', owned),
  ...equip(1, '技能', '二'),
  ...equip(3, '技能', '三'),
  say('*主动技能*已经装备好了，现在*保存配置*吧'),
  tap('editSkill/main', '请点击*保存*按钮'),
];
const technologies = (owned: readonly number[]): Step[] => [
  tap('pvpWindow/techBtn', '请点击*被动科技*按钮'),
  say('*被动科技*能够增强己方或者削弱对方'),
  say('达到一定的*等级*就可以解锁科技位置哦'),
  ...composeFirst('科技', owned),
  ...equip(3, '科技', '二'),
  tap('editSkill/main', '请点击*保存*按钮'),
];

/**
 * Prepares the first match. The lesson starts at each visit until that match, without the steps whose results the
 * player has already saved.
 */
function match(): Step[] {
  const { userData, boxData } = PlayerInfo;
  const { skill, skillHave, bd, bdHave } = userData.pvpData;
  return [
    say('*巅峰对战*，紧张又刺激的排位赛！', { waitFor: 'pvpWindow' }),
    ...(boxData.pvpBoxs ? [] : road()),
    ...(skill.length > 0 ? [] : skills(skillHave)),
    ...(bd.some((id) => id > 0) ? [] : technologies(bdHave)),
    say('好了，我们去寻找对手，实战看看吧！'),
    tap('pvpWindow/startBtn', '请点击*开始匹配*按钮'),
  ];
}

/** Points at the help button when the player opens a feature for the first time. The player may ignore it. */
const featureHelp = (): Step[] => [
  tap(['petWindow/help', 'zhanlingWindow/help', 'zhanbuWindow/help'], '', {
    allowsTouches: true,
    allowsPopups: true,
    wavesContinue: true,
  }),
];

/**
 * Creates the steps of each lesson. This happens when the lesson begins, because they depend on what the player has.
 */
export const LESSONS: Readonly<Record<Lesson, () => Step[]>> = {
  firstGame,
  formation,
  research,
  rainbow,
  rank,
  doubleDamage,
  doubleSpeed,
  runes,
  challenge,
  trials,
  starFeatures,
  match,
  featureHelp,
};
