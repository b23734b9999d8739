import { type Cancel, every, TICKS_PER_SECOND } from '../engine/clock.ts';
import type { Node } from '../engine/node.ts';
import { Guide } from '../singletons.ts';
import { isTappable } from './isTappable.ts';

/** How often a held button repeats its action: from tick `from` on, `steps` times every `every` ticks. */
const REPETITION = [
  { from: 660, every: 1, steps: 10 },
  { from: 540, every: 1, steps: 4 },
  { from: 420, every: 1, steps: 2 },
  { from: 180, every: 5, steps: 1 },
  { from: 40, every: 10, steps: 1 },
] as const;

/** Returns how often the action runs in this tick. */
function stepsAt(tick: number): number {
  const stage = REPETITION.find(({ from }) => tick >= from);
  return stage && tick % stage.every === 0 ? stage.steps : 0;
}

type HoldableButton = Node & { tapped: () => void; enabled?: boolean };

/** Calls `step` on every tap. While the button is held, calls it again, faster and faster, until it returns false. */
export function onHold(button: HoldableButton, step: () => boolean): void {
  const tap = button.touch!;
  let heldTicks = 0;
  let repeated = false;
  let stop: Cancel = () => {};

  function tick(): void {
    // Tutorials count single steps, so there is no repetition.
    if (Guide?.lesson && !Guide.allowsTouches) return;
    heldTicks++;
    for (let steps = stepsAt(heldTicks); steps > 0; steps--) {
      repeated = true;
      if (isTappable(button) && step()) continue;
      stop();
      return;
    }
  }

  button.tapped = step;
  button.touch = {
    start(touch) {
      tap.start?.(touch);
      stop();
      heldTicks = 0;
      repeated = false;
      stop = every(1 / TICKS_PER_SECOND, tick);
    },
    move(touch) {
      if (!button.contains(button.fromWorld(touch))) stop();
    },
    end(touch) {
      stop();
      // After repeated steps, lifting the finger is not a tap.
      if (repeated) tap.cancel?.(touch);
      else tap.end?.(touch);
    },
    cancel(touch) {
      stop();
      tap.cancel?.(touch);
    },
  };
}
