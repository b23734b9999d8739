import type { FixedMonster } from '../../battle/core/model.ts';
import { canPay, NOT_ENOUGH } from '../../core/costs.ts';
import type { Gain } from '../../core/gains.ts';
import { percent } from '../../core/percent.ts';
import { tip } from '../../core/tip.ts';
import { CHALLENGES, type ChallengeGift } from '../../data/challenge.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { Sprite } from '../../engine/sprite.ts';
import { Global, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { lookOf, nameOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { isTappable } from '../../ui/isTappable.ts';
import { ItemGrid } from '../../ui/itemGrid.ts';
import { COLOUR } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { outcomePopup } from '../outcomePopup.ts';
import { hasMaps, loadMaps, openPuzzle } from './challengeFight.ts';
import {
  arrangeChallenge,
  type ChallengeParts,
  challengeLayout,
  type IslandLook,
  LIST_TOP,
  monsterListLayout,
  PUZZLE_STEP,
  PuzzleIsland,
} from './challengeLayout.ts';
import { accessTo, nextPuzzle, type PuzzleAccess, priceOfTry } from './challengeRules.ts';

/** Time until the window has slid in, in seconds. */
const SLIDE_SECONDS = 0.25;
/** Height of the reward's picture. */
const REWARD_HEIGHT = 180;

/** Cannons that get a permanent damage bonus. */
const KINDS = { light: '光明、神炮', shadow: '暗影、魔炮' } as const;

const itemOf = (id: number, num: number): Gain => ({ kind: 'item', id, num });

function giftText([kind, num]: ChallengeGift): string {
  return typeof kind === 'number' ? `${nameOf(itemOf(kind, num))}×${num}` : `${KINDS[kind]}伤害额外+${num}%`;
}

const giftPicture = ([kind]: ChallengeGift): string =>
  typeof kind === 'number' ? `item/${kind}` : `mode/bonus-${kind}`;

function unlockTextOf(puzzle: number): string {
  const { from } = CHALLENGES[puzzle - 1];
  const stage = from ? `主战场过${from}关` : '';
  if (puzzle === 1) return stage;
  return stage ? `${stage}并通过上一关` : '通过上一关';
}

const FREE_TEXTS: Readonly<Record<PuzzleAccess, string>> = {
  passed: '已通关卡永久免费',
  first: '每日首次免费',
  paid: '',
  locked: '',
};

/** Shows conditions, price and reward of the selected puzzle. The last entry of the list has no puzzle yet. */
function showPuzzle(parts: ChallengeParts, puzzle: number): void {
  const row = CHALLENGES[puzzle - 1];
  const access = accessTo(puzzle);
  const startText = row ? '立即挑战' : '敬请期待';
  parts.title.text = `趣味闯关·第${puzzle}关`;
  parts.reward.picture = row ? giftPicture(row.gift) : 'icon/gift';
  parts.reward.scale = REWARD_HEIGHT / (parts.reward.height || REWARD_HEIGHT);
  parts.rewardLb.text = row ? giftText(row.gift) : '??????';
  parts.limit.text = row ? row.limit : '??????';
  parts.unlock.text = row ? unlockTextOf(puzzle) : '??????';
  parts.unlock.colour = row && access === 'locked' ? COLOUR.insufficient : COLOUR.paper;
  parts.passed.active = access === 'passed';
  parts.free.text = row ? FREE_TEXTS[access] : '新关卡正在拼命开发中';
  parts.cost.active = access === 'paid';
  if (access === 'paid') {
    parts.cost.text = priceOfTry();
    parts.cost.unaffordable = !canPay({ kind: 'diamond', num: priceOfTry() });
  }
  parts.start.text = access === 'passed' ? '再玩一次' : startText;
  parts.start.enabled = access !== 'locked';
}

/** Entries of the list. The additional last one announces future puzzles. */
const PUZZLES = CHALLENGES.map((_, index) => index + 1).concat(CHALLENGES.length + 1);

function islandLook(puzzle: number): IslandLook {
  const access = accessTo(puzzle);
  return access === 'passed' || access === 'locked' ? access : 'open';
}

/** Like `islandLook`, but as it was before the player solved a puzzle. */
function oldIslandLook(puzzle: number, solved: number): IslandLook {
  if (puzzle === solved) return 'open';
  return puzzle > solved ? 'locked' : islandLook(puzzle);
}

/** Starts the tutorial as soon as the player can open a puzzle. */
function startTutorialWhenReady(window: GameWindow, startButton: Node): void {
  eachTick(window, () => {
    const { tiaozhan } = PlayerInfo.userData;
    if (!tiaozhan.guide || !hasMaps() || !isTappable(startButton)) return;
    // Set it to 0 instead of deleting it: missing fields are restored with their default value.
    tiaozhan.guide = 0;
    PlayerInfo.saveUserData('userData');
    Guide?.teach('challenge');
  });
}

/**
 * Opens the list of puzzles. `selected` is the next unsolved puzzle, or the one that the player has just left. `reward`
 * is set after a victory: its popup opens first, then the list shows how the next puzzle unlocks.
 */
export function tiaozhanWindow(selected: number = nextPuzzle(), reward?: ChallengeGift): GameWindow | undefined {
  void loadMaps();
  const { node, parts } = challengeLayout();
  let chosen = selected;
  /** Whether the list doesn't show the victory yet. */
  let hidesVictory = reward !== undefined;
  const list = new ScrollList({
    width: 240,
    height: 1,
    rowHeight: PUZZLE_STEP,
    make: () => new PuzzleIsland(),
    fill(island, puzzle: number) {
      // Draw each island above the next one, so that the path disappears behind it.
      island.order = -puzzle;
      island.show(puzzle, hidesVictory ? oldIslandLook(puzzle, selected) : islandLook(puzzle));
      island.chosen = puzzle === chosen;
      island.tapped = () => choose(puzzle);
    },
  });
  parts.listNode.add(list);
  list.items = PUZZLES;

  function show(): void {
    const { cannon, magic } = Global.tiaozhanBuff;
    parts.bonus.text = `【累计加成】${KINDS.light}+${percent(cannon)}；${KINDS.shadow}+${percent(magic)}`;
    list.items = PUZZLES;
    showPuzzle(parts, chosen);
  }
  function choose(puzzle: number): void {
    chosen = puzzle;
    show();
  }

  let isPlaced = false;
  const window = new FullScreenWindow(node, (space) => {
    arrangeChallenge(parts, space);
    list.height = space.height - space.top - LIST_TOP;
    list.y = -list.height / 2;
    list.offset = isPlaced ? list.offset : (chosen - 3) * PUZZLE_STEP;
    isPlaced = true;
  });
  watchRecords(
    window,
    () => JSON.stringify([PlayerInfo.userData.tiaozhan, PlayerInfo.userData.diamond, PlayerInfo.userData.bestStage]),
    show,
  );

  parts.start.tapped = () => {
    if (accessTo(chosen) === 'paid' && !canPay({ kind: 'diamond', num: priceOfTry() })) tip(NOT_ENOUGH.diamond);
    else if (openPuzzle(chosen)) window.close();
  };
  parts.help.tapped = () => Main.open('tiaozhanHelp');
  onTap(parts.close, () => window.close());

  startTutorialWhenReady(window, parts.start);
  if (reward) {
    const showVictory = () => {
      hidesVictory = false;
      choose(nextPuzzle());
    };
    after(SLIDE_SECONDS, () => Main.open('tiaozhanResult', reward, showVictory));
  }
  return window;
}

/** Opens the popup with the result of a try. Without a reward, the try has failed. */
export function tiaozhanResult(reward?: ChallengeGift, onClosed?: () => void): GameWindow | undefined {
  const { node, parts } = outcomePopup(reward !== undefined);
  if (reward) {
    const [kind, num] = reward;
    if (typeof kind === 'number') {
      const gain = itemOf(kind, num);
      parts.gifts.add(new ItemGrid([{ ...lookOf(gain), times: true }], 5, 132, 120));
      parts.words.text = nameOf(gain)!;
    } else {
      parts.gifts.add(new Sprite(giftPicture(reward))).scale = 0.8;
      parts.words.text = `所有${KINDS[kind]}伤害+${num}%`;
    }
  } else parts.words.text = '换个炮台或位置，再试一次';
  parts.okBtn.tapped = () => node.close();
  if (onClosed) node.onClosed(onClosed);
  return node;
}

/** Opens the list of monsters in the wave. */
export function monsterList(wave: readonly FixedMonster[]): GameWindow | undefined {
  const { node, parts } = monsterListLayout();
  parts.list.items = wave.map(({ t, h, s }) => ({ picture: `monster/${t}`, hp: String(h), speed: s }));
  return node;
}

export function tiaozhanHelp(): GameWindow | undefined {
  return new TextPopup('趣味闯关', [
    [
      '【玩法】',
      '每一关都有固定的地图、怪物和炮台，从给出的炮台中选择上阵，击败所有怪物即可过关。\n上阵炮台的总战力不能超过战力限制，挑战开始后不能再移动炮台。\n这里的炮台不受外部加成影响，点击炮台可以查看属性。\n每日首次挑战免费，之后需要消耗钻石，已通关卡永久免费。',
    ],
    ['【奖励】', '首次通过关卡可以获得永久伤害加成或道具，加成在主战场生效。'],
    [
      '【建议】',
      '开始之前先查看怪物的血量和速度。\n把炮台放在拐弯处，能更久地打到怪物；减速和群攻的炮台搭配使用效果更好。',
    ],
  ]);
}
