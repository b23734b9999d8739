import { pageTip } from '../core/tip.ts';
import { GameAudio } from '../singletons.ts';

/** Message for players who have too few points. */
export const TOO_FEW_POINTS = '活动积分不足！';

/** Tells the player why they can't buy something. */
export function refuse(reason: string): void {
  GameAudio?.playEff('refused');
  pageTip(reason);
}
