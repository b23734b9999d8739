import { resManager } from '../core/resManager.ts';
import { after } from '../engine/clock.ts';
import { loadLateFonts } from '../engine/fonts.ts';
import type { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';
import { PlayerInfo } from '../singletons.ts';

type CreateScene = (stage: Stage) => Node;

const RETRY = 1;

/** The start button comes first, and then what new players don't see at once. */
const REST = 0.3;

/** Whoever has come this far would miss the other pictures. */
const FAR = 12;

function isOldHand(): boolean {
  const stored = PlayerInfo.loadUserData('userData', true);
  return Number(stored?.bestStage) >= FAR;
}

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
    if (!bundle || !scene) {
      after(RETRY, () => void this.#fetch());
      return;
    }
    // A connection that breaks here costs some pictures until the next start.
    const rest = () => bundle.rest?.().catch(() => {});
    if (isOldHand()) await rest();
    this.scene = scene;
    after(REST, () => void Promise.all([rest(), loadLateFonts('fonts/')]));
  }
}
