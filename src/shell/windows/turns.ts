import type { WindowName } from '../../contracts/windows.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Args, Kinds } from './kinds.ts';
import type { Windows } from './windows.ts';

/** Windows that may wait: the queue says when one comes; how it opens and closes is its own affair. */
export class Turns {
  readonly #kinds: Kinds;
  readonly #windows: Windows;
  /** Something keeps the battle page from being covered. */
  readonly #blocked: () => boolean;
  #waiting: { name: WindowName; args: Args }[] = [];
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
    if (first) this.#waiting.unshift({ name, args });
    else this.#waiting.push({ name, args });
    this.next();
  }

  next(): void {
    if (this.#waiting.length === 0 || this.#fetching || this.#windows.any || this.#blocked()) return;
    const { name } = this.#waiting[0];
    if (!this.#windows.isReady(name)) {
      // Nobody waits for it with his hands tied.
      this.#fetching = true;
      this.#windows.fetch(name, () => {
        this.#fetching = false;
        this.next();
      });
      return;
    }
    // Out of the queue first: it may queue another.
    const { args } = this.#waiting.shift()!;
    this.#turn = name;
    this.#windows.open(name, args, false);
  }
}
