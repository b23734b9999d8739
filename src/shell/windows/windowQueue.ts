import type { WindowName } from '../../contracts/windows.ts';
import { after } from '../../engine/clock.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Args, Kinds } from './kinds.ts';
import type { Windows } from './windows.ts';

interface Entry {
  name: WindowName;
  args: Args;
  /** The animation that leads to the window is still running. */
  delayed: boolean;
}

/** Queue of windows that wait for the free battle page. */
export class WindowQueue {
  readonly #kinds: Kinds;
  readonly #windows: Windows;
  /** Whether something prevents a window from covering the battle page. */
  readonly #blocked: () => boolean;
  #waiting: Entry[] = [];
  /** The window from the queue that was opened last. */
  #current: WindowName | undefined;
  #loading = false;

  constructor(kinds: Kinds, windows: Windows, blocked: () => boolean) {
    this.#kinds = kinds;
    this.#windows = windows;
    this.#blocked = blocked;
  }

  has(name: WindowName): boolean {
    return this.waiting(name).length > 0;
  }

  /** Returns the arguments of all queued windows with this name. */
  waiting(name: WindowName): Args[] {
    return this.#waiting.filter((entry) => entry.name === name).map(({ args }) => args);
  }

  remove(name: WindowName): void {
    this.#waiting = this.#waiting.filter((entry) => entry.name !== name);
  }

  get window(): GameWindow | undefined {
    return this.#current && this.#windows.get(this.#current);
  }

  add(name: WindowName, args: Args, first = false): void {
    if (this.#kinds[name].single && (this.has(name) || this.#windows.has(name))) return;
    const { delay } = this.#kinds[name];
    const entry = { name, args, delayed: delay !== undefined };
    if (first) this.#waiting.unshift(entry);
    else this.#waiting.push(entry);
    this.next();
    if (delay === undefined) return;
    after(delay, () => {
      entry.delayed = false;
      this.next();
    });
  }

  next(): void {
    if (this.#waiting.length === 0 || this.#loading || this.#windows.isAnyOpen || this.#blocked()) return;
    const { name, delayed } = this.#waiting[0];
    if (!this.#windows.isReady(name)) {
      // Load it in the background, so that the player can continue meanwhile.
      this.#loading = true;
      this.#windows.load(name, () => {
        this.#loading = false;
        this.next();
      });
      return;
    }
    if (delayed) return;
    // Remove it first: opening it may change the queue.
    const { args } = this.#waiting.shift()!;
    this.#current = name;
    this.#windows.open(name, args, false);
  }
}
