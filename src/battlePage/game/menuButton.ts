import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { FieldButton } from './fieldButton.ts';

const ARROW_SCALE = 0.42;
/** Time in which the arrow turns round, in seconds. */
const TURN_TIME = 0.25;

/** Opens and closes the menu. Its arrow points in the direction in which the menu will move. */
export class MenuButton extends FieldButton {
  readonly #arrow = this.add(new Sprite('ui/arrow-right', 'arrow'));
  #out = false;

  constructor() {
    super('icon/menu', { caption: '菜单', sound: null });
    this.#arrow.scale = ARROW_SCALE;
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
      .to(TURN_TIME, { scaleX: out ? -ARROW_SCALE : ARROW_SCALE }, 'sineInOut')
      .start();
  }
}
