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
  /** Where the rewards came from: it stands in the light above them. */
  prize?: string | Node;
  /** Each thing tells its name, not only one that comes alone. */
  named?: true;
  /** A line below the list. */
  note?: string;
  /** The list is gone. */
  closed?(): void;
}

export interface CollectOptions {
  /** A line below them. */
  note?: string;
  taken?(): void;
  closed?(): void;
}

/** Any window can wait for the free battle page, behind the others or before them. */
export interface InTurn<Name extends WindowName> {
  name: Name;
  turn: 'last' | 'next';
}

/** Root controller of the game scene. */
export interface MainApi {
  readonly node: Node;
  loaded: boolean;
  nowIndex: PageIndex;
  /** A page slide runs. */
  acting: boolean;
  netSaveDisTimeForHide: number;
  /** A return to the foreground whose time isn't read yet. */
  onShowKey: boolean;

  /** Opens a window by its name in `src/windows.ts`: at once, or in its turn if it is one that waits or is told to. */
  open<Name extends WindowName>(window: Name | InTurn<Name>, ...args: WindowArgs<Name>): void;
  /** The same for one that waits. */
  regPopFunc<Name extends WindowName>(name: Name, args: WindowArgs<Name>, toFront?: boolean): void;
  /** Opens the next window that waits, if nothing is in its way. */
  showPop(): void;
  /** Closes the window whose turn it is. */
  hidePop(withSound?: boolean): void;
  /** One of that name waits; the open one doesn't count. */
  isHavePop(name: WindowName): boolean;
  /** What those of that name that wait were asked for, in their order. */
  waiting<Name extends WindowName>(name: Name): WindowArgs<Name>[];
  /** They don't come any more: what they had to say is settled. */
  callOff(name: WindowName): void;
  /** The open window whose turn it is. */
  readonly popTarget: GameWindow | undefined;
  /** A new day has begun: the open windows look anew. */
  newDay(): void;
  /** What flies passes above the windows. */
  readonly flights: Node;
  /** A window lies over the page. */
  readonly covered: boolean;
  /** A window covers the whole screen: nobody sees or hears the battle. */
  readonly hidden: boolean;
  /** The usual call passes no colour, -200 and 200. With an `x` it stands at the side, just as wide as it is told. */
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
  /** Whole-number percent. */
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

  /** Gives everything at once and shows the list of it. */
  doGiftItem(gains: readonly Gain[], options?: GiftListOptions): void;
  /** Shows what was granted already; the purses tell of it when the player has taken it. */
  showGetMoney(gains: readonly Gain[], options?: CollectOptions): void;

  checkUnlock(): void;
  /** True when the merge-room pack may be offered. */
  checkHcslb(): boolean;
  /** Something has changed that a copy of the save should have soon. */
  netSaveData(due: boolean): void;
  /** Reads the table of events again. */
  reloadActivity?(): void;
  /** A friend's invitation brought the player back. */
  shareVisitByQuery?(query: Record<string, string>): void;
  aldReport(event: string, data?: unknown): void;
  wxReport(code: string, step: 1 | 2): void;
}
