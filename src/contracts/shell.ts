import type { AchievementKey, SkinKind, StoneData } from '../core/records.ts';
import type { PAGE } from '../data/pages.ts';
import type { Node } from '../engine/node.ts';
import type { CannonRow, RuneRow } from './services.ts';

/** Popups that wait in the queue until the battle page is free. */
export type PopName =
  | 'getBossGift'
  | 'sign'
  | 'getOffLineMoney'
  | 'getNewPao'
  | 'dieTip'
  | 'getNewPlayerGift'
  | 'unlock'
  | 'showGetMoneyNode'
  | 'yesOrNo';

export type PageIndex = (typeof PAGE)[keyof typeof PAGE];

/** Something that may cover the battle page. A window that doesn't exist counts as closed. */
export interface WindowApi {
  node: Node;
}

/** Root controller of the game scene. */
export interface MainApi {
  readonly node: Node;
  loaded: boolean;
  nowIndex: PageIndex;
  /** A page slide runs. */
  acting: boolean;
  popTarget: Node | undefined;
  netSaveDisTimeForHide: number;
  /** A return to the foreground whose time isn't read yet. */
  onShowKey: boolean;

  regPopFunc(name: PopName, onShow?: (node: Node | undefined) => void, toFront?: boolean): void;
  showPop(): void;
  hidePop(withSound?: boolean): void;
  isHavePop(name: PopName): boolean;
  /** The usual call passes no colour, -200 and 200. */
  showFlowTip(text: string, colour?: number, startY?: number, rise?: number, timeScale?: number, width?: number): void;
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
  updateAchievementNum(key: AchievementKey): void;
  updateTechnologyAttr(): void;
  updateTechnologyById(id: number): void;
  updateMedalBuff(type: 1 | 2): void;
  updateInsertedStoneAttr(): void;

  checkUnlock(): void;
  setGamePf(kind: SkinKind, refresh?: boolean): void;
  /** True when the merge-room pack may be offered. */
  checkHcslb(): boolean;
  netSaveData(due: boolean): void;
  /** A friend's invitation brought the player back. */
  shareVisitByQuery?(query: Record<string, string>): void;
  aldReport(event: string, data?: unknown): void;
}
