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
const RETRY_DELAY = 1;
/** Seconds without any progress after which the game starts without the rest. */
const STALL_TIMEOUT = 5;

/** Delay in seconds before loading what new players don't see at once, so that the start button comes first. */
const LATE_PICTURES_DELAY = 0.3;

/** Best stage from which players need all pictures at the start. */
const EXPERIENCED_STAGE = 3;

/** Returns whether the saved game has come that far. */
function isExperienced(stored: UserData | null | undefined): boolean {
  if (!stored) return false;
  return (stored.stageM ? decodeNum(stored.stageM[1]) : Number(stored.bestStage)) >= EXPERIENCED_STAGE;
}

/**
 * Number of failures after which the page is reloaded. Browsers remember that code has failed to load, and request it
 * again only in a new page.
 */
const MAX_CODE_FAILURES = 2;

/** Loads the game's pictures and its code while the start scene is shown, and retries until both are there. */
export class Download {
  /** Loaded share of the pictures; undefined before the first progress. */
  progress: number | undefined;
  /** Creates the game scene. Set once everything is loaded. */
  createScene: CreateScene | undefined;
  readonly #loadCode: () => Promise<CreateScene>;
  #codeFailures = 0;

  constructor(code: () => Promise<CreateScene>) {
    this.#loadCode = code;
    void this.#load();
  }

  async #load(): Promise<void> {
    const code = this.#loadCode().catch(() => {
      this.#codeFailures++;
      return undefined;
    });
    const stored = PlayerInfo.loadUserData('userData', true);
    const waitsForAll = isExperienced(stored);
    const bundle = await resManager.bundle('game', (share) => {
      this.progress = waitsForAll ? share / 2 : share;
    });
    const scene = await code;
    if (!bundle || !scene) {
      if (bundle ? this.#codeFailures >= MAX_CODE_FAILURES : outdated.has('game')) await host.reloadForUpdate();
      after(RETRY_DELAY, () => void this.#load());
      return;
    }
    if (waitsForAll) {
      const all = Promise.all([this.#loadLatePictures(bundle), fetchSkins(stored)]);
      await Promise.race([all, this.#whenStalled()]);
    }
    this.createScene = scene;
    after(LATE_PICTURES_DELAY, () => void Promise.all([this.#loadLatePictures(bundle), loadLateFonts('fonts/')]));
  }

  async #loadLatePictures(bundle: Bundle): Promise<void> {
    try {
      await bundle.rest?.((share) => {
        this.progress = (1 + share) / 2;
      });
    } catch {
      await new Promise<void>((again) => after(RETRY_DELAY, again));
      await this.#loadLatePictures(bundle);
    }
  }

  /** Resolves when nothing more has arrived for a while. The game can then start without the rest. */
  #whenStalled(): Promise<void> {
    return new Promise((done) => {
      const look = (seen = 0) =>
        after(STALL_TIMEOUT, () => {
          if (seen === this.progress) done();
          else look(this.progress);
        });
      look(this.progress);
    });
  }
}
