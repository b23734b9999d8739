import type { WindowName } from '../../contracts/windows.ts';
import { after } from '../../engine/clock.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Args, Kinds } from './kinds.ts';
import type { Windows } from './windows.ts';

interface Entry {
  name: WindowName;
  args: Args;
  /** What has brought it still plays on the page. */
  early: boolean;
}

/** Windows that may wait: the queue says when one comes; how it opens and closes is its own affair. */
export class Turns {
  readonly #kinds: Kinds;
  readonly #windows: Windows;
  /** Something keeps the battle page from being covered. */
  readonly #blocked: () => boolean;
  #waiting: Entry[] = [];
  /** Who came last. */
  #turn: WindowName | undefined;
  #fetching = false;

  constructor(kinds: Kinds, windows: Windows, blocked: () => boolean) {
    this.#kinds = kinds;
    this.#windows = windows;
    this.#blocked = blocked;
  }

  has(name: WindowName): boolean {
    return this.waiting(name).length > 0;
  }

  /** What those of that name were asked for. */
  waiting(name: WindowName): Args[] {
    return this.#waiting.filter((entry) => entry.name === name).map(({ args }) => args);
  }

  callOff(name: WindowName): void {
    this.#waiting = this.#waiting.filter((entry) => entry.name !== name);
  }

  get window(): GameWindow | undefined {
    return this.#turn && this.#windows.get(this.#turn);
  }

  add(name: WindowName, args: Args, first = false): void {
    if (this.#kinds[name].single && (this.has(name) || this.#windows.has(name))) return;
    const { after: pause } = this.#kinds[name];
    const entry = { name, args, early: pause !== undefined };
    if (first) this.#waiting.unshift(entry);
    else this.#waiting.push(entry);
    this.next();
    if (pause === undefined) return;
    after(pause, () => {
      entry.early = false;
      this.next();
    });
  }

  next(): void {
    if (this.#waiting.length === 0 || this.#fetching || this.#windows.any || this.#blocked()) return;
    const { name, early } = this.#waiting[0];
    if (!this.#windows.isReady(name)) {
      // Nobody waits for it with his hands tied.
      this.#fetching = true;
      this.#windows.fetch(name, () => {
        this.#fetching = false;
        this.next();
      });
      return;
    }
    if (early) return;
    // Out of the queue first: it may queue another.
    const { args } = this.#waiting.shift()!;
    this.#turn = name;
    this.#windows.open(name, args, false);
  }
}
