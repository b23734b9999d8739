import { resManager } from '../core/resManager.ts';
import { after } from '../engine/clock.ts';
import type { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';

type CreateScene = (stage: Stage) => Node;

const RETRY = 1;

/** The game on its way: its pictures, and the code of its scene. It asks again until both are here. */
export class Download {
  /** Share of the pictures that have arrived; unknown before the first answer. */
  share: number | undefined;
  /** Makes the scene, once everything is here. */
  scene: CreateScene | undefined;
  readonly #code: () => Promise<CreateScene>;

  constructor(code: () => Promise<CreateScene>) {
    this.#code = code;
    void this.#fetch();
  }

  async #fetch(): Promise<void> {
    const code = this.#code().catch(() => undefined);
    const bundle = await resManager.bundle('game', (share) => {
      this.share = share;
    });
    const scene = await code;
    if (bundle && scene) this.scene = scene;
    else after(RETRY, () => void this.#fetch());
  }
}
