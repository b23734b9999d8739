import { Node, type Point } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import { MergeLights } from './mergeLights.ts';

/** Duration of the first part, in which the picture grows. Meanwhile a menu can slide out and show the button. */
const LIFT_SECONDS = 0.35;
/** Flight speed, in units per second. */
const SPEED = 2400;

/**
 * Lets the picture of a reward or a new feature fly from its popup to the button where the player finds it from now on.
 * The button pulses when it arrives.
 */
export function flyToButton(picture: Node, target: Node | Point, landed: () => void): void {
  const { flights } = Main;
  const { x, y } = flights.fromWorld(picture.toWorld());
  const { scale } = picture;
  flights.add(picture).place(x, y);
  tween(picture)
    .to(LIFT_SECONDS, { scale: 1.2 * scale }, 'backOut')
    .call(() => {
      const to = flights.fromWorld(target instanceof Node ? target.toWorld() : target);
      const seconds = 0.2 + Math.hypot(to.x - x, to.y - y) / SPEED;
      tween(picture)
        .together(
          tween(picture).to(seconds, { x: to.x, scale: 0.5 }, 'quadIn'),
          tween(picture).to(seconds, { y: to.y }, 'backIn'),
        )
        .call(() => {
          picture.destroy();
          flashAt(to);
          if (target instanceof Node) pulse(target);
          GameAudio?.playEff('shengxing');
          landed();
        })
        .start();
    })
    .start();
}

function flashAt({ x, y }: Point): void {
  const lights = Main.flights.add(new MergeLights('unlocked'));
  lights.flash(x, y);
  tween(lights)
    .wait(1)
    .call(() => lights.destroy())
    .start();
}

function pulse(button: Node): void {
  tween(button).to(0.12, { scale: 1.3 }, 'quadOut').to(0.2, { scale: 1 }, 'quadIn').repeat(2).start();
}
