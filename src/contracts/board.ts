import type { MapCell, Monster } from '../battle/core/model.ts';
import type { BigNum, GridRecord, MapRecord, PieceDetail, PieceType } from '../core/records.ts';
import type { Node } from '../engine/node.ts';
import type { BagWindowApi } from './later.ts';
import type { PageIndex, WindowApi } from './shell.ts';

/** 0 gold, 1 diamonds, 2 crystals, 3 fragments, 4 to 8 fixed items, 9 any item. */
export type RewardKind = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
export type RewardAmount = number | BigNum | { id: number; num: number; lv?: string };

export interface NamedReward {
  name: 'money' | 'diamond' | 'gem' | 'cannon' | 'magic' | 'talou' | 'suiPian' | 'item';
  gift: number | BigNum | { id?: number; num: number; star?: number; lv?: string };
  target?: Node;
}

interface Point {
  x: number;
  y: number;
}

/** The battle page: frame driver, counters, fly-ins and the switches that other rooms read. */
export interface GameApi {
  readonly node: Node;
  /** Extra battle passes a frame. */
  doubleSpeed: number;
  doubleDamage: boolean;
  /** The defeat flash runs. */
  gameOver: boolean;
  /** The formation editor is open. */
  editing: boolean;
  /** The forge room is open. */
  paoChanging: boolean;
  /** Cannons of a reward are flying into the grid. */
  gifting: boolean;
  /** A button waits for a video. */
  key: boolean;
  tiaoguo: boolean;
  ufoKey: boolean;

  /** Trials and Fun Challenge: lists and map in memory. */
  sltBoxs?: Partial<Record<1 | 2 | 4, GridRecord[]>>;
  sltStart?: boolean;
  sltDamageHide?: boolean;
  mapBoxData?: MapRecord[];
  tiaozhanBox?: Record<1 | 2, GridRecord[]>;

  setMoney(): void;
  updateOtherPageMoney(): void;
  /** Kill gold flies to its counter and is credited when the first coin lands. */
  addMoney(amount: BigNum, from: Point, kind?: 0 | 'sdtg'): void;
  addGiftMoney(kind: RewardKind, amount: RewardAmount, from?: Point, granted?: boolean, reason?: string): void;
  preGet(rewards: readonly NamedReward[], reason?: string): void;
  /** True when the kind is new: it is recorded and its showcase queued. */
  checkIsNewPao(type: 1 | 2, level: number, merging?: boolean, extra?: number): boolean;
  getPaoById(serial: number): GridRecord | MapRecord | undefined;
  removePaoById(serial: number): boolean;
  showHitTip(
    text: string,
    at: Point,
    colour?: number,
    crit?: boolean,
    stretch?: boolean,
    parent?: { node: Node },
    mapScaled?: boolean,
  ): void;
  showStageTip(text: string, boss: boolean): void;
  showComposePartical(x: number, y: number): void;
  showDieRed(): void;
  hidePaoDetails(): void;
  leftWindowIn(sound?: 'noMusic', mode?: 'turnPage'): void;
  leftWindowOut(): void;
  updateCreazy(now?: number, midnight?: number, first?: boolean): void;
  updateSharePoint(): void;
  timerDo(): void;
  showPetPoint(): void;

  /** Red point of the achievements. */
  showLianhuaPoint(): void;

  /** Windows, absent until they are first opened. */
  bagWindow?: BagWindowApi;
  equipWindow?: WindowApi;
  tiaozhanWindow?: WindowApi;
  zhanlingWindow?: WindowApi;
  zhanbuWindow?: WindowApi;
  sltWindow?: WindowApi;
}

/** What a finger can hold: a cell of the grid or of the field. */
export interface HeldPiece {
  boxType: 'compose' | 'map';
  type: -1 | PieceType;
  lv: number;
  star: number;
  d: PieceDetail | undefined;
}

/** 1 light, 2 shadow, 3 towers, 4 gods and demons. */
export type BoardTab = 1 | 2 | 3 | 4;

/** The merge board. */
export interface ComposeBoxsApi {
  readonly node: Node;
  nowTypeIndex: BoardTab;
  selectBox: HeldPiece | undefined;
  /** A dropped piece flies back. */
  acting: boolean;
  autoCompose: boolean;

  addBoxBtn(free?: boolean, source?: 'auto'): boolean;
  addBox(
    type: PieceType,
    level: number,
    detail?: PieceDetail | number | string,
    noLimit?: boolean,
    silent?: boolean,
  ): boolean | undefined;
  shiftBoxsType(event: unknown, tab: BoardTab, redraw?: boolean, silent?: boolean): void;
  updateSwitchLb(): void;
  updateHaveBoxType(tab: BoardTab): void;
  checkCanAdd(): boolean;
  clsSelect(): void;
  /** One god or demon of each kind on the field. */
  isShenMoCanSet(cannon: { type: number; lv: number }, list?: readonly MapRecord[]): boolean;
  restartFrameProgress(): void;
  startFrameProgress(): void;
}

/** Bottom bar: pages, build charges, rainbow time. */
export interface BottomApi {
  readonly node: Node;
  nowPage: PageIndex;
  loaded: boolean;
  rainbowing: boolean;
  addBoxLick: boolean;
  init(): void;
  btnEvent(event: unknown, page: PageIndex): void;
  setAddNum(): void;
  setAddCd(): void;
  clsAddSchedule(): void;
  startAddSchedule(): void;
  startFrameProgress(): void;
  restartFrameProgress(): void;
  startRainbowTIme(): void;
  hideRainbow(): void;
}

/** The battlefield on the page. */
export interface BoxsMapApi {
  readonly node: Node;
  mapIndex: number;
  readonly WIDTH: 124;
  bestMap(mode?: 'clsAll'): void;
  checkIsNextMap(): void;
  clsAll(reset?: boolean): void;
  clsPath(): void;
  initMap(reloadSavedRoad?: boolean): void;
  showPath(force?: boolean): void;
  /** Everything that makes cannons stronger calls this after a change. */
  updateStoneOrResearchBuff(): void;
  updateStoneOrResearchBuffById(id: number): void;
  refreshPaoRange(): void;
  getPaoById(serial: number): MapCell | undefined;
  refreshPaoBydId(serial: number): void;
  getHighestDamage(): BigNum;
  setSkin_fk(): void;
  setSkin_road(): void;
  setSkin_stone(): void;
}

/** The waves on the page. */
export interface MonstersApi {
  readonly node: Node;
  /** The end of the running wave does not build the next one. */
  pauseStage: boolean;
  time: number;
  readonly headTime: number;
  readonly monsterCount: number;
  readonly monstersJs: readonly Monster[];
  setStageMonsterList(mode?: 'slt' | 'mowang', stage?: number, count?: number): void;
  continuStage(): void;
  clsAll(): void;
  clsMonsters(): void;
  /** Tower cuts of hit points have changed. */
  setTalouBuff(): void;
}

export interface BulletsApi {
  clsBullets(): void;
}

export interface StageActApi {
  stageUp(): void;
  stageDown(): void;
  goBestStage(): void;
  setStage(): void;
}
