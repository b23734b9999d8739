import { tip } from '../core/tip.ts';
import { GameAudio } from '../singletons.ts';

/** Shows why an upgrade is impossible. Always returns false, so that callers can return the result. */
export function refuse(reason: string): false {
  GameAudio?.playEff('refused');
  tip(reason);
  return false;
}
