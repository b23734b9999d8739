/*
 * A tap flips the state through the `on` setter and then reports it to `changed`; code that sets
 * `on` itself swaps the picture without that call.
 */
import { Sprite } from '../engine/sprite.ts';
import { onTap } from './tap.ts';

/** An on/off switch. */
export class Toggle extends Sprite {
  changed: (on: boolean) => void = () => {};
  #on: boolean;

  constructor(on = false) {
    super(on ? 'ui/toggle-on' : 'ui/toggle-off');
    this.#on = on;
    onTap(this, () => {
      this.on = !this.#on;
      this.changed(this.#on);
    });
  }

  get on(): boolean {
    return this.#on;
  }
  set on(on: boolean) {
    this.#on = on;
    this.picture = on ? 'ui/toggle-on' : 'ui/toggle-off';
  }
}
