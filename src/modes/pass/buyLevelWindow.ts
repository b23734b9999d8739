import { tip } from '../../core/tip.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { buyLevel, isMaxLevel, levelsLeft, passLevel } from './levels.ts';
import { buyLevelLayout } from './passPageLayouts.ts';

/** Shows a message above the popup, so that it doesn't cover the buttons. */
export const showMessage = (text: string, timeScale?: number): void => tip(text, { startY: 350, rise: 100, timeScale });

/** Opens the popup that sells a level for diamonds or leads to the quests. */
export function buyPassLevel(toQuests: () => void): GameWindow | undefined {
  const { node, parts } = buyLevelLayout();
  parts.questBtn.tapped = () => node.close(toQuests);
  parts.buyBtn.tapped = () => {
    const refusal = buyLevel();
    GameAudio?.playEff(refusal ? 'refused' : 'buy');
    if (refusal) return showMessage(refusal);
    stopTweens(parts.badge);
    parts.badge.scale = 1.3;
    tween(parts.badge).to(0.3, { scale: 1 }, 'backOut').start();
  };
  watchRecords(node, passLevel, (level) => {
    parts.level.text = level;
    parts.buyBtn.enabled = !isMaxLevel();
  });
  watchRecords(
    node,
    () => (isMaxLevel() ? '已满级' : `今天还能买${levelsLeft()}次`),
    (text) => {
      parts.left.text = text;
    },
  );
  return node;
}
