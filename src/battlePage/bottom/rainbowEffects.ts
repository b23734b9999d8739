import type { Node } from '../../engine/node.ts';
import { type Burst, Particles } from '../../engine/particles.ts';
import { Sprite } from '../../engine/sprite.ts';
import { type Tween, tween } from '../../engine/tween.ts';
import { GameAudio, Global, Main } from '../../singletons.ts';
import { EdgeGlow } from '../../ui/edgeGlow.ts';
import { nextBlink } from '../rules/rainbow.ts';
import type { BuildButton } from './buildButton.ts';

const COLOURS = [0xff4f4f, 0xff9a30, 0xffe13a, 0x6be04a, 0x36c8f0, 0x4a74ff, 0xa55cf2, 0xff5fb4];

const CONFETTI: Burst = {
  pictures: ['fx/confetti1', 'fx/confetti2', 'fx/confetti3', 'fx/confetti4'],
  count: 46,
  speed: [300, 1250],
  life: [0.9, 1.7],
  spread: [35, 145],
  gravity: 1100,
  scale: [1, 0.7],
  spin: 300,
};

/** Distance between the lower edge of the screen and the build button, where the confetti starts. */
const BUILD_BUTTON = 116;

const FIRST_BLINK = 0.25;

/** Effects of rainbow time: confetti, music, a tapping hand, and a growing glow at the screen edges. */
export class RainbowEffects {
  readonly #glow = new EdgeGlow('rainbowMask', COLOURS);
  readonly #confetti = new Particles('rainBowBoomAnim');
  readonly #rays = new Sprite('ui/prizelight', 'rainbowTimeActNode');
  readonly #button: BuildButton;
  #turning: Tween<Sprite> | undefined;
  #blinking: Tween<Node> | undefined;

  /** `layer` has to be above the page. */
  constructor(layer: Node, button: BuildButton) {
    this.#button = button;
    layer.add(this.#glow);
    layer.add(this.#confetti);
    this.#glow.active = false;
    this.#rays.scale = 0.5;
    this.#rays.active = false;
    button.add(this.#rays, 0);
  }

  start(): void {
    this.#glow.fit(Main.node.width + Global.widthOffset, Main.node.height);
    this.#stopBlinking();
    this.#glow.active = true;
    this.#glow.opacity = 0;
    this.#rays.active = true;
    this.#turning = tween(this.#rays).by(12, { angle: -360 }).repeat().start();
    this.#confetti.burst(0, BUILD_BUTTON - Main.node.height / 2, CONFETTI);
    this.#button.showsHand = true;
    GameAudio?.playEff('rainbowStart');
    GameAudio?.playRainBowMusic();
  }

  /** Sets the brightness of the screen edges, from 0 to 200, or makes them blink in the last seconds. */
  setGlow(brightness: number | 'blink'): void {
    if (brightness !== 'blink') this.#glow.opacity = brightness;
    else if (!this.#blinking) this.#blink(FIRST_BLINK);
  }

  #blink(half: number): void {
    this.#blinking = tween<Node>(this.#glow)
      .to(half, { opacity: 200 })
      .to(half, { opacity: 100 })
      .call(() => this.#blink(nextBlink(half)))
      .start();
  }

  #stopBlinking(): void {
    this.#blinking?.stop();
    this.#blinking = undefined;
  }

  end(): void {
    this.#stopBlinking();
    this.#rays.active = false;
    this.#turning?.stop();
    this.#button.showsHand = false;
    this.#glow.opacity = 200;
    tween<Node>(this.#glow)
      .to(0.3, { opacity: 0 })
      .call(() => (this.#glow.active = false))
      .start();
    GameAudio?.playMainMusic();
  }
}
