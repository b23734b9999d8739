import { resetClock, runTick, TICKS_PER_SECOND } from './clock.ts';
import { resetComponents, updateComponents } from './component.ts';
import { Node } from './node.ts';
import { Touches } from './touch.ts';
import { resetTweens, updateTweens } from './tween.ts';

/** Size of the design in design units. Taller screens show more height, wider ones more width. */
export const DESIGN = { width: 750, height: 1334 } as const;

/** Maximum number of ticks in one frame. If a frame is later than that, the missing time is skipped. */
const MAX_TICKS_PER_FRAME = 4;

/** Tolerance for frame times, in ticks: some browsers give them only in whole milliseconds. */
const ROUNDING_TOLERANCE = 0.05;

/**
 * Converts seconds to ticks, rounded to half ticks if the difference is small. Otherwise displays with almost exactly
 * 60 or 120 Hz would sometimes get two ticks in a frame, or none.
 */
function ticksIn(seconds: number): number {
  const ticks = seconds * TICKS_PER_SECOND;
  const rounded = Math.round(2 * ticks) / 2;
  return Math.abs(ticks - rounded) < ROUNDING_TOLERANCE ? rounded : ticks;
}

const updateAll = (): void => {
  updateTweens();
  updateComponents();
};

/** Runs the scenes: holds the root of the tree and its size, and drives ticks and touches. */
export class Stage {
  /** Its origin is the centre of the screen. */
  readonly root = new Node('root');
  readonly touches = new Touches(this.root);
  scene: Node | undefined;
  /** Ticks that are due but have not run yet, with a fraction. */
  #dueTicks = 0;
  #resizeListeners: { node: Node; action: () => void }[] = [];

  constructor(frameWidth: number = DESIGN.width, frameHeight: number = DESIGN.height) {
    this.resize(frameWidth, frameHeight);
    this.root.run(true);
  }

  /** Adapts the root to the aspect ratio of a screen. */
  resize(frameWidth: number, frameHeight: number): void {
    const ratio = frameHeight / frameWidth;
    const wide = ratio < DESIGN.height / DESIGN.width;
    this.root.width = wide ? DESIGN.height / ratio : DESIGN.width;
    this.root.height = wide ? DESIGN.height : DESIGN.width * ratio;
    this.#resizeListeners = this.#resizeListeners.filter(({ node }) => !node.destroyed);
    for (const { action } of this.#resizeListeners) action();
  }

  /** Runs an action whenever the screen size changes, as long as the node exists. */
  onResize(node: Node, action: () => void): void {
    this.#resizeListeners.push({ node, action });
  }

  /** Destroys the current scene and starts another one. */
  play(scene: Node): void {
    this.touches.cancelAll();
    this.scene?.destroy();
    this.scene = this.root.add(scene);
  }

  tick(): void {
    runTick(updateAll);
  }

  /** Runs the ticks that are due after some seconds. Returns whether there were any. */
  advance(seconds: number): boolean {
    this.#dueTicks += ticksIn(seconds);
    // At other frame rates, rounding can leave the sum slightly below a whole tick.
    const due = Math.floor(this.#dueTicks + 0.1);
    this.#dueTicks = due > MAX_TICKS_PER_FRAME ? 0 : this.#dueTicks - due;
    const ticks = Math.min(due, MAX_TICKS_PER_FRAME);
    for (let i = 0; i < ticks; i++) this.tick();
    return ticks > 0;
  }

  /** Destroys all nodes, and stops all timers and tweens. */
  end(): void {
    this.root.destroy();
    resetClock();
    resetTweens();
    resetComponents();
  }
}
