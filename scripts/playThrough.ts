import type { GridView } from '../src/board/grid/gridView.ts';
import { isStar } from '../src/core/kinds.ts';
import { now } from '../src/core/now.ts';
import type { MapRecord } from '../src/core/records.ts';
import { mapList } from '../src/data/mapLayouts.ts';
import { PAGE } from '../src/data/pages.ts';
import type { Point } from '../src/engine/node.ts';
import { goHome, playTutorial } from '../tests/playTutorial.ts';
import { startGame } from '../tests/startGame.ts';

/**
 * Plays a new game like a sensible new player, by touch and without paying: follows the tutorials, accepts gifts,
 * builds while there is space, merges equal cannons and moves the best ones to the field. Prints the game time at every
 * tenth stage.
 *
 *     npx tsx scripts/playThrough.ts [stages] [hours]
 */

const LAST_STAGE = Number(process.argv[2] ?? 60);
const MAX_HOURS = Number(process.argv[3] ?? 12);

/** Gift popups that open by themselves, and the button that accepts each gift. */
const GIFTS = [
  ['getNewPlayerGift', 'adBtn'],
  ['getBossGift', 'getBtn'],
  ['getHelpfullGift', 'adBtn'],
  ['sign', 'signBtn'],
] as const;

const play = startGame({ newcomer: true });
const began = now();
play.seconds(4);
const { stage, Guide, Main, PlayerInfo, game, composeBoxs, bottom, boxsMap, frames, seconds, tap } = play;
const grid = composeBoxs.node.children.find(({ name }) => name === 'grid') as GridView;

/** Drags like a fast player: a fifth of a second for the drag, then a short pause. */
function drag(from: Point, to: Point): void {
  stage.touches.start(1, from.x, from.y);
  frames(4);
  stage.touches.move(1, to.x, to.y);
  frames(8);
  stage.touches.end(1);
  frames(20);
}

function mergeOnePair(): boolean {
  const { cells } = grid;
  for (const [at, cell] of cells.entries()) {
    const { type, record } = cell.piece;
    const like = cells.find(
      ({ piece }, other) =>
        other > at &&
        piece.type === type &&
        piece.record.lv === record.lv &&
        piece.record.d?.toString() === record.d?.toString(),
    );
    if (!like || isStar(record.lv)) continue;
    drag(like.toWorld(), cell.toWorld());
    return true;
  }
  return false;
}

/** Returns a free cell for a cannon, preferably one that the map recommends. */
function freeCell(): Point | undefined {
  const { initialBoxs, row, col } = mapList[boxsMap.mapIndex];
  const all = Array.from({ length: row * col }, (_, at) => ({ x: at % col, y: Math.floor(at / col) }));
  for (const { x, y } of [...initialBoxs, ...all]) {
    const at = boxsMap.getPosByColRow(x, y);
    const cell = boxsMap.getBoxByPos(at);
    if (cell && !cell.isRoad && cell.type === -1) return at;
  }
  return undefined;
}

function placeBestCannon(): boolean {
  const best = grid.cells.reduce(
    (top, cell) => (!top || cell.piece.record.lv > top.piece.record.lv ? cell : top),
    undefined as (typeof grid.cells)[number] | undefined,
  );
  if (!best) return false;
  const free = freeCell();
  const weakest = PlayerInfo.boxData.mapBox.reduce(
    (low, record) => (!low || record.lv < low.lv ? record : low),
    undefined as MapRecord | undefined,
  );
  if (free) drag(best.toWorld(), free);
  else if (weakest && weakest.lv < best.piece.record.lv) {
    drag(best.toWorld(), boxsMap.getPosByColRow(weakest.x, weakest.y));
  } else return false;
  return true;
}

function acceptGifts(): void {
  for (const [name, button] of GIFTS) {
    const taker = game[name]?.find(button);
    if (!taker) continue;
    seconds(1);
    tap(taker);
    // Some gifts show a video first.
    seconds(3);
  }
}

const playedTime = (): string => {
  const minutes = Math.floor((now() - began) / 60_000);
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')} h`;
};

let lastReported = 0;
while (PlayerInfo.userData.bestStage < LAST_STAGE && now() - began < MAX_HOURS * 3_600_000) {
  if (Guide!.node.active) playTutorial(play);
  acceptGifts();
  if (Main.covered || Main.nowIndex !== PAGE.battle) goHome(play);
  if (PlayerInfo.userData.addNum > 0 && composeBoxs.checkCanAdd()) bottom.btnEvent(undefined, 2);
  if (!mergeOnePair() && !placeBestCannon()) {
    const other = composeBoxs.nowTypeIndex === 1 && PlayerInfo.userData.bestStage >= 25 ? 2 : 1;
    composeBoxs.shiftBoxsType(undefined, other);
  }
  frames(30);
  const { bestStage } = PlayerInfo.userData;
  if (bestStage < lastReported + 10) continue;
  lastReported = bestStage - (bestStage % 10);
  const field = PlayerInfo.boxData.mapBox.map(({ type, lv }) => `${type === 1 ? '' : 's'}${lv}`).join(' ');
  console.log(`stage ${lastReported}: ${playedTime()}, field ${field}`);
}
console.log(`best stage ${PlayerInfo.userData.bestStage + 1} after ${playedTime()}`);
