import { ownPieces } from '../core/pieces.ts';
import { PAGE } from '../data/pages.ts';
import { bottom, composeBoxs, fights, Guide, game, Main, monsters, PlayerInfo } from '../singletons.ts';

/** So many looks nothing has come between: what waits for its turn would have come. */
const CALM = 8;

let calm = 0;

/** He has found them, also before anybody showed them. */
function knowsStarRooms(): boolean {
  const { userData, questData } = PlayerInfo;
  return Boolean(userData.starRooms || userData.slt || questData.xsData);
}

const ownsStarCannon = (): boolean => ownPieces(PlayerInfo.boxData).some(({ type, record }) => type !== 3 && record.d);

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

/** Shows the way to what the first star cannon has opened, once, before the next monsters come. */
export function showStarRooms(): void {
  if (!bottom.loaded || knowsStarRooms() || !ownsStarCannon()) return;
  const remember = () => {
    PlayerInfo.userData.starRooms = 1;
    PlayerInfo.saveUserData('userData');
  };
  if (Main.nowIndex === PAGE.trials) remember();
  calm = isBusy() ? 0 : calm + 1;
  if (calm < CALM || !betweenWaves()) return;
  Guide!.teach('starRooms');
  Guide!.onLearnt(remember);
}
