import { canPay } from '../../core/costs.ts';
import type { Label } from '../../engine/label.ts';
import type { Button } from '../../ui/button.ts';
import type { Price } from '../../ui/price.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { TRIALS, type TrialName } from './trials.ts';
import { costOf, freeTries } from './tries.ts';

/** Keeps the price of the next try and the text on the start button up to date. */
export function showTryPrice(
  trial: TrialName,
  { free, cost, start }: { free: Label; cost: Price; start: Button },
): void {
  const { enter, key } = TRIALS[trial];
  cost.icon = `item/${key}`;
  // Updates stop during the fight, because the button is inactive then.
  watchRecords(
    start,
    () => `${freeTries(trial)} ${costOf(trial).num} ${canPay(costOf(trial))}`,
    () => {
      const triesLeft = freeTries(trial);
      free.active = triesLeft > 0;
      free.text = `今日剩余${triesLeft}次免费`;
      cost.active = triesLeft === 0;
      cost.text = `x${costOf(trial).num}`;
      cost.unaffordable = !canPay(costOf(trial));
      start.text = triesLeft > 0 ? `免费${enter}` : enter;
    },
  );
}
