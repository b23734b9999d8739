import { after } from '../engine/clock.ts';
import type { Node, Point } from '../engine/node.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Duration of one flight, in seconds. */
const FLIGHT_SECONDS = 0.2;
/** Delay between the starts of two nodes, in seconds. More than MANY nodes start at shorter intervals. */
const INTERVALS = { few: 0.1, many: 0.05 } as const;
const MANY = 20;

/**
 * Lets nodes fly one after the other from `from` to the places where they are now, then calls `done`. The returned
 * function skips the rest of the animation.
 */
export function flyToPlaces(nodes: readonly Node[], from: Point, done: () => void): () => void {
  const interval = nodes.length > MANY ? INTERVALS.many : INTERVALS.few;
  const places = nodes.map(({ x, y, scale }) => ({ x, y, scale, opacity: 255 }));
  nodes.forEach((node, index) => {
    node.place(from.x, from.y);
    node.scale *= 0.3;
    node.opacity = 0;
    tween(node)
      .wait(interval * index)
      .set({ opacity: 60 })
      .to(FLIGHT_SECONDS, places[index], 'quadOut')
      .start();
  });
  let running = true;
  const end = () => {
    running = false;
    done();
  };
  const cancel = after(interval * (nodes.length - 1) + FLIGHT_SECONDS, end);
  return () => {
    if (!running) return;
    cancel();
    nodes.forEach((node, index) => {
      stopTweens(node);
      Object.assign(node, places[index]);
    });
    end();
  };
}

/** Shows the button that takes the rewards, once all of them have arrived. */
export function showTakeButton(button: Node): void {
  button.active = true;
  button.scale = 0.6;
  tween(button).to(0.15, { scale: 1 }, 'backOut').start();
}
