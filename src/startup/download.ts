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

/** Seconds until the next attempt. */
const RETRY = 1;
/** Seconds without any progress after which the game starts without the rest. */
const PATIENCE = 5;

/** Delay in seconds before loading what new players don't see at once, so that the start button comes first. */
const REST = 0.3;

/** Best stage from which players need all pictures at the start. */
const FAR = 3;

/** Returns whether the saved game has come that far. */
function isOldHand(stored: UserData | null | undefined): boolean {
  if (!stored) return false;
  return (stored.stageM ? decodeNum(stored.stageM[1]) : Number(stored.bestStage)) >= FAR;
}

/**
 * Number of failures after which the page is reloaded. Browsers remember that code has failed to load, and request it
 * again only in a new page.
 */
const FAILURES = 2;

/** Loads the game's pictures and its code while the start scene is shown, and retries until both are there. */
export class Download {
  /** Loaded share of the pictures; undefined before the first progress. */
  share: number | undefined;
  /** Creates the game scene. Set once everything is loaded. */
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

  /** Resolves when nothing more has arrived for a while. The game can then start without the rest. */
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
