import type { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';

/** Makes a button jump, to show that something good has happened. */
export function pop(button: Node, size: number): void {
  stopTweens(button);
  tween(button).to(0.12, { scale: size }, 'quadOut').to(0.12, { scale: 1 }, 'quadIn').start();
}

/** Shows a light that spreads from a button and fades. */
export function shine(button: Node, picture: string): void {
  const light = button.add(new Sprite(picture));
  const full = (1.7 * button.width) / (light.width || 1);
  light.scale = 0.4 * full;
  tween(light)
    .to(0.32, { scale: full, opacity: 0 }, 'quadOut')
    .call(() => light.destroy())
    .start();
}
