import { after, type Cancel, every } from './clock.ts';
import { failed } from './failures.ts';
import type { Node } from './node.ts';

let updating: Component[] = [];

/** A part of the game that lives on a node: it wakes and sleeps with it. */
export abstract class Component<N extends Node = Node> {
  node!: N;
  private _awake = false;
  private _loaded = false;
  private _started = false;
  private _ended = false;

  /** Once, when the node first wakes. */
  protected load?(): void;
  protected enable?(): void;
  /** Once, before the first update. */
  protected start?(): void;
  /** Every tick while awake. */
  protected update?(): void;
  protected disable?(): void;
  /** Once, with the node. */
  protected end?(): void;

  get awake(): boolean {
    return this._awake;
  }

  get ended(): boolean {
    return this._ended;
  }

  attach(node: Node): void {
    this.node = node as N;
  }

  wake(live: boolean): void {
    if (live === this._awake) return;
    this._awake = live;
    if (!live) {
      this.disable?.();
      return;
    }
    if (!this._loaded) {
      this._loaded = true;
      this.load?.();
    }
    // Loading may have put the node to sleep again.
    if (!this._awake) return;
    this.enable?.();
    if ((this.update || this.start) && !updating.includes(this)) updating.push(this);
  }

  /** Like `after` of the clock, but it sleeps and ends with this component. */
  after(seconds: number, action: () => void): Cancel {
    return after(seconds, action, this);
  }

  every(seconds: number, action: () => void): Cancel {
    return every(seconds, action, this);
  }

  destroy(): void {
    this.wake(false);
    this._ended = true;
    this.end?.();
  }

  step(): void {
    if (!this._started) {
      this._started = true;
      this.start?.();
    }
    this.update?.();
  }
}

/** Steps every awake component once, in the order in which they first woke. */
export function updateComponents(): void {
  let ended = 0;
  for (let i = 0; i < updating.length; i++) {
    const component = updating[i];
    if (component.awake) {
      try {
        component.step();
      } catch (error) {
        failed(error);
      }
    }
    if (component.ended) ended++;
  }
  if (ended > 0) updating = updating.filter((component) => !component.ended);
}

export function resetComponents(): void {
  updating = [];
}

class Steps extends Component {
  private _action: () => void;
  constructor(action: () => void) {
    super();
    this._action = action;
  }
  protected override update(): void {
    this._action();
  }
}

/** Runs an action every tick while the node is awake. */
export const eachTick = (node: Node, action: () => void): Component => node.addComponent(new Steps(action));
