import type { WindowKind } from '../../contracts/windows.ts';
import { shownStage } from '../../core/features.ts';
import { newsOf } from '../../data/features.ts';
import { unlockStageList } from '../../data/stages.ts';
import { PlayerInfo } from '../../singletons.ts';
import { previewLayout } from './previewLayout.ts';

/** Parts of the bar: up to the first picture, and from one picture to the next. */
const FIRST = 95;
const STEP = 140;
const WHOLE = 750;

/** What the five pictures show, and how far the player has come between them. */
export function previewAt(stage: number, slots = 5) {
  const next = unlockStageList.findIndex((opening) => opening > stage);
  const first = next < 0 ? 0 : Math.max(0, Math.min(next - 2, unlockStageList.length - slots));
  const stages = unlockStageList.slice(first, first + slots);
  if (next < 0) return { stages, next, share: 1 };
  const before = unlockStageList[next - 1] ?? 0;
  const way = (stage - before) / (unlockStageList[next] - before);
  const width = next === 0 ? FIRST * way : FIRST + STEP * (next - first - 1 + way);
  return { stages, next: next - first, share: width / WHOLE };
}

/** The next features, and the way to them. */
export const unlockAdvanceNode: WindowKind = {
  bundles: ['shared'],
  door: 'unlockBtn',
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
