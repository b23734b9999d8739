import type { WindowKind } from '../../contracts/windows.ts';
import { shownStage } from '../../core/features.ts';
import { newsOf } from '../../data/features.ts';
import { unlockStageList } from '../../data/stages.ts';
import { PlayerInfo } from '../../singletons.ts';
import { BAR, previewLayout, STEP } from './previewLayout.ts';

/**
 * Returns the stages of the five pictures, the index of the next one (-1 if all are unlocked), and the progress bar's
 * share.
 */
export function previewAt(stage: number, slots = 5) {
  // Width of the bar before the first picture.
  const start = (BAR.width - STEP * (slots - 1)) / 2;
  const next = unlockStageList.findIndex((opening) => opening > stage);
  const first = next < 0 ? 0 : Math.max(0, Math.min(next - 2, unlockStageList.length - slots));
  const stages = unlockStageList.slice(first, first + slots);
  if (next < 0) return { stages, next, share: 1 };
  const before = unlockStageList[next - 1] ?? 0;
  const way = (stage - before) / (unlockStageList[next] - before);
  const width = next === 0 ? start * way : start + STEP * (next - first - 1 + way);
  return { stages, next: next - first, share: width / BAR.width };
}

/** Window with the next features and the progress towards them. */
export const unlockAdvanceNode: WindowKind = {
  bundles: ['shared'],
  button: 'unlockBtn',
  make() {
    const { node, parts } = previewLayout(PlayerInfo.userData.stage + 1);
    const { stages, next, share } = previewAt(shownStage(), parts.slots.length);
    stages.forEach((opening, index) => {
      const state = next < 0 || index < next ? 'done' : index === next ? 'next' : 'later';
      parts.slots[index].show(newsOf(opening).picture, state);
    });
    parts.feature.text = next < 0 ? '解锁功能' : newsOf(stages[next]).name;
    parts.bar.share = share;
    parts.barText.text = next < 0 ? '全部解锁完毕' : `第${stages[next]}关解锁`;
    return node;
  },
};
