import type { FightGrid } from '../../contracts/board.ts';
import { getZhanLi } from '../../core/cannonRules.ts';
import { checkConnect } from '../../core/connection.ts';
import { NOT_ENOUGH } from '../../core/costs.ts';
import { idOf, kindOf } from '../../core/kinds.ts';
import type { MapRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { CHALLENGES, type ChallengeMaps, fetchChallengeMaps, waveOf } from '../../data/challenge.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { fights, Global, game, Main } from '../../singletons.ts';
import { readyGrey } from '../../ui/popup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { beginTry, entryTo, priceOfTry, solve } from './challengeRules.ts';
import { challengeBar, challengeTitle } from './fightLayout.ts';

/** Seconds after the start in which the leave button is disabled, to prevent accidental taps. */
const HOLD = 2;

let maps: ChallengeMaps | undefined;

export const hasMaps = (): boolean => maps !== undefined;

/** Loads the maps. Called when the list of stages opens, so that they are ready when the player starts one. */
export async function loadMaps(): Promise<void> {
  if (maps) return;
  try {
    maps = await fetchChallengeMaps();
  } catch (error) {
    console.warn('challenge maps fail', error);
  }
}

/** Returns the combined power of the placed cannons, which the stage limits. */
function powerOf(pieces: readonly MapRecord[]): number {
  let power = 0;
  for (const { type, lv } of pieces) power += getZhanLi(idOf(type, lv));
  return power;
}

const powerLine = (power: number, limit: number): string =>
  `请合理选择上阵炮台，已选战力<color=${power > limit ? '#FF0000' : '#FFFFFF'}>${power}/${limit}</c>`;

/** Converts the cannon ids of a stage into the lists of the merge grid. */
const gridOf = (cannons: readonly number[]): FightGrid => {
  const ofType = (type: number) =>
    cannons
      .map(kindOf)
      .filter((kind) => kind.type === type)
      .map(({ lv }) => ({ lv }));
  return { 1: ofType(1), 2: ofType(2) };
};

/** Opens a stage on the battle page. Returns false if the maps aren't loaded yet. */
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
  const title = challengeTitle();
  const bar = challengeBar();
  const { main, second } = bar.parts.foot;

  title.parts.titleNode.text = `第${puzzle}关`;
  title.parts.monsterBtn.tapped = () => Main.open('monsterList', wave);
  title.parts.challengeHelp.tapped = () => Main.open('tiaozhanHelp');
  let shown: number | undefined = -1;
  eachTick(title.node, () => {
    const power = fights.now?.running ? undefined : powerOf(pieces);
    if (power === shown) return;
    shown = power;
    title.parts.zhanli.text = power === undefined ? '挑战已经开始，场上不能进行任何操作' : powerLine(power, limit);
  });
  watchRecords(
    bar.node,
    () => (entryTo(puzzle) === 'paid' ? priceOfTry() : 0),
    (price) => {
      bar.parts.costLb.active = price > 0;
      bar.parts.free.active = price === 0;
      bar.parts.costLb.text = price;
    },
  );

  function leave(solved?: ReturnType<typeof solve>): void {
    game.closeFight();
    game.monsterList?.close();
    game.tiaozhanHelp?.close();
    Main.open('tiaozhanWindow', puzzle, solved);
  }

  main.tapped = () => {
    if (pieces.length === 0) return tip('请先放置炮台');
    if (powerOf(pieces) > limit) return tip('战力不能超过限制');
    if (checkConnect()) return;
    if (!beginTry(puzzle)) return tip(NOT_ENOUGH.diamond);
    game.hidePaoDetails();
    main.enabled = false;
    second.enabled = false;
    const stay = after(HOLD, () => {
      second.enabled = true;
    });
    bar.parts.cost.active = false;
    readyGrey();
    fights.start({ monsters: wave }, ({ won }) => {
      stay();
      if (won) {
        const gift = solve(puzzle);
        // With a reward, a popup tells the player about the victory.
        if (!gift) tip('闯关成功！');
        leave(gift);
        return;
      }
      main.enabled = true;
      second.enabled = true;
      bar.parts.cost.active = true;
      Main.open('tiaozhanResult');
    });
  };
  second.tapped = () => leave();
  game.openFight(
    { kind: 'challenge', layout: map.map, roads: map.roads, pieces, grid: () => gridOf(map.cannons) },
    { head: title.node, foot: bar.node },
  );
  return true;
}
