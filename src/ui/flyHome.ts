import { Node, type Point } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import { MergeLights } from './mergeLights.ts';

/** Duration of the first part in seconds. In this time a menu slides out, and the player notices the picture. */
const LIFT = 0.35;
/** Flight speed, in units per second. */
const SPEED = 2400;

/**
 * Lets the picture of a reward or a new feature fly from its popup to the button where the player finds it from now on.
 * The button pulses when it arrives.
 */
export function flyHome(picture: Node, home: Node | Point, landed: () => void): void {
  const { flights } = Main;
  const { x, y } = flights.fromWorld(picture.toWorld());
  const { scale } = picture;
  flights.add(picture).place(x, y);
  tween(picture)
    .to(LIFT, { scale: 1.2 * scale }, 'backOut')
    .call(() => {
      const to = flights.fromWorld(home instanceof Node ? home.toWorld() : home);
      const time = 0.2 + Math.hypot(to.x - x, to.y - y) / SPEED;
      tween(picture)
        .together(
          tween(picture).to(time, { x: to.x, scale: 0.5 }, 'quadIn'),
          tween(picture).to(time, { y: to.y }, 'backIn'),
        )
        .call(() => {
          picture.destroy();
          shine(to);
          if (home instanceof Node) beat(home);
          GameAudio?.playEff('shengxing');
          landed();
        })
        .start();
    })
    .start();
}

function shine({ x, y }: Point): void {
  const lights = Main.flights.add(new MergeLights('unlocked'));
  lights.flash(x, y);
  tween(lights)
    .wait(1)
    .call(() => lights.destroy())
    .start();
}

function beat(home: Node): void {
  const once = tween(home).to(0.12, { scale: 1.3 }, 'quadOut').to(0.2, { scale: 1 }, 'quadIn');
  once.repeat(2).start();
}
