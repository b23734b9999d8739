import { random } from '../../core/chance.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { doubledOnBonusDays, type FixedGain } from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { channel } from '../../host/channel.ts';
import { Global } from '../../singletons.ts';

const KINDS = ['gold', 'diamond', 'gem'] as const;
const GOLD = 12;
const AMOUNTS = { diamond: 50, gem: 500 } as const;

/** Returns the random reward of a UFO. The rune that makes UFOs come sooner also increases it. */
export function ufoGain(): FixedGain {
  const kind = KINDS[Math.floor(KINDS.length * random())];
  const share = (hasVipFeature('doubleUfo') ? 2 : 1) * (1 + 0.1 * Math.round(Global.stoneBuff.ufoTime / 10));
  if (kind === 'gold') return { kind, num: NumMath.multi(getStoreMoneyBaseNum(), GOLD * share) };
  const num = Math.round(AMOUNTS[kind] * share);
  return doubledOnBonusDays({ kind, num: channel.halfUfos ? Math.round(num / 2) : num });
}

/** Returns the countdown's text. `left` is the number of UFOs left today, `seconds` the time until the next. */
export function ufoText(left: number, seconds: number): string {
  if (left <= 0) return 'UFO已经抓完';
  return `UFO倒计时 ${Math.floor(seconds / 60)}分${String(seconds % 60).padStart(2, '0')}秒`;
}
