import { isOpen } from '../../core/features.ts';
import type { FeatureName } from '../../data/features.ts';
import { tween } from '../../engine/tween.ts';
import { RoundButton, type RoundOptions } from '../../ui/roundButton.ts';

/** Distance between the centre of the page and the buttons beside the field. */
export const SIDE = 325;

interface FieldOptions extends RoundOptions {
  /** Feature that unlocks the button. Without one, it is always visible. */
  from?: FeatureName;
  /** Shorter caption for wide fields. */
  short?: string;
}

/** A button on the battle page that appears when its feature is unlocked. */
export class FieldButton extends RoundButton {
  readonly #options: FieldOptions;

  constructor(icon: string, options: FieldOptions) {
    super(icon, options);
    this.#options = options;
  }

  /** Shows the button if its feature is unlocked, with an animation if it was hidden before. */
  showOpened(): void {
    const { from } = this.#options;
    if (!from) return;
    const open = isOpen(from);
    if (open && !this.active) {
      this.scale = 0;
      tween<RoundButton>(this).to(0.4, { scale: 1 }, 'backOut').start();
    }
    this.active = open;
  }

  /**
   * Adapts the button to the field. Beside a wide one it is smaller and nearer to the edge, and its hit box doesn't
   * cover the field.
   */
  fitBeside(wide: boolean): void {
    const { caption = '', short = caption } = this.#options;
    this.x = Math.sign(this.x) * (wide ? 339 : SIDE);
    this.size = wide ? 64 : 86;
    this.caption = wide ? short : caption;
    if (wide) Object.assign(this, { width: 66, height: 90 });
  }
}
