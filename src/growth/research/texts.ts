import { type Cost, canPay } from '../../core/costs.ts';
import { NumMath } from '../../core/numMath.ts';
import type { Label } from '../../engine/label.ts';
import { COLOUR } from '../../ui/style.ts';
import type { CannonStats } from './cannonLevels.ts';

/** Returns the caption followed by the price, which is red if the player can't pay it. */
export function priceText(caption: string, cost: Cost): string {
  const price = NumMath.numToString(cost.num);
  return caption + (canPay(cost) ? price : `<color=${COLOUR.insufficient}>${price}</c>`);
}

/** Shows the damage, and behind it what the next level adds, in another colour if that level is a milestone. */
export function showDamage(damage: Label, gain: Label, stats: CannonStats, caption = ''): void {
  damage.text = caption + NumMath.numToString(stats.damage);
  gain.text = `+${stats.gain}%`;
  gain.colour = stats.nextIsMilestone ? COLOUR.emphasis : COLOUR.positive;
  gain.x = damage.x + damage.width + 10;
}
