import { makeButton } from '../../engine/button.ts';
import { Digits } from '../../engine/digits.ts';
import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { type Burst, Particles } from '../../engine/particles.ts';
import { Pie } from '../../engine/pie.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, type Tween, tween } from '../../engine/tween.ts';
import { Guide } from '../../singletons.ts';
import { Hand } from '../../ui/hand.ts';
import { ProgressBar } from '../../ui/progress.ts';
import { onColour } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';

/** Distance that the button moves down when it is pressed. */
const PRESS_DEPTH = 5;

/** Opacity of the grey overlay and of the hammer while there are no charges. */
const GREY_OPACITY = 170;
const HAMMER_OPACITY = 70;

/** The end of the handle, around which the hammer turns, and its angles: `up` while pressed, `down` when it strikes. */
const GRIP = { x: 0.82, y: 0.16, up: -26, down: 30 };
/** Only a few short sparks, because the next stroke may follow immediately. */
const SPARKS: Burst = {
  pictures: ['fx/star'],
  count: 5,
  speed: [220, 400],
  life: [0.24, 0.36],
  spread: [50, 170],
  gravity: 700,
  scale: [0.9, 0.25],
  spin: 300,
  tints: [0xffe682, 0xffffff],
};
/** Position where the hammer strikes. */
const STRIKE_POINT = { x: -46, y: 44 };

/**
 * The large button in the bottom bar that builds a cannon. The ring around it is the rainbow gauge, the bar on it shows
 * the progress towards the next charge.
 */
export class BuildButton extends Node {
  tapped: () => void = () => {};
  gaugeTapped: () => void = () => {};
  readonly #gauge: Pie;
  /** The part that shakes and shrinks, without the ring. */
  readonly #body = new Node('body');
  readonly #face = new Sprite('build/button', 'face');
  readonly #greyFace = new Sprite('build/button');
  readonly #content = new Node();
  readonly #hammer = new Sprite('icon/hammer');
  readonly #sparks = new Particles('sparks');
  readonly #seconds = new Digits('', onColour(58));
  readonly #charge = new ProgressBar(122, 34, 'yellow');
  /** Visible while charges are refilled faster. */
  readonly #bolt = new Sprite('icon/bolt', 'addTimeReduceActNode');
  readonly #flash = new Sprite('fx/ring', 'addActFrame');
  readonly #refusal = new Sprite('fx/ring', 'cantAddFrame');
  /** Visible while the rainbow gauge is full. */
  readonly #fullMark = new Sprite('ui/button-yellow', 'rainbowTimeBg');
  readonly #hand = new Hand();
  readonly #press = tween(this.#body).to(0.05, { scale: 0.9 }).to(0.05, { scale: 1 });
  readonly #bounce = tween(this.#body)
    .to(0.08, { scaleX: 1.08, scaleY: 0.88 }, 'quadOut')
    .to(0.12, { scaleX: 0.94, scaleY: 1.08 }, 'quadInOut')
    .to(0.2, { scaleX: 1, scaleY: 1 }, 'backOut');
  #shake: Tween<Node> | undefined;
  #wait = 0;

  constructor() {
    super('addBtnNode');
    // Gauge and seconds change all the time. Drawing them separately keeps the rest of the bar cached.
    this.useRenderGroup();
    // These lights are added first, because they belong behind the ring.
    for (const [light, tint] of [
      [this.#flash, 0xffffff],
      [this.#refusal, 0xff4a3e],
    ] as const) {
      this.add(light);
      light.tint = tint;
      light.active = false;
    }
    const ring = this.add(new Sprite('build/ring'));
    makeButton(ring, { tapped: () => this.gaugeTapped() });
    this.#gauge = this.add(new Pie('build/rainbow'));
    this.#gauge.share = 0;
    this.add(this.#body);
    this.#body.add(this.#face);
    this.#body.add(this.#greyFace);
    this.#greyFace.look = 'grey';
    this.#greyFace.opacity = 0;
    this.#body.add(this.#content);
    this.#addHammer();
    this.#content.add(this.#seconds).y = 34;
    this.#content.add(new Label('打造', onColour(39))).y = -22;
    this.#content.add(this.#charge).y = -64;
    this.#charge.add(this.#bolt).place(-58, 2);
    this.#bolt.scale = 0.6;
    tween(this.#bolt).to(0.4, { scale: 0.72 }, 'sineInOut').to(0.4, { scale: 0.6 }, 'sineInOut').repeat().start();
    makeButton(this.#face, {
      pressed: (down) => {
        for (const face of [this.#face, this.#greyFace]) face.picture = down ? 'build/button-down' : 'build/button';
        this.#content.y = down ? -PRESS_DEPTH : 0;
        this.#swing(down ? GRIP.up : 0);
      },
      tapped: () => {
        Guide?.tapped(this.#face);
        this.tapped();
      },
    });
    this.#addFullMark();
    this.add(this.#sparks);
    this.add(this.#hand);
  }

  #addHammer(): void {
    const hammer = this.#content.add(this.#hammer);
    hammer.scale = 1.2;
    const { width, height } = hammer;
    hammer.anchorX = GRIP.x;
    hammer.anchorY = GRIP.y;
    hammer.place((GRIP.x - 0.5) * 1.2 * width - 1, (GRIP.y - 0.5) * 1.2 * height + 33);
  }

  #swing(angle: number): void {
    stopTweens(this.#hammer);
    tween(this.#hammer).to(0.05, { angle }, 'quadOut').start();
  }

  #addFullMark(): void {
    const mark = this.add(this.#fullMark);
    Object.assign(mark, { width: 164, height: 54, y: 100, active: false, touchPad: 8 });
    mark.add(new Label('彩虹时刻', onColour(27))).y = 4;
    onTap(mark, () => this.gaugeTapped());
    tween(mark).to(0.5, { scale: 1.06 }, 'sineInOut').to(0.5, { scale: 1 }, 'sineInOut').repeat().start();
  }

  /** Shows or hides a tapping hand that asks the player to build. */
  set showsHand(on: boolean) {
    if (on) this.#hand.tap({ x: 66, y: 12 });
    else this.#hand.hide();
  }

  set full(full: boolean) {
    this.#fullMark.active = full;
  }

  /** Level of the rainbow gauge, from 0 to 1. */
  set gauge(share: number) {
    this.#gauge.share = share;
  }

  /** Progress towards the next charge, from 0 to 1. */
  set charge(share: number) {
    this.#charge.share = share;
  }

  set fast(fast: boolean) {
    this.#bolt.active = fast;
  }

  set count(text: string) {
    this.#charge.text = text;
  }

  /** Seconds until the next charge if there are none; otherwise 0. */
  set wait(seconds: number) {
    if (seconds === this.#wait) return;
    if (seconds === 0 || this.#wait === 0) this.#showEmpty(seconds > 0);
    this.#wait = seconds;
    this.#seconds.text = seconds || '';
  }

  #showEmpty(empty: boolean): void {
    stopTweens(this.#greyFace);
    tween(this.#greyFace)
      .to(0.15, { opacity: empty ? GREY_OPACITY : 0 })
      .start();
    this.#hammer.opacity = empty ? HAMMER_OPACITY : 255;
  }

  press(): void {
    this.#playOnBody(this.#press);
  }

  /** Plays the hammer stroke after the player has built a cannon. */
  strike(): void {
    const hammer = this.#hammer;
    stopTweens(hammer);
    hammer.angle = GRIP.up;
    tween(hammer)
      .to(0.05, { angle: GRIP.down }, 'quadIn')
      .call(() => this.#sparks.burst(STRIKE_POINT.x, STRIKE_POINT.y, SPARKS))
      .to(0.16, { angle: 0 }, 'backOut')
      .start();
  }

  /** Plays the animation for a new charge. */
  bounce(): void {
    this.#playOnBody(this.#bounce);
  }

  #playOnBody(motion: Tween<Node>): void {
    this.#press.stop();
    this.#bounce.stop();
    motion.start();
  }

  /** Plays the animation for a tap when nothing can be built. */
  refuse(): void {
    this.#shake?.stop();
    this.#body.x = 0;
    const side = Math.random() < 0.5 ? -10 : 10;
    this.#shake = tween(this.#body).to(0.15, { x: side }, 'quadOut').to(0.15, { x: 0 }, 'quadIn').start();
    const frame = this.#refusal;
    stopTweens(frame);
    Object.assign(frame, { active: true, opacity: 0, scale: 1.55 });
    tween(frame)
      .to(0.15, { opacity: 150 })
      .to(0.15, { opacity: 0 })
      .call(() => (frame.active = false))
      .start();
  }

  flash(): void {
    const frame = this.#flash;
    stopTweens(frame);
    Object.assign(frame, { active: true, opacity: 255, scale: 1.3 });
    tween(frame)
      .to(0.25, { scale: 1.3 * 1.3, opacity: 0 })
      .call(() => (frame.active = false))
      .start();
  }

  /** Stops the animations and resets the button. */
  reset(): void {
    stopTweens(this.#body);
    Object.assign(this.#body, { x: 0, scale: 1 });
    stopTweens(this.#hammer);
    this.#hammer.angle = 0;
  }
}
