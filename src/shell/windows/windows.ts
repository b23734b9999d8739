import type { WindowName } from '../../contracts/windows.ts';
import { shownBestStage } from '../../core/features.ts';
import { resManager } from '../../core/resManager.ts';
import { showLoadError } from '../../core/tip.ts';
import { reportError } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { requestAdsOnClose, requestAdsOnOpen } from '../ads/screens.ts';
import type { Args, Kinds } from './kinds.ts';
import { LoadingIndicator } from './loadingIndicator.ts';

/** Stage, as displayed, from which banners appear below windows. */
const BANNERS_FROM = 6;

interface OpenWindow {
  /** Undefined while the window is loading. */
  node?: GameWindow;
  /** Arguments of calls that came while the window was open. It opens again for each of them. */
  next: Args[];
}

/** The windows above the pages. A window is created when it opens and destroyed when it has closed. */
export class Windows {
  readonly #kinds: Kinds;
  readonly #layer: Node;
  readonly #indicator: LoadingIndicator;
  readonly #openWindows = new Map<WindowName, OpenWindow>();
  /** Bundles and code that have been loaded or have failed to load. */
  readonly #attempted = new Set<unknown>();
  /** A window is open or loading. */
  isAnyOpen = false;
  /** A window covers the whole screen. False while it is animated, because the page is still visible then. */
  coversScreen = false;
  /** Called when a window has been added. */
  onOpened: () => void = () => {};
  /** Called when `isAnyOpen` or `coversScreen` may have changed. */
  onChanged: () => void = () => {};

  constructor(kinds: Kinds, layer: Node) {
    this.#kinds = kinds;
    this.#layer = layer;
    this.#indicator = new LoadingIndicator(layer);
  }

  get(name: WindowName): GameWindow | undefined {
    return this.#openWindows.get(name)?.node;
  }

  has(name: WindowName): boolean {
    return this.#openWindows.has(name);
  }

  /**
   * Loads the pictures and the code of a window. `done` is also called after a failure: a window without pictures is
   * better than none.
   */
  load(name: WindowName, done: () => void): void {
    const { bundles = [], code } = this.#kinds[name];
    const missingBundles = bundles.filter((bundle) => !resManager.bundles[bundle]);
    const isCodeMissing = code !== undefined && !code.isLoaded;
    let remaining = missingBundles.length + Number(isCodeMissing);
    if (remaining === 0) {
      done();
      return;
    }
    const finish = (part: unknown) => {
      this.#attempted.add(part);
      remaining--;
      if (remaining === 0) done();
    };
    for (const bundle of missingBundles) resManager.loadRes(bundle, () => finish(bundle));
    if (isCodeMissing) void code.load().finally(() => finish(code));
  }

  /** Returns whether everything that a window needs has been loaded or has failed to load. */
  isReady(name: WindowName): boolean {
    const { bundles = [], code } = this.#kinds[name];
    if (code && !code.isLoaded && !this.#attempted.has(code)) return false;
    return bundles.every((bundle) => resManager.bundles[bundle] || this.#attempted.has(bundle));
  }

  /**
   * Opens a window. `byPlayer` is false if the window opens by itself: then it doesn't react to taps that were meant
   * for the page.
   */
  open(name: WindowName, args: Args, byPlayer = true): void {
    const existing = this.#openWindows.get(name);
    if (existing) {
      // Ignore a second tap on the same button. Calls with arguments follow when the window has closed.
      if (args.length > 0 && !this.#kinds[name].single) existing.next.push(args);
      return;
    }
    const entry: OpenWindow = { next: [] };
    this.#openWindows.set(name, entry);
    this.#updateState();
    this.#indicator.begin();
    this.load(name, () => {
      this.#indicator.end();
      this.#create(name, entry, args, byPlayer);
    });
  }

  #create(name: WindowName, entry: OpenWindow, args: Args, byPlayer: boolean): void {
    const kind = this.#kinds[name];
    AD.bannerSence = undefined;
    try {
      entry.node = kind.make(...(args as readonly never[]));
    } catch (error) {
      showLoadError();
      reportError(error);
    } finally {
      if (!entry.node) this.#remove(name, entry);
    }
    const { node } = entry;
    if (!node) return;
    node.name = name;
    node.onClosed(() => {
      requestAdsOnClose(name, node);
      node.destroy();
      this.#remove(name, entry);
    });
    node.openChanged = () => this.#updateState();
    game.hidePaoDetails();
    this.#layer.add(node);
    this.onOpened();
    node.open(byPlayer);
    requestAdsOnOpen(name, node);
    if (shownBestStage() >= BANNERS_FROM) AD.showBanner();
    this.#updateState();
  }

  #remove(name: WindowName, { next }: OpenWindow): void {
    this.#openWindows.delete(name);
    this.#updateState();
    if (!this.isAnyOpen) AD.hideBanner();
    for (const args of next) this.open(name, args);
  }

  #updateState(): void {
    this.isAnyOpen = this.#openWindows.size > 0;
    this.coversScreen = [...this.#openWindows].some(
      ([name, { node }]) => node?.fullyOpen && this.#kinds[name].fullScreen,
    );
    this.onChanged();
  }

  newDay(): void {
    for (const { node } of [...this.#openWindows.values()]) node?.newDay?.();
  }
}
