import type { WindowName } from '../../contracts/windows.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { AnyArgs, AnyKind, OpenWindows } from './openWindows.ts';

/** Windows that may wait: the queue says when one comes; how it opens and closes is its own affair. */
export class Turns {
  readonly #table: Readonly<Record<WindowName, AnyKind>>;
  readonly #windows: OpenWindows;
  /** Something keeps the battle page from being covered. */
  readonly #blocked: () => boolean;
  readonly #waiting: { name: WindowName; args: AnyArgs }[] = [];
  /** Whose turn it is. */
  now: WindowName | undefined;

  constructor(table: Readonly<Record<WindowName, AnyKind>>, windows: OpenWindows, blocked: () => boolean) {
    this.#table = table;
    this.#windows = windows;
    this.#blocked = blocked;
  }

  has(name: WindowName): boolean {
    return this.#waiting.some((entry) => entry.name === name);
  }

  get window(): GameWindow | undefined {
    return this.now && this.#windows.get(this.now);
  }

  add(name: WindowName, args: AnyArgs, first = false): void {
    const { again } = this.#table[name];
    const waiting = this.#waiting.find((entry) => entry.name === name);
    if (again === 'drop' && (waiting || this.#windows.has(name))) return;
    if (typeof again === 'function' && waiting) {
      waiting.args = again(waiting.args as never, args as never);
      return;
    }
    if (first) this.#waiting.unshift({ name, args });
    else this.#waiting.push({ name, args });
    this.next();
  }

  next(): void {
    if (this.now || this.#waiting.length === 0 || this.#windows.any || this.#blocked()) return;
    // Out of the queue first: it may queue another.
    const { name, args } = this.#waiting.shift()!;
    this.now = name;
    this.#windows.open(name, args, () => {
      this.now = undefined;
    });
  }
}
