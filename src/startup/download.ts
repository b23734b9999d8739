import { decodeNum } from '../core/encoding.ts';
import type { UserData } from '../core/records.ts';
import { resManager } from '../core/resManager.ts';
import { fetchSkins } from '../core/skins.ts';
import { type Bundle, outdated } from '../engine/bundles.ts';
import { after } from '../engine/clock.ts';
import { loadLateFonts } from '../engine/fonts.ts';
import type { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';
import { host } from '../host/index.ts';
import { PlayerInfo } from '../singletons.ts';

type CreateScene = (stage: Stage) => Node;

const RETRY = 1;
const PATIENCE = 5;

/** The start button comes first, and then what new players don't see at once. */
const REST = 0.3;

/** Whoever has come this far would miss the other pictures. */
const FAR = 3;

function isOldHand(stored: UserData | null | undefined): boolean {
  if (!stored) return false;
  return (stored.stageM ? decodeNum(stored.stageM[1]) : Number(stored.bestStage)) >= FAR;
}

/** Browsers remember code that failed, and only a new page asks for it again: after so many failures. */
const FAILURES = 2;

/** The game on its way: its pictures, and the code of its scene. It asks again until both are here. */
export class Download {
  /** Share of the pictures that have arrived; unknown before the first answer. */
  share: number | undefined;
  /** Makes the scene, once everything is here. */
  scene: CreateScene | undefined;
  readonly #code: () => Promise<CreateScene>;
  #failures = 0;

  constructor(code: () => Promise<CreateScene>) {
    this.#code = code;
    void this.#fetch();
  }

  async #fetch(): Promise<void> {
    const code = this.#code().catch(() => {
      this.#failures++;
      return undefined;
    });
    const stored = PlayerInfo.loadUserData('userData', true);
    const waitsForAll = isOldHand(stored);
    const bundle = await resManager.bundle('game', (share) => {
      this.share = waitsForAll ? share / 2 : share;
    });
    const scene = await code;
    if (!bundle || !scene) {
      if (bundle ? this.#failures >= FAILURES : outdated.has('game')) await host.renew();
      after(RETRY, () => void this.#fetch());
      return;
    }
    if (waitsForAll) {
      const all = Promise.all([this.#fetchRest(bundle), fetchSkins(stored)]);
      await Promise.race([all, this.#stall()]);
    }
    this.scene = scene;
    after(REST, () => void Promise.all([this.#fetchRest(bundle), loadLateFonts('fonts/')]));
  }

  async #fetchRest(bundle: Bundle): Promise<void> {
    try {
      await bundle.rest?.((share) => {
        this.share = (1 + share) / 2;
      });
    } catch {
      await new Promise<void>((again) => after(RETRY, again));
      await this.#fetchRest(bundle);
    }
  }

  /** Nothing more has arrived for a while: one may as well begin. */
  #stall(): Promise<void> {
    return new Promise((done) => {
      const look = (seen = 0) =>
        after(PATIENCE, () => {
          if (seen === this.share) done();
          else look(this.share);
        });
      look(this.share);
    });
  }
}
