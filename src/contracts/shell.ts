import type { Gain } from '../core/gains.ts';
import type { AchievementKey, StoneData } from '../core/records.ts';
import type { PAGE } from '../data/pages.ts';
import type { Node } from '../engine/node.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { CannonRow, RuneRow } from './services.ts';
import type { WindowArgs, WindowName } from './windows.ts';

export type PageIndex = (typeof PAGE)[keyof typeof PAGE];

export interface GiftListOptions {
  title?: string;
  /** Picture of where the rewards came from, shown in the light above them. */
  prize?: string | Node;
  /** Shows the names of all rewards. By default only a single reward has its name. */
  named?: true;
  /** Text below the list. */
  note?: string;
  /** Called when the list has closed. */
  closed?(): void;
}

export interface CollectOptions {
  /** Text below the rewards. */
  note?: string;
  taken?(): void;
  closed?(): void;
}

/**
 * Queues a window until the battle page is free: "last" puts it behind the other waiting windows, "next" before them.
 */
export interface QueuedWindow<Name extends WindowName> {
  name: Name;
  turn: 'last' | 'next';
}

/** Main controller of the game scene. */
export interface MainApi {
  readonly node: Node;
  loaded: boolean;
  nowIndex: PageIndex;
  /** A page transition is running. */
  acting: boolean;
  netSaveDisTimeForHide: number;
  /** The game has returned to the foreground and is waiting for the current time. Its clock stands still meanwhile. */
  onShowKey: boolean;

  /** Opens a window by its name in `src/windows.ts`: at once, or from the queue if the battle page has to be free. */
  open<Name extends WindowName>(window: Name | QueuedWindow<Name>, ...args: WindowArgs<Name>): void;
  /** Queues a window. */
  regPopFunc<Name extends WindowName>(name: Name, args: WindowArgs<Name>, toFront?: boolean): void;
  /** Opens the next queued window, if nothing is in the way. */
  showPop(): void;
  /** Closes the current window from the queue. */
  hidePop(withSound?: boolean): void;
  /** Returns whether a window of that name is queued. An open one doesn't count. */
  isHavePop(name: WindowName): boolean;
  /** Returns the arguments of the queued windows of that name, in order. */
  waiting<Name extends WindowName>(name: Name): WindowArgs<Name>[];
  /** Removes the queued windows of that name, because they are no longer needed. */
  removeFromQueue(name: WindowName): void;
  /** The open window that came from the queue. */
  readonly popTarget: GameWindow | undefined;
  /** Updates the open windows after midnight. */
  newDay(): void;
  /** Layer above the windows, for rewards that fly to their counters. */
  readonly flights: Node;
  /** A window is open. */
  readonly covered: boolean;
  /** A window covers the whole screen, so the battle is neither visible nor audible. */
  readonly hidden: boolean;
  /** Shows a short message that rises and fades. `tip` in `core/tip.ts` does the same with named options. */
  showFlowTip(
    text: string,
    colour?: number,
    startY?: number,
    rise?: number,
    timeScale?: number,
    width?: number,
    x?: number,
  ): void;
  turnPage(page: PageIndex): void;

  getAttrById(id: number): CannonRow | undefined;
  getAttrListByType(type: 1 | 2): CannonRow[];
  /** Returns the damage bonus of a level in percent, as a whole number. */
  getPaoLvDamage(level: number): number;
  getResearchLvById(type: number, level: number): number;
  getStoneById(id: number): StoneData['haveStone'][number] | undefined;
  getStoneAttrById(id: number): RuneRow | undefined;

  updateTiaozhanBuff(kind: 'cannon' | 'magic'): void;
  updateAchievementBuff(key: AchievementKey): void;
  updateTechnologyAttr(): void;
  updateTechnologyById(id: number): void;
  updateMedalBuff(type: 1 | 2): void;
  updateInsertedStoneAttr(): void;

  /** Grants rewards and shows a list of them. */
  doGiftItem(gains: readonly Gain[], options?: GiftListOptions): void;
  /** Shows rewards that were already granted. The counters only include them when the player has taken them. */
  showGetMoney(gains: readonly Gain[], options?: CollectOptions): void;

  /** Opens what a new best stage unlocks. Called after each new best stage. */
  checkUnlock(): void;
  /** Returns whether the merge pack may be offered. */
  checkHcslb(): boolean;
  /** If `due` is true, queues a copy of the save for the operator's service. */
  netSaveData(due: boolean): void;
  /** Reads the event table again. */
  reloadActivity?(): void;
  /** Called when the player has followed a friend's invitation. */
  shareVisitByQuery?(query: Record<string, string>): void;
  aldReport(event: string, data?: unknown): void;
  wxReport(code: string, step: 1 | 2): void;
}
