import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { Global, game, Main } from '../singletons.ts';
import { onColour } from '../ui/style.ts';
import { Announcement } from '../ui/toasts.ts';

/** Base duration of the banner's animations at normal game speed, in seconds. */
const TIME = 0.7;
/** Distance from the centre in which the ribbon moves slowly. */
const DRIFT = 30;

/** Creates a banner that is as high as its picture. */
function banner(name: string, picture: string, width: number): Announcement {
  const node = new Announcement(name);
  const background = node.add(new Sprite(picture));
  background.width = width;
  node.width = width;
  node.height = background.height;
  return node;
}

/** Announces a stage with a narrow ribbon at the upper edge of the field, and then a boss with a large banner. */
export class StageTip extends Node {
  readonly #ribbon = this.add(banner('ribbon', 'banner/stage', 230));
  readonly #text = this.#ribbon.add(new Label('', onColour(28)));
  readonly #boss = this.add(banner('boss', 'banner', 520));
  readonly #face: Sprite;

  constructor() {
    super('stageTip');
    this.#face = this.#boss.add(new Sprite());
    this.#face.place(-150, 16);
    this.#boss.add(new Label('BOSS来袭', onColour(54, '#FFE682'))).x = 66;
    this.active = false;
  }

  /** Distance from the centre of the field to its upper edge, where the ribbon covers no cannon. */
  set rim(y: number) {
    this.#ribbon.y = y - 4;
  }

  /** Starts the animation. `boss` is the picture key of the wave's boss, if it has one. */
  show(text: string, boss?: string): void {
    this.hide();
    this.active = true;
    const time = TIME / (1 + game.doubleSpeed);
    const ribbon = this.#ribbon;
    const outside = (Main.node.width + Global.widthOffset + ribbon.width) / 2;
    ribbon.x = outside;
    ribbon.active = true;
    this.#boss.active = false;
    this.#text.text = text;
    if (boss) this.#face.picture = `monster/${boss}`;
    tween(ribbon)
      .to(0.5 * time, { x: DRIFT }, 'cubicOut')
      .to(2 * time, { x: -DRIFT }, 'sineOutIn')
      .to(0.3 * time, { x: -outside }, 'cubicIn')
      .call(() => (boss ? this.#showBoss(time) : this.hide()))
      .start();
  }

  #showBoss(time: number): void {
    this.#ribbon.active = false;
    this.#boss.active = true;
    this.#boss.scale = 0;
    tween(this.#boss)
      .to(0.2 * time, { scale: 1.1 })
      .to(0.1 * time, { scale: 1 })
      .wait(1.5 * time)
      .to(0.2 * time, { scale: 0 })
      .call(() => this.hide())
      .start();
  }

  hide(): void {
    stopTweens(this.#ribbon);
    stopTweens(this.#boss);
    this.active = false;
  }
}
