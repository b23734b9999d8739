import type { FixedMonster } from '../../battle/core/model.ts';
import type { FightGrid } from '../../contracts/battlePage.ts';
import { cannonId, kindOf } from '../../core/cannonKinds.ts';
import { getZhanLi } from '../../core/cannonRules.ts';
import { checkConnect } from '../../core/connection.ts';
import { NOT_ENOUGH } from '../../core/costs.ts';
import type { MapRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import {
  CHALLENGES,
  type ChallengeGift,
  type ChallengeMaps,
  fetchChallengeMaps,
  waveOf,
} from '../../data/challenge.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { fights, Global, game, Main } from '../../singletons.ts';
import { prepareGreyPopup } from '../../ui/popup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { fightFooter, fightHeader } from './challengeFightLayout.ts';
import { accessTo, priceOfTry, recordVictory, startTry } from './challengeRules.ts';

type Header = ReturnType<typeof fightHeader>;
type Footer = ReturnType<typeof fightFooter>;

/** Time after the start during which the leave button is disabled, to prevent accidental taps, in seconds. */
const LEAVE_DELAY = 2;

let maps: ChallengeMaps | undefined;

export const hasMaps = (): boolean => maps !== undefined;

/** Loads the maps. Called when the list of puzzles opens, so that they are ready when the player starts one. */
export async function loadMaps(): Promise<void> {
  if (maps) return;
  try {
    maps = await fetchChallengeMaps();
  } catch (error) {
    console.warn('Could not load the maps of the Fun Challenge; will retry when the player starts a puzzle', error);
  }
}

/** Returns the total power of the placed cannons. Each puzzle has a limit for it. */
function powerOf(pieces: readonly MapRecord[]): number {
  let power = 0;
  for (const { type, lv } of pieces) power += getZhanLi(cannonId(type, lv));
  return power;
}

const powerText = (power: number, limit: number): string =>
  `请合理选择上阵炮台，已选战力<color=${power > limit ? '#FF0000' : '#FFFFFF'}>${power}/${limit}</c>`;

/** Converts the cannon ids of a puzzle into the lists of the merge grid. */
const fightGridOf = (cannons: readonly number[]): FightGrid => {
  const ofType = (type: number) =>
    cannons
      .map(kindOf)
      .filter((kind) => kind.type === type)
      .map(({ lv }) => ({ lv }));
  return { 1: ofType(1), 2: ofType(2) };
};

/** Shows the power of the placed cannons, or during the fight that they can't be changed. */
function showPower({ node, parts }: Header, pieces: readonly MapRecord[], limit: number): void {
  let shownPower: number | undefined = -1;
  eachTick(node, () => {
    const power = fights.now?.running ? undefined : powerOf(pieces);
    if (power === shownPower) return;
    shownPower = power;
    parts.zhanli.text = power === undefined ? '挑战已经开始，场上不能进行任何操作' : powerText(power, limit);
  });
}

function showPriceOfTry({ node, parts }: Footer, puzzle: number): void {
  watchRecords(
    node,
    () => (accessTo(puzzle) === 'paid' ? priceOfTry() : 0),
    (price) => {
      parts.costLb.active = price > 0;
      parts.free.active = price === 0;
      parts.costLb.text = price;
    },
  );
}

/** Returns the reason why the placed cannons can't fight, or undefined if they can. */
function piecesRefusal(pieces: readonly MapRecord[], limit: number): string | undefined {
  if (pieces.length === 0) return '请先放置炮台';
  return powerOf(pieces) > limit ? '战力不能超过限制' : undefined;
}

/** Pays for a try. Returns false if the player can't start, and tells them why. */
function payForTry(puzzle: number, pieces: readonly MapRecord[], limit: number): boolean {
  const refusal = piecesRefusal(pieces, limit);
  if (refusal) {
    tip(refusal);
    return false;
  }
  if (checkConnect()) return false;
  if (startTry(puzzle)) return true;
  tip(NOT_ENOUGH.diamond);
  return false;
}

/** Starts the fight, and calls `onWon` after a victory. After a defeat the player can try again. */
function startFight({ parts }: Footer, monsters: readonly FixedMonster[], onWon: () => void): void {
  const { main: startButton, second: leaveButton } = parts.foot;
  game.hidePaoDetails();
  startButton.enabled = false;
  leaveButton.enabled = false;
  const cancelDelay = after(LEAVE_DELAY, () => {
    leaveButton.enabled = true;
  });
  parts.cost.active = false;
  prepareGreyPopup();
  fights.start({ monsters }, ({ won }) => {
    cancelDelay();
    if (won) {
      onWon();
      return;
    }
    startButton.enabled = true;
    leaveButton.enabled = true;
    parts.cost.active = true;
    Main.open('tiaozhanResult');
  });
}

/** Returns to the list of puzzles, which shows the reward of a victory. */
function leave(puzzle: number, reward?: ChallengeGift): void {
  game.closeFight();
  game.monsterList?.close();
  game.tiaozhanHelp?.close();
  Main.open('tiaozhanWindow', puzzle, reward);
}

function finishPuzzle(puzzle: number): void {
  const reward = recordVictory(puzzle);
  // If there is a reward, a popup tells the player about the victory.
  if (!reward) tip('闯关成功！');
  leave(puzzle, reward);
}

/** Opens a puzzle on the battle page. Returns false if the maps aren't loaded yet. */
export function openPuzzle(puzzle: number): boolean {
  if (!maps) {
    tip('资源加载中，请稍后再试');
    void loadMaps();
    return false;
  }
  Global.zhanli = maps.power;
  const map = maps.maps[puzzle - 1];
  const { limit } = CHALLENGES[puzzle - 1];
  const wave = waveOf(map);
  const pieces: MapRecord[] = [];
  const header = fightHeader();
  const footer = fightFooter();

  header.parts.titleNode.text = `第${puzzle}关`;
  header.parts.monsterBtn.tapped = () => Main.open('monsterList', wave);
  header.parts.challengeHelp.tapped = () => Main.open('tiaozhanHelp');
  showPower(header, pieces, limit);
  showPriceOfTry(footer, puzzle);
  footer.parts.foot.main.tapped = () => {
    if (payForTry(puzzle, pieces, limit)) startFight(footer, wave, () => finishPuzzle(puzzle));
  };
  footer.parts.foot.second.tapped = () => leave(puzzle);
  game.openFight(
    { kind: 'challenge', layout: map.map, roads: map.roads, pieces, grid: () => fightGridOf(map.cannons) },
    { head: header.node, foot: footer.node },
  );
  return true;
}
