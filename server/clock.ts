/** Server time. Tests make it run faster. */
export class Clock {
  readonly #speed: number;

  constructor(speed = 1) {
    this.#speed = speed;
  }

  /** Returns the time in milliseconds. */
  now(): number {
    return performance.now() * this.#speed;
  }

  /** Runs an action once after a delay. Returns a function that cancels it. */
  after(ms: number, action: () => void): () => void {
    const timer = setTimeout(action, ms / this.#speed);
    return () => clearTimeout(timer);
  }

  /** Runs an action every millisecond, for work that must not be late. Returns a function that stops it. */
  everyMillisecond(action: () => void): () => void {
    const timer = setInterval(action, 1);
    return () => clearInterval(timer);
  }
}
