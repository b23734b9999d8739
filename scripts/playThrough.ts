import type { GridView } from '../src/battlePage/grid/gridView.ts';
import { cannonId, isStar } from '../src/core/cannonKinds.ts';
import { canPay } from '../src/core/costs.ts';
import { isOpen } from '../src/core/features.ts';
import { now } from '../src/core/now.ts';
import { mapList } from '../src/data/mapLayouts.ts';
import { PAGE } from '../src/data/pages.ts';
import type { Point } from '../src/engine/node.ts';
import { levelOf, priceOf, upgradeCannon } from '../src/growth/research/cannonLevels.ts';
import { goHome, playTutorial } from '../tests/playTutorial.ts';
import { startGame } from '../tests/startGame.ts';

/**
 * Plays a new game like a sensible new player, without paying: follows the tutorials, accepts gifts, builds while there
 * is space, merges equal cannons, moves the best ones to the field and spends gold on their levels. Prints the game time
 * at every tenth stage.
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

/** Merges two equal ordinary cannons. Returns false if there are none. */
function mergeOnePair(): boolean {
  const { cells } = grid;
  for (const [index, cell] of cells.entries()) {
    const { type, record } = cell.piece;
    if (isStar(record.lv)) continue;
    const equal = cells.slice(index + 1).find(({ piece }) => piece.type === type && piece.record.lv === record.lv);
    if (!equal) continue;
    drag(equal.toWorld(), cell.toWorld());
    return true;
  }
  return false;
}

/** Returns a free cell for a cannon, preferably one that the map recommends. */
function freeCell(): Point | undefined {
  const { initialBoxs, row, col } = mapList[boxsMap.mapIndex];
  const all = Array.from({ length: row * col }, (_, index) => ({ x: index % col, y: Math.floor(index / col) }));
  for (const { x, y } of [...initialBoxs, ...all]) {
    const position = boxsMap.getPosByColRow(x, y);
    const cell = boxsMap.getBoxByPos(position);
    if (cell && !cell.isRoad && cell.type === -1) return position;
  }
  return undefined;
}

/**
 * Moves the best cannon to a free cell of the field, or swaps it with a weaker one. Returns false if that's impossible.
 */
function placeBestCannon(): boolean {
  const best = [...grid.cells].sort((a, b) => b.piece.record.lv - a.piece.record.lv).at(0);
  const weakest = [...PlayerInfo.boxData.mapBox].sort((a, b) => a.lv - b.lv).at(0);
  if (!best) return false;
  const free = freeCell();
  if (free) drag(best.toWorld(), free);
  else if (weakest && weakest.lv < best.piece.record.lv) {
    drag(best.toWorld(), boxsMap.getPosByColRow(weakest.x, weakest.y));
  } else return false;
  return true;
}

/** Buys levels for the cannons on the field while there is gold, the cheapest first. */
function upgradeFieldCannons(): void {
  if (!isOpen('strengthening')) return;
  const kinds = new Set(
    PlayerInfo.boxData.mapBox.filter(({ lv }) => !isStar(lv)).map(({ type, lv }) => cannonId(type, lv)),
  );
  for (;;) {
    const [cheapest] = [...kinds].sort((a, b) => levelOf(a) - levelOf(b));
    if (!cheapest || !canPay({ kind: 'gold', num: priceOf(cheapest) })) return;
    upgradeCannon(cheapest);
  }
}

function acceptGifts(): void {
  for (const [name, button] of GIFTS) {
    const acceptButton = game[name]?.find(button);
    if (!acceptButton) continue;
    seconds(1);
    tap(acceptButton);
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
  if (PlayerInfo.userData.addNum > 0 && composeBoxs.checkCanAdd()) bottom.btnEvent(undefined, PAGE.battle);
  if (!mergeOnePair() && !placeBestCannon()) {
    const other = composeBoxs.nowTypeIndex === 1 && PlayerInfo.userData.bestStage >= 25 ? 2 : 1;
    composeBoxs.shiftBoxsType(other);
    upgradeFieldCannons();
  }
  frames(30);
  const { bestStage } = PlayerInfo.userData;
  if (bestStage < lastReported + 10) continue;
  lastReported = bestStage - (bestStage % 10);
  const field = PlayerInfo.boxData.mapBox.map(({ type, lv }) => `${type === 1 ? '' : 's'}${lv}`).join(' ');
  console.log(`stage ${lastReported}: ${playedTime()}, field ${field}`);
}
console.log(`best stage ${PlayerInfo.userData.bestStage + 1} after ${playedTime()}`);
