import { type Gain, grant } from '../core/gains.ts';
import { cannonsOnTab } from '../core/pieces.ts';
import { tip } from '../core/tip.ts';
import { TAB_LIMIT } from '../data/board.ts';
import { game, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';

/** Start of the reward's flight, in front of the popup. */
const FROM = { x: 0, y: -200 };

/** Returns how many more cannons of this kind fit on their tab. */
export function roomFor(cannon: number, places: number = TAB_LIMIT): number {
  return Math.max(0, Math.min(places, TAB_LIMIT) - cannonsOnTab(PlayerInfo.boxData, cannon < 200 ? 1 : 2));
}

interface Giving {
  pay?(gains: readonly Gain[]): void;
  /** Maximum number of cannons on the tab, if it is lower than the usual limit. */
  places?: number;
}

/**
 * Grants a gift with ordinary cannons, without those that don't fit on their tab. Returns a function that closes the
 * popup and lets the gift fly to its place. Its argument `shown` means that the currency counters already include the
 * gift.
 */
export function giveCannons(gift: readonly Gain[], { pay = grant, places }: Giving = {}) {
  let tooMuch = '';
  const gains = gift.flatMap((gain): Gain | [] => {
    if (gain.kind !== 'cannon') return gain;
    const room = roomFor(gain.id, places);
    if (gain.num <= room) return gain;
    tooMuch = `合成室已满，${room > 0 ? '部分' : '炮台'}无法获取!`;
    return room > 0 ? { ...gain, num: room } : [];
  });
  pay(gains);
  return (popup: GameWindow, shown?: true) =>
    popup.vanish((done) =>
      game.getGiftAct(gains, {
        from: FROM,
        ...(shown && { shown }),
        landed() {
          if (tooMuch) tip(tooMuch);
          done();
        },
      }),
    );
}
