import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { FieldButton } from './fieldButton.ts';

const ARROW = 0.42;
const TURN = 0.25;

/** Brings the menu. Its arrow points to where that goes next: out over the field, or back to the edge. */
export class MenuButton extends FieldButton {
  readonly #arrow = this.add(new Sprite('ui/arrow-right', 'arrow'));
  #out = false;

  constructor() {
    super('icon/menu', { caption: '菜单', sound: null });
    this.#arrow.scale = ARROW;
    this.#place();
  }

  #place(): void {
    this.#arrow.x = this.width / 2;
  }

  override fitBeside(wide: boolean): void {
    super.fitBeside(wide);
    this.#place();
  }

  set out(out: boolean) {
    if (out === this.#out) return;
    this.#out = out;
    stopTweens(this.#arrow);
    tween(this.#arrow)
      .to(TURN, { scaleX: out ? -ARROW : ARROW }, 'sineInOut')
      .start();
  }
}
