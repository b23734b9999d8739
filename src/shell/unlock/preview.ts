import type { WindowKind } from '../../contracts/windows.ts';
import { shownBestStage } from '../../core/features.ts';
import { unlockInfo } from '../../data/features.ts';
import { unlockStageList } from '../../data/stages.ts';
import { PlayerInfo } from '../../singletons.ts';
import { BAR, previewLayout, STEP } from './previewLayout.ts';

/**
 * Returns the stages of the five pictures, the index of the next one (-1 if all are unlocked), and the filled share of
 * the progress bar.
 */
export function previewAt(stage: number, slots = 5) {
  const next = unlockStageList.findIndex((opening) => opening > stage);
  if (next < 0) return { stages: unlockStageList.slice(0, slots), next, share: 1 };
  const first = Math.max(0, Math.min(next - 2, unlockStageList.length - slots));
  const stages = unlockStageList.slice(first, first + slots);
  const previousStage = unlockStageList[next - 1] ?? 0;
  const progress = (stage - previousStage) / (unlockStageList[next] - previousStage);
  const widthBeforeFirst = (BAR.width - STEP * (slots - 1)) / 2;
  const width = next === 0 ? widthBeforeFirst * progress : widthBeforeFirst + STEP * (next - first - 1 + progress);
  return { stages, next: next - first, share: width / BAR.width };
}

function slotState(index: number, next: number): 'done' | 'next' | 'later' {
  if (index === next) return 'next';
  return next < 0 || index < next ? 'done' : 'later';
}

/** Window with the next features and the progress towards them. */
export const unlockAdvanceNode: WindowKind = {
  bundles: ['shared'],
  button: 'unlockBtn',
  make() {
    const { node, parts } = previewLayout(PlayerInfo.userData.stage + 1);
    const { stages, next, share } = previewAt(shownBestStage(), parts.slots.length);
    for (const [index, opening] of stages.entries()) {
      parts.slots[index].show(unlockInfo(opening).picture, slotState(index, next));
    }
    parts.feature.text = next < 0 ? '解锁功能' : unlockInfo(stages[next]).name;
    parts.bar.share = share;
    parts.barText.text = next < 0 ? '全部解锁完毕' : `第${stages[next]}关解锁`;
    return node;
  },
};
