import { checkConnect } from '../core/connection.ts';
import { tip } from '../core/tip.ts';
import { tween } from '../engine/tween.ts';
import { PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { ItemCell } from '../ui/itemCell.ts';
import { RewardsWindow } from '../ui/rewardsWindow.ts';
import { GearCell } from './gearCell.ts';
import { gearLook } from './gearRules.ts';
import { travelPopup } from './petPopups.ts';
import { endTravel, isTravelling, startTravel, travelRefusal } from './travelRules.ts';

/** Size of the reward cells. */
const SIZE = 114;
const ABOUT =
  '游历期间每分钟消耗<color=#1DBC40>5点</color>饱食度，游历结束后有几率带回<color=#1DBC40>宠物装备、高级面包、洗髓丹</color>等道具。游历最多持续120分钟，不影响宠物战斗。';

/** Popup that explains journeys and starts one. */
function startPopup(): GameWindow {
  const { node, parts } = travelPopup();
  parts.pet.kind = PlayerInfo.userData.pet.id;
  parts.about.text = ABOUT;
  tween(parts.pet).by(1, { y: 10 }, 'sineInOut').by(1, { y: -10 }, 'sineInOut').repeat().start();
  parts.startBtn.tapped = () => {
    // Can fail: the food may have been used up since the popup was opened.
    const refusal = startTravel();
    if (refusal) tip(refusal);
    node.close();
  };
  return node;
}

/** Ends the journey and shows what the pet has found. */
function endJourney(): GameWindow | undefined {
  const { gains, pieces } = endTravel();
  const cells = [
    ...gains.map((gain) => new ItemCell(SIZE, { ...lookOf(gain), times: true })),
    ...pieces.map((piece) => {
      const cell = new GearCell(piece.id, SIZE);
      cell.show(gearLook(piece));
      return cell;
    }),
  ];
  if (cells.length === 0) {
    tip('本次游历没有带回物品');
    return undefined;
  }
  // Show the message below the rewards that fly in.
  tip('宠物回归，带回以下物品', { startY: -540, rise: 40 });
  return new RewardsWindow('宠物回归', cells, SIZE);
}

/** Starts a journey, or calls the pet back from one. */
export function petTravel(): GameWindow | undefined {
  const refusal = travelRefusal();
  if (refusal) {
    tip(refusal);
    return undefined;
  }
  if (!isTravelling()) return startPopup();
  return checkConnect() ? undefined : endJourney();
}
