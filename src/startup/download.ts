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
import { RetryNotice } from './retryNotice.ts';

type CreateScene = (stage: Stage) => Node;

/** Seconds from a failed attempt to the next one. */
const RETRY_DELAY = 1;
/** Seconds without any progress after which the game starts, even if late pictures are still missing. */
const STALL_TIMEOUT = 5;

/** Seconds before loading the pictures that new players don't see at first, so that the start button comes first. */
const LATE_PICTURES_DELAY = 0.3;

/** Players who have reached this stage need all pictures at the start. */
const EXPERIENCED_STAGE = 3;

/** Returns whether the saved game has reached `EXPERIENCED_STAGE`. */
function isExperienced(stored: UserData | null | undefined): boolean {
  if (!stored) return false;
  return (stored.stageM ? decodeNum(stored.stageM[1]) : Number(stored.bestStage)) >= EXPERIENCED_STAGE;
}

/**
 * Number of failed attempts to load the code after which the page is reloaded. Some browsers remember the failure, and
 * request the code again only in a new page.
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
  readonly #notice = new RetryNotice();

  constructor(loadCode: () => Promise<CreateScene>) {
    this.#loadCode = loadCode;
    void this.#load();
  }

  async #load(): Promise<void> {
    const loadingCode = this.#loadCode().catch(() => {
      this.#codeFailures++;
      return undefined;
    });
    const stored = PlayerInfo.loadUserData('userData', true);
    const needsAllPictures = isExperienced(stored);
    const bundle = await resManager.bundle('game', (share) => {
      this.progress = needsAllPictures ? share / 2 : share;
    });
    const createScene = await loadingCode;
    if (!bundle || !createScene) {
      this.#notice.countFailure();
      const needsNewPage = bundle ? this.#codeFailures >= MAX_CODE_FAILURES : outdated.has('game');
      if (needsNewPage) await host.reloadForUpdate();
      after(RETRY_DELAY, () => void this.#load());
      return;
    }
    this.#notice.end();
    if (needsAllPictures) {
      const all = Promise.all([this.#loadLatePictures(bundle), fetchSkins(stored)]);
      await Promise.race([all, this.#whenStalled()]);
    }
    this.createScene = createScene;
    after(LATE_PICTURES_DELAY, () => void Promise.all([this.#loadLatePictures(bundle), loadLateFonts('fonts/')]));
  }

  async #loadLatePictures(bundle: Bundle): Promise<void> {
    try {
      await bundle.loadLatePages?.((share) => {
        this.progress = (1 + share) / 2;
      });
    } catch {
      await new Promise<void>((resolve) => after(RETRY_DELAY, resolve));
      await this.#loadLatePictures(bundle);
    }
  }

  /** Resolves when there has been no progress for `STALL_TIMEOUT` seconds. */
  #whenStalled(): Promise<void> {
    return new Promise((resolve) => {
      const check = (last = 0) =>
        after(STALL_TIMEOUT, () => {
          if (last === this.progress) resolve();
          else check(this.progress);
        });
      check(this.progress);
    });
  }
}
