import { makeButton } from '../../engine/button.ts';
import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { Pie } from '../../engine/pie.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, type Tween, tween } from '../../engine/tween.ts';
import { ProgressBar } from '../../ui/progress.ts';
import { onColour } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';
import { Hand } from '../game/hand.ts';

/** How deep the face sinks onto its wall. */
const SINK = 5;

/**
 * The heart of the bar: a tap builds a cannon. The ring around it is the rainbow gauge, the bar on it fills with the
 * next charge.
 */
export class BuildButton extends Node {
  tapped: () => void = () => {};
  gaugeTapped: () => void = () => {};
  readonly #gauge: Pie;
  /** Shakes and shrinks; the ring stands still. */
  readonly #body = new Node('body');
  readonly #face = new Sprite('build/button');
  readonly #content = new Node();
  readonly #charge = new ProgressBar(122, 34, 'yellow');
  readonly #flash = new Sprite('fx/ring', 'addActFrame');
  readonly #refusal = new Sprite('fx/ring', 'cantAddFrame');
  /** The gauge is full. */
  readonly #full = new Sprite('ui/button-yellow', 'rainbowTimeBg');
  readonly #hand = new Hand();
  readonly #press = tween(this.#body).to(0.05, { scale: 0.9 }).to(0.05, { scale: 1 });
  #shake: Tween<Node> | undefined;

  constructor() {
    super('addBtnNode');
    // Their light comes out from behind the ring.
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
    this.#body.add(this.#content);
    const hammer = this.#content.add(new Sprite('icon/hammer'));
    hammer.place(-1, 33);
    hammer.scale = 1.2;
    this.#content.add(new Label('打造', onColour(39))).y = -22;
    this.#content.add(this.#charge).y = -64;
    makeButton(this.#face, {
      pressed: (down) => {
        this.#face.picture = down ? 'build/button-down' : 'build/button';
        this.#content.y = down ? -SINK : 0;
      },
      tapped: () => this.tapped(),
    });
    this.#addFullMark();
    this.add(this.#hand);
  }

  #addFullMark(): void {
    const mark = this.add(this.#full);
    Object.assign(mark, { width: 164, height: 54, y: 100, active: false, touchPad: 8 });
    mark.add(new Label('彩虹时刻', onColour(27))).y = 4;
    onTap(mark, () => this.gaugeTapped());
    tween(mark).to(0.5, { scale: 1.06 }, 'sineInOut').to(0.5, { scale: 1 }, 'sineInOut').repeat().start();
  }

  /** A tapping hand asks to build. */
  set inviting(on: boolean) {
    if (on) this.#hand.tap({ x: 66, y: 12 });
    else this.#hand.hide();
  }

  set full(full: boolean) {
    this.#full.active = full;
  }

  /** Of the rainbow gauge. */
  set gauge(share: number) {
    this.#gauge.share = share;
  }

  /** Of the next charge. */
  set charge(share: number) {
    this.#charge.share = share;
  }

  set count(text: string) {
    this.#charge.text = text;
  }

  press(): void {
    this.#press.stop();
    this.#press.start();
  }

  /** Nothing can be built. */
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

  /** As it stands when nobody touches it. */
  rest(): void {
    stopTweens(this.#body);
    Object.assign(this.#body, { x: 0, scale: 1 });
  }
}
