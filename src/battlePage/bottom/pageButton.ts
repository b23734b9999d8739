import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { Particles } from '../../engine/particles.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { showRedDot } from '../../ui/redDot.ts';
import { onColour } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';

/** Size of the icon pictures, and the sizes at which they are shown: normally, and while the page is open. */
const ICON = 70;
const PLAIN = 54;
const CHOSEN = 74;

/** Button that opens a page. It is highlighted while its page is open. */
export class PageButton extends Node {
  tapped: () => void = () => {};
  readonly #light = new Sprite('ui/pagelight');
  readonly #icon: Sprite;
  readonly #stars = new Particles();
  #redDot = false;

  constructor(icon: string, caption: string) {
    super();
    this.width = 110;
    this.height = 100;
    this.add(this.#light).y = 6;
    this.#light.active = false;
    this.#icon = this.add(new Sprite(icon));
    this.add(new Label(caption, onColour(25))).y = -33;
    this.add(this.#stars);
    this.#draw(false);
    onTap(this, () => this.tapped(), { sound: null });
  }

  #draw(chosen: boolean): void {
    this.#light.active = chosen;
    this.#icon.scale = (chosen ? CHOSEN : PLAIN) / ICON;
    this.#icon.y = chosen ? 18 : 9;
  }

  set chosen(chosen: boolean) {
    if (chosen === this.#light.active) return;
    this.#draw(chosen);
    if (!chosen) return;
    const size = this.#icon.scale;
    this.#icon.scale = size * 0.7;
    tween(this.#icon).to(0.2, { scale: size }, 'backOut').start();
    this.#stars.burst(0, 20, {
      pictures: ['fx/star', 'fx/spark'],
      count: 7,
      speed: [120, 240],
      life: [0.3, 0.5],
      spread: [20, 160],
      gravity: 500,
      scale: [0.6, 0.2],
    });
  }

  get redDot(): boolean {
    return this.#redDot;
  }
  set redDot(shown: boolean) {
    this.#redDot = shown;
    showRedDot(this, shown, 32, 34);
  }
}
