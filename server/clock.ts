/** The time of a server; tests let it run faster. */
export class Clock {
  readonly #speed: number;

  constructor(speed = 1) {
    this.#speed = speed;
  }

  /** In ms. */
  now(): number {
    return performance.now() * this.#speed;
  }

  after(ms: number, action: () => void): () => void {
    const timer = setTimeout(action, ms / this.#speed);
    return () => clearTimeout(timer);
  }

  /** As often as the machine can, for what must be on time. */
  often(action: () => void): () => void {
    const timer = setInterval(action, 1);
    return () => clearInterval(timer);
  }
}
