import { now } from '../../core/now.ts';
import type { Node } from '../../engine/node.ts';
import { type Tween, tween } from '../../engine/tween.ts';
import { GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { EdgeGlow } from '../../ui/edgeGlow.ts';

/** Minimum time between two hints after a defeat, in ms. */
const ADVICE_INTERVAL = 300_000;

/** Makes the screen edges glow red when a monster gets through. The waves stand still meanwhile. */
export class DefeatFlash {
  readonly #glow = new EdgeGlow('dieRed', [0xff2a2a]);
  #flash: Tween<Node> | undefined;
  #advised = Number.NEGATIVE_INFINITY;

  constructor(layer: Node) {
    layer.add(this.#glow);
    this.#glow.active = false;
  }

  show(): void {
    const onTrial = game.sltStart === true;
    game.gameOver = true;
    GameAudio?.playEff('dieRed');
    this.#flash?.stop();
    this.#glow.fit(Main.node.width + Global.widthOffset, Main.node.height);
    // The forge covers the battle.
    this.#glow.active = !game.paoChanging;
    this.#glow.opacity = 0;
    this.#flash = tween<Node>(this.#glow)
      .to(0.7, { opacity: 200 })
      .to(0.5, { opacity: 0 })
      .call(() => {
        if (!Global.tiaozhaning && !onTrial) this.#advise();
        game.gameOver = false;
        this.#glow.active = false;
      })
      .start();
  }

  #advise(): void {
    if (PlayerInfo.userData.dieTipClosed || now() - this.#advised < ADVICE_INTERVAL) return;
    this.#advised = now();
    Main.open('dieTip');
  }
}
