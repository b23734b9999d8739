import { after, type Cancel, every } from './clock.ts';
import { reportError } from './failures.ts';
import type { Node } from './node.ts';

let updating: Component[] = [];

/** Behaviour that is attached to a node. It is awake while the node is active in the running scene. */
export abstract class Component<N extends Node = Node> {
  node!: N;
  private _awake = false;
  private _loaded = false;
  private _started = false;
  private _ended = false;

  /** Called once, when the node wakes for the first time. */
  protected load?(): void;
  protected enable?(): void;
  /** Called once, before the first update. */
  protected start?(): void;
  /** Called every tick while awake. */
  protected update?(): void;
  protected disable?(): void;
  /** Called once, when the node is destroyed. */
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

  /** Called by the node when it becomes active in the running scene, and when it stops being active. */
  setAwake(awake: boolean): void {
    if (awake === this._awake) return;
    this._awake = awake;
    if (!awake) {
      this.disable?.();
      return;
    }
    if (!this._loaded) {
      this._loaded = true;
      this.load?.();
    }
    // `load` may have deactivated the node again.
    if (!this._awake) return;
    this.enable?.();
    if ((this.update || this.start) && !updating.includes(this)) updating.push(this);
  }

  /** Like `after` in clock.ts, but the timer waits while this component sleeps, and ends with it. */
  after(seconds: number, action: () => void): Cancel {
    return after(seconds, action, this);
  }

  every(seconds: number, action: () => void): Cancel {
    return every(seconds, action, this);
  }

  destroy(): void {
    this.setAwake(false);
    this._ended = true;
    this.end?.();
  }

  tick(): void {
    if (!this._started) {
      this._started = true;
      this.start?.();
    }
    this.update?.();
  }
}

/** Updates every awake component once, in the order in which they first woke. */
export function updateComponents(): void {
  let hasEnded = false;
  for (let i = 0; i < updating.length; i++) {
    const component = updating[i];
    if (component.awake) {
      try {
        component.tick();
      } catch (error) {
        reportError(error);
      }
    }
    if (component.ended) hasEnded = true;
  }
  if (hasEnded) updating = updating.filter((component) => !component.ended);
}

export function resetComponents(): void {
  updating = [];
}

class TickAction extends Component {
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
export const eachTick = (node: Node, action: () => void): Component => node.addComponent(new TickAction(action));
