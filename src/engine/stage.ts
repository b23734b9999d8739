import { resetClock, runTick, TICKS_PER_SECOND } from './clock.ts';
import { resetComponents, updateComponents } from './component.ts';
import { Node } from './node.ts';
import { Touches } from './touch.ts';
import { resetTweens, updateTweens } from './tween.ts';

/** The design is 750 x 1334; taller screens show more height, wider ones more width. */
export const DESIGN = { width: 750, height: 1334 } as const;

/** A late frame makes up so many ticks; what is later still, is lost. */
const MOST_TICKS = 4;

/** Clocks tell a picture's time so roughly, in ticks: some only in whole ms. */
const ROUGH = 0.05;

/** Screens show 60 or 120 pictures a second, or a hair more or less: none comes with two ticks, or late by one, for that. */
function ticksIn(seconds: number): number {
  const ticks = seconds * TICKS_PER_SECOND;
  const even = Math.round(2 * ticks) / 2;
  return Math.abs(ticks - even) < ROUGH ? even : ticks;
}

const rest = (): void => {
  updateTweens();
  updateComponents();
};

/** The place where scenes play: the root of the tree, its size, its ticks and its touches. */
export class Stage {
  /** Its origin is the middle of the screen. */
  readonly root = new Node('root');
  readonly touches = new Touches(this.root);
  scene: Node | undefined;
  #owed = 0;
  #resized: { node: Node; action: () => void }[] = [];

  constructor(frameWidth: number = DESIGN.width, frameHeight: number = DESIGN.height) {
    this.fit(frameWidth, frameHeight);
    this.root.run(true);
  }

  /** Takes the shape of a screen; only the relation of its sides counts. */
  fit(frameWidth: number, frameHeight: number): void {
    const ratio = frameHeight / frameWidth;
    const wide = ratio < DESIGN.height / DESIGN.width;
    this.root.width = wide ? DESIGN.height / ratio : DESIGN.width;
    this.root.height = wide ? DESIGN.height : DESIGN.width * ratio;
    this.#resized = this.#resized.filter(({ node }) => !node.destroyed);
    for (const { action } of this.#resized) action();
  }

  /** Runs whenever the screen takes another shape, as long as the node is there. */
  onResize(node: Node, action: () => void): void {
    this.#resized.push({ node, action });
  }

  /** Ends the present scene and begins another. */
  play(scene: Node): void {
    this.touches.cancelAll();
    this.scene?.destroy();
    this.scene = this.root.add(scene);
  }

  tick(): void {
    runTick(rest);
  }

  /** As many ticks as the time that passed is worth; says whether there was one. */
  pass(seconds: number): boolean {
    this.#owed += ticksIn(seconds);
    // Sums of other rates fall a hair short of a whole tick.
    const due = Math.floor(this.#owed + 0.1);
    this.#owed = due > MOST_TICKS ? 0 : this.#owed - due;
    const ticks = Math.min(due, MOST_TICKS);
    for (let i = 0; i < ticks; i++) this.tick();
    return ticks > 0;
  }

  /** Forgets everything that still moves. */
  end(): void {
    this.root.destroy();
    resetClock();
    resetTweens();
    resetComponents();
  }
}
