import type { NamedReward } from '../../contracts/board.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import type { Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, game, Main } from '../../singletons.ts';
import { PieceView } from '../../ui/piece.ts';
import { within } from './flyIns.ts';
import { flightOf } from './grants.ts';

/** Type of a piece and the tab it belongs to, counted from 0; gods and demons have one of their own. */
const PIECES = {
  cannon: { type: 1, tab: 0 },
  magic: { type: 2, tab: 1 },
  talou: { type: 3, tab: 2 },
} as const;
const GODS = 3;

/** A piece jumps out of the list and vanishes in its tab. */
function flyToTab(name: keyof typeof PIECES, lv: number, from: Point, wait: number, landed: () => void): void {
  const { type, tab } = PIECES[name];
  const { x, y } = composeBoxs.typeTogglePos[lv > 30 ? GODS : tab];
  const piece = new PieceView();
  piece.show({ type, lv, star: 0, d: type === 3 ? { t: 0 } : undefined });
  piece.place(from.x, from.y);
  after(wait, () => {
    Main.node.add(piece);
    GameAudio?.playEff('add');
    tween(piece)
      .by(0.25, { x: within(-50, 50), y: within(150, 180) }, 'quadOut')
      .wait(0.3)
      .to(0.3, { x, y }, 'quadIn')
      .call(() => GameAudio?.playEff('compose'))
      .to(0.2, { scale: 0 })
      .call(() => {
        piece.destroy();
        landed();
      })
      .start();
  });
}

/** Shows a list of rewards that the player has already: each flies to where it went. */
export function getGiftAct(rewards: readonly NamedReward[], { x, y }: Point = { x: 0, y: -250 }): void {
  let started = 0;
  let landed = 0;
  let others = false;
  const pieceLanded = () => {
    if (++landed < started) return;
    game.gifting = false;
    composeBoxs.shiftBoxsType(undefined, composeBoxs.nowTypeIndex, true, true);
    composeBoxs.updateSwitchLb();
  };
  for (const reward of rewards) {
    const flight = flightOf(reward);
    if (flight) {
      game.addGiftMoney(...flight, { x, y }, true);
      others = true;
    } else if (reward.name in PIECES) {
      const { name, gift } = reward as Extract<NamedReward, { name: keyof typeof PIECES }>;
      const level = 'id' in gift ? gift.id % 100 : 1;
      for (let i = 0; i < gift.num; i++)
        flyToTab(name, level, { x, y }, 0.1 * started++ + (others ? 0.6 : 0), pieceLanded);
    }
  }
  if (started > 0) game.gifting = true;
  if (rewards.some(({ name }) => name === 'item' || name === 'suiPian')) after(0.5, () => tip('道具已放入背包'));
}
