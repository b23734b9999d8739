import { type Gain, grant } from '../core/gains.ts';
import { cannonsOnTab } from '../core/pieces.ts';
import { tip } from '../core/tip.ts';
import { TAB_LIMIT } from '../data/board.ts';
import { game, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';

/** Over the popup's paper. */
const FROM = { x: 0, y: -200 };

/** How many more cannons their tab takes. */
export function roomFor(cannon: number, places: number = TAB_LIMIT): number {
  return Math.max(0, Math.min(places, TAB_LIMIT) - cannonsOnTab(PlayerInfo.boxData, cannon < 200 ? 1 : 2));
}

interface Giving {
  pay?(gains: readonly Gain[]): void;
  /** Of a tab, where the gift doesn't overfill it. */
  places?: number;
}

/**
 * Gives a gift with ordinary cannons; those that find no room on their tab stay behind. What comes back ends the popup:
 * everything flies to its place, and the player reads what was too much. `shown` if the purses have it already.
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
