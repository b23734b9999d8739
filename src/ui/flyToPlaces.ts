import { after } from '../engine/clock.ts';
import type { Node, Point } from '../engine/node.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Duration of one flight, in seconds. */
const FLIGHT = 0.2;
/** Delay between the starts of two nodes, in seconds. More than MANY nodes start at shorter intervals. */
const BEAT = { few: 0.1, many: 0.05 } as const;
const MANY = 20;

/**
 * Lets nodes fly one after the other from `from` to the places where they are now, then calls `done`. The returned
 * function skips the rest of the animation.
 */
export function flyToPlaces(things: readonly Node[], from: Point, done: () => void): () => void {
  const beat = things.length > MANY ? BEAT.many : BEAT.few;
  const places = things.map(({ x, y, scale }) => ({ x, y, scale, opacity: 255 }));
  things.forEach((thing, index) => {
    thing.place(from.x, from.y);
    thing.scale *= 0.3;
    thing.opacity = 0;
    tween(thing)
      .wait(beat * index)
      .set({ opacity: 60 })
      .to(FLIGHT, places[index], 'quadOut')
      .start();
  });
  let coming = true;
  const end = () => {
    coming = false;
    done();
  };
  const cancel = after(beat * (things.length - 1) + FLIGHT, end);
  return () => {
    if (!coming) return;
    cancel();
    things.forEach((thing, index) => {
      stopTweens(thing);
      Object.assign(thing, places[index]);
    });
    end();
  };
}

/** Shows the button that takes the things, once all of them have arrived. */
export function offer(button: Node): void {
  button.active = true;
  button.scale = 0.6;
  tween(button).to(0.15, { scale: 1 }, 'backOut').start();
}
