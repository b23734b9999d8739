import { after } from '../engine/clock.ts';
import type { Node, Point } from '../engine/node.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Seconds of a flight, and from one thing to the next; many come faster. */
const FLIGHT = 0.2;
const BEAT = { few: 0.1, many: 0.05 } as const;
const MANY = 20;

/** Lets things fly to their places, one after the other; `done` follows the last. The answer brings all of them at once. */
export function arrive(things: readonly Node[], from: Point, done: () => void): () => void {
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

/** What can be done with them comes when all are there. */
export function offer(button: Node): void {
  button.active = true;
  button.scale = 0.6;
  tween(button).to(0.15, { scale: 1 }, 'backOut').start();
}
