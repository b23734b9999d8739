import { type Cancel, every, TICKS_PER_SECOND } from '../engine/clock.ts';
import type { Node } from '../engine/node.ts';
import { Guide } from '../singletons.ts';
import { isTappable } from './reach.ts';

/** How often a held button repeats: from tick `from` on, it takes `steps` steps every `every` ticks. */
const PACES = [
  { from: 660, every: 1, steps: 10 },
  { from: 540, every: 1, steps: 4 },
  { from: 420, every: 1, steps: 2 },
  { from: 180, every: 5, steps: 1 },
  { from: 40, every: 10, steps: 1 },
] as const;

function stepsAt(tick: number): number {
  const pace = PACES.find(({ from }) => tick >= from);
  return pace && tick % pace.every === 0 ? pace.steps : 0;
}

/** Any kind of button. */
type Held = Node & { tapped: () => void; enabled?: boolean };

/** Calls `step` on every tap. While the button is held, calls it again, faster and faster, until it returns false. */
export function onHold(button: Held, step: () => boolean): void {
  const press = button.touch!;
  let held = 0;
  let repeated = false;
  let stop: Cancel = () => {};

  function tick(): void {
    // Tutorials count single steps, so there is no repetition.
    if (Guide?.lesson && !Guide.free) return;
    held++;
    for (let steps = stepsAt(held); steps > 0; steps--) {
      repeated = true;
      if (isTappable(button) && step()) continue;
      stop();
      return;
    }
  }

  button.tapped = step;
  button.touch = {
    start(touch) {
      press.start?.(touch);
      stop();
      held = 0;
      repeated = false;
      stop = every(1 / TICKS_PER_SECOND, tick);
    },
    move(touch) {
      if (!button.contains(button.fromWorld(touch))) stop();
    },
    end(touch) {
      stop();
      // After repeated steps, lifting the finger is not a tap.
      if (repeated) press.cancel?.(touch);
      else press.end?.(touch);
    },
    cancel(touch) {
      stop();
      press.cancel?.(touch);
    },
  };
}
