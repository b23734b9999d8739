import type { MainApi, PageIndex, QueuedWindow } from '../contracts/shell.ts';
import type { WindowArgs, WindowName } from '../contracts/windows.ts';
import { decodeNum } from '../core/encoding.ts';
import { PAGE } from '../data/pages.ts';
import { Component } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { cancelTouches } from '../engine/touch.ts';
import { queueSaveCopy } from '../host/saveCopy.ts';
import { callService } from '../host/services.ts';
import { bottom, fights, GameAudio, Global, Guide, game, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { Toasts } from '../ui/toasts.ts';
import { startBattlePageAds } from './ads/screens.ts';
import { Pages } from './pages.ts';
import type { Kinds } from './windows/kinds.ts';
import { WindowQueue } from './windows/windowQueue.ts';
import { Windows } from './windows/windows.ts';

/** Steps of the game's start that other modules provide, in this order. */
interface StartSteps {
  /** Loads the saved records. */
  load(): void;
  /** Migrates old saves, calculates permanent bonuses, and starts the bottom bar, sound and clock. */
  prepare(): void;
  /** Removes the loading cover and shows the battle page. */
  enter(): void;
}

/**
 * Returns whether queued windows have to wait. They only open on the free battle page. Tutorials block them, except in
 * the first game.
 */
function battlePageBusy(): boolean {
  if (!bottom?.loaded || bottom.nowPage !== PAGE.battle) return true;
  if (game.editing || game.paoChanging || game.gifting || fights.now) return true;
  return Guide?.node.active === true && !Guide.allowsPopups && !PlayerInfo.userData.firstGame;
}

/** Drawing order of the windows, above the pages and the bottom bar. */
const ABOVE_PAGES = 10;

/** Seconds before each step of the start. */
const STEP_DELAYS = { load: 0.2, prepare: 0.3, enter: 0.5 };

/** Root controller of the game scene: starts the game step by step, switches pages and opens windows. */
export class Main extends Component {
  loaded = false;
  onShowKey = false;
  netSaveDisTimeForHide = 0;
  readonly #steps: StartSteps;
  readonly #pageNodes: readonly Node[];
  readonly #kinds: Kinds;
  readonly #windows: Windows;
  readonly #queue: WindowQueue;
  readonly #layer = new Node('windows');
  readonly flights = new Node('flights');
  #ticks = 0;
  #clubButtonShown = true;
  #pages!: Pages;
  #toasts!: Toasts;

  constructor(pageNodes: readonly Node[], kinds: Kinds, steps: StartSteps) {
    super();
    this.#pageNodes = pageNodes;
    this.#kinds = kinds;
    this.#steps = steps;
    this.#windows = new Windows(kinds, this.#layer);
    this.#queue = new WindowQueue(kinds, this.#windows, battlePageBusy);
  }

  protected override load(): void {
    this.#toasts = new Toasts(this.node);
    this.#pages = new Pages(this.#pageNodes, () => this.node.width + Global.widthOffset);
    this.#layer.order = ABOVE_PAGES;
    this.flights.order = ABOVE_PAGES + 1;
    this.node.add(this.#layer);
    this.flights.useRenderGroup();
    this.node.add(this.flights);
    const pages = this.#pageNodes[0].parent!;
    this.#windows.onOpened = () => {
      // A finger that is still on a button below the new window must not trigger it.
      for (const beneath of [pages, this.#layer]) cancelTouches(beneath);
      this.#toasts.dismissOld();
    };
    this.#windows.onChanged = () => {
      pages.drawn = !this.#windows.coversScreen;
    };
    for (const page of this.#pageNodes) page.active = false;
    this.#runSteps();
  }

  #runSteps(): void {
    this.after(STEP_DELAYS.load, () => {
      this.#steps.load();
      this.after(STEP_DELAYS.prepare, () => {
        this.#steps.prepare();
        this.loaded = true;
        this.after(STEP_DELAYS.enter, () => {
          this.#steps.enter();
          this.#pageNodes[this.nowIndex].active = true;
          startBattlePageAds(this.#pageNodes[PAGE.battle]);
        });
      });
    });
  }

  protected override update(): void {
    if (!this.loaded) return;
    this.#ticks++;
    this.#updateClubButton();
    if (this.#ticks % 30 === 0) this.showPop();
    if (this.#ticks % (60 * Global.netSaveDisTime) === 0) this.netSaveData(true);
  }

  /** Hides the host's club button while something fills the screen. */
  #updateClubButton(): void {
    const shown = !this.hidden && !fights.now && this.nowIndex !== PAGE.ranking;
    if (shown === this.#clubButtonShown) return;
    this.#clubButtonShown = shown;
    callService(({ gameClubButton }) => (shown ? gameClubButton.show() : gameClubButton.hide()));
  }

  get nowIndex(): PageIndex {
    return this.#pages.now;
  }

  get acting(): boolean {
    return this.#pages.acting;
  }

  /* Windows */

  get covered(): boolean {
    return this.#windows.isAnyOpen;
  }

  get hidden(): boolean {
    return this.#windows.coversScreen;
  }

  open<Name extends WindowName>(window: Name | QueuedWindow<Name>, ...args: WindowArgs<Name>): void {
    if (typeof window === 'object') this.#queue.add(window.name, args, window.turn === 'next');
    else if (this.#kinds[window].battlePageOnly) this.#queue.add(window, args);
    else this.#windows.open(window, args);
  }

  regPopFunc<Name extends WindowName>(name: Name, args: WindowArgs<Name>, toFront = false): void {
    this.open({ name, turn: toFront ? 'next' : 'last' }, ...args);
  }

  windowOf(name: WindowName): GameWindow | undefined {
    return this.#windows.get(name);
  }

  get popTarget(): GameWindow | undefined {
    return this.#queue.window;
  }

  showPop(): void {
    this.#queue.next();
  }

  hidePop(withSound?: boolean): void {
    const window = this.popTarget;
    if (!window || window.busy) return;
    if (withSound) GameAudio?.playEff('btn');
    window.close();
  }

  isHavePop(name: WindowName): boolean {
    return this.#queue.has(name);
  }

  waiting<Name extends WindowName>(name: Name): WindowArgs<Name>[] {
    return this.#queue.waiting(name) as WindowArgs<Name>[];
  }

  removeFromQueue(name: WindowName): void {
    this.#queue.remove(name);
  }

  newDay(): void {
    this.#windows.newDay();
  }

  showFlowTip(...[text, colour, startY, rise, timeScale, width, x]: Parameters<MainApi['showFlowTip']>): void {
    this.#toasts.show(text, { colour, startY, rise, timeScale, width, x });
  }

  turnPage(page: PageIndex): void {
    this.#pages.turn(page);
  }

  /** Returns whether the merge pack can be offered: until the technology that it raises has reached level 10. */
  checkHcslb(): boolean {
    return Global.payGame && !Global.cantPay && decodeNum(String(PlayerInfo.researchData.research4[1])) < 10;
  }

  netSaveData(due: boolean): void {
    if (due) queueSaveCopy();
  }
  aldReport(event: string, data?: unknown): void {
    callService((to) => to.aldReport(event, data));
  }
  wxReport(code: string, step: 1 | 2): void {
    callService((to) => to.wxReport(code, step));
  }
}
