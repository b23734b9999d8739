import { host } from '../host/index.ts';

/** Number of failed attempts before the player is told. Short interruptions are common and need no message. */
const MAX_SILENT_FAILURES = 2;

/** Tells the player that the game keeps trying to load something, once several attempts have failed. */
export class RetryNotice {
  #failures = 0;
  #hide = () => {};

  countFailure(): void {
    this.#failures++;
    if (this.#failures === MAX_SILENT_FAILURES + 1) this.#hide = host.overlay.showNotice('网络不稳定，正在重试');
  }

  /** Hides the message. Call it when loading has succeeded. */
  end(): void {
    this.#hide();
  }
}
