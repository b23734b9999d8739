import type { RunApi } from '../../contracts/battlePage.ts';
import { PlayerInfo } from '../../singletons.ts';

export interface RunOptions {
  /** Field of the player's records with the remaining seconds. They also count down while the game is closed. */
  saved?: 'doubleDamageTime' | 'addTimeReduceTime';
  /** Called when the time is over. */
  ended?(): void;
}

/** The time of a boost or an automatic mode. It can be infinite. */
export class TimedRun implements RunApi {
  level = 1;
  readonly #options: RunOptions;
  #left = 0;
  /** Total time of the current run, including extensions; 0 while it is off. */
  #total = 0;

  constructor(options: RunOptions = {}) {
    this.#options = options;
  }

  get on(): boolean {
    return this.left > 0;
  }

  get left(): number {
    const { saved } = this.#options;
    return saved ? PlayerInfo.userData[saved] : this.#left;
  }

  set #seconds(seconds: number) {
    const { saved } = this.#options;
    if (saved) {
      PlayerInfo.userData[saved] = seconds;
      PlayerInfo.saveUserData('userData');
    } else this.#left = seconds;
  }

  get share(): number {
    if (!this.on) return 0;
    return this.#total > 0 && this.left < Number.POSITIVE_INFINITY ? Math.min(1, this.left / this.#total) : 1;
  }

  add(seconds: number, level = 1): void {
    if (!this.on) this.level = level;
    this.#total = seconds + (this.on ? this.#total || this.left : 0);
    this.#seconds = seconds + this.left;
  }

  stop(): void {
    this.#seconds = 0;
    this.#total = 0;
  }

  /** Counts down by a number of seconds. */
  step(seconds: number): void {
    if (!this.#options.saved) this.#left = Math.max(0, this.#left - seconds);
    // The run was already active when the game started.
    if (this.on) this.#total ||= this.left;
    else if (this.#total > 0) {
      this.stop();
      this.#options.ended?.();
    }
  }
}
