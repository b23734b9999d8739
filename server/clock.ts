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

  after(ms: number, action: () => void): () => void {
    const timer = setTimeout(action, ms / this.#speed);
    return () => clearTimeout(timer);
  }

  /** Runs an action about every millisecond, for work that must not be late. */
  often(action: () => void): () => void {
    const timer = setInterval(action, 1);
    return () => clearInterval(timer);
  }
}
