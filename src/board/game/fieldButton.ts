import { isOpen } from '../../core/features.ts';
import type { FeatureName } from '../../data/features.ts';
import { tween } from '../../engine/tween.ts';
import { RoundButton, type RoundOptions } from '../../ui/roundButton.ts';

/** How far from the middle the buttons beside the field stand. */
export const SIDE = 325;

interface FieldOptions extends RoundOptions {
  /** It comes with this feature; the others are there from the start. */
  from?: FeatureName;
  /** Its caption beside wide fields. */
  short?: string;
}

/** A button around the field: the layout says all about it. */
export class FieldButton extends RoundButton {
  readonly #options: FieldOptions;

  constructor(icon: string, options: FieldOptions) {
    super(icon, options);
    this.#options = options;
  }

  /** What has just opened pops up; at the start of the game everything is simply there. */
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

  /** Beside wide fields it is smaller and nearer to the edge, and taps on the field go past it. */
  fitBeside(wide: boolean): void {
    const { caption = '', short = caption } = this.#options;
    this.x = Math.sign(this.x) * (wide ? 339 : SIDE);
    this.size = wide ? 64 : 86;
    this.caption = wide ? short : caption;
    if (wide) Object.assign(this, { width: 66, height: 90 });
  }
}
