import { allPieces } from '../core/pieces.ts';
import { PAGE } from '../data/pages.ts';
import { every } from '../engine/clock.ts';
import { bottom, composeBoxs, fights, Guide, game, Main, monsters, PlayerInfo } from '../singletons.ts';

/** Seconds between two checks. */
const CHECK_INTERVAL = 0.1;
/** Number of checks without a window after which no queued window is left. */
const CALM_CHECKS = 8;

/** Returns whether the player was shown these features, or has already used them. */
function knowsStarFeatures(): boolean {
  const { userData, questData } = PlayerInfo;
  return Boolean(userData.starRooms || userData.slt || questData.xsData);
}

const ownsStarCannon = (): boolean => allPieces(PlayerInfo.boxData).some(({ type, record }) => type !== 3 && record.d);

const isBusy = (): boolean =>
  Main.nowIndex !== PAGE.battle ||
  Main.acting ||
  Main.covered ||
  Guide!.node.active ||
  game.editing ||
  game.paoChanging ||
  game.gifting ||
  game.gameOver ||
  game.key ||
  fights.now !== undefined ||
  bottom.rainbowing ||
  monsters.pauseStage ||
  composeBoxs.selectBox !== undefined;

const betweenWaves = (): boolean => monsters.monstersJs.length === 0 && monsters.time <= monsters.headTime;

function markAsShown(): void {
  PlayerInfo.userData.starRooms = 1;
  PlayerInfo.saveUserData('userData');
}

/** Points at the features that the first star cannon unlocks: only once, and between two waves. */
export function watchStarFeatures(): void {
  let calmChecks = 0;
  every(CHECK_INTERVAL, () => {
    if (!bottom.loaded || knowsStarFeatures()) return;
    if (Main.nowIndex === PAGE.trials && ownsStarCannon()) markAsShown();
    calmChecks = isBusy() ? 0 : calmChecks + 1;
    if (calmChecks < CALM_CHECKS || !betweenWaves() || !ownsStarCannon()) return;
    Guide!.teach('starFeatures');
    Guide!.onLearnt(markAsShown);
  });
}
