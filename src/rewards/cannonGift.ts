import { kindOf } from '../core/cannonKinds.ts';
import { type Gain, grant } from '../core/gains.ts';
import { cannonsOnTab } from '../core/pieces.ts';
import { tip } from '../core/tip.ts';
import { TAB_LIMIT } from '../data/mergeGrid.ts';
import { game, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';

/** Start of the reward's flight, in front of the popup. */
const FLIGHT_START = { x: 0, y: -200 };

/** Returns how many more cannons of this kind fit on their tab. */
export function freePlacesFor(cannonId: number, tabLimit: number = TAB_LIMIT): number {
  return Math.max(0, Math.min(tabLimit, TAB_LIMIT) - cannonsOnTab(PlayerInfo.boxData, kindOf(cannonId).type));
}

interface GiftOptions {
  /** Adds the gift to the save. Replace it for a reward that is already owed to the player. */
  grantGains?(gains: readonly Gain[]): void;
  /** Maximum number of cannons on the tab, if it is lower than the usual limit. */
  tabLimit?: number;
}

/**
 * Grants a gift with ordinary cannons, without those that don't fit on their tab. Returns a function that closes the
 * popup and lets the gift fly to its place. Its argument `shown` means that the currency counters already include the
 * gift.
 */
export function grantCannonGift(gift: readonly Gain[], { grantGains = grant, tabLimit }: GiftOptions = {}) {
  let fullText = '';
  const gains = gift.flatMap((gain): Gain | [] => {
    if (gain.kind !== 'cannon') return gain;
    const free = freePlacesFor(gain.id, tabLimit);
    if (gain.num <= free) return gain;
    fullText = `合成室已满，${free > 0 ? '部分' : '炮台'}无法获取!`;
    return free > 0 ? { ...gain, num: free } : [];
  });
  grantGains(gains);
  return (popup: GameWindow, shown?: true) =>
    popup.closeAfter((done) =>
      game.getGiftAct(gains, {
        from: FLIGHT_START,
        ...(shown && { shown }),
        landed() {
          if (fullText) tip(fullText);
          done();
        },
      }),
    );
}
