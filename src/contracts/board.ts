import type { BattlePet, Fight, FightMap, FightResult, FightWave, MapCell, Monster } from '../battle/core/model.ts';
import type { Gain } from '../core/gains.ts';
import type {
  BigNum,
  Cell,
  GridRecord,
  MapRecord,
  PieceDetail,
  PieceType,
  RoadRecord,
  SkinKind,
} from '../core/records.ts';
import type { Node } from '../engine/node.ts';
import type { PieceLook } from '../ui/piece.ts';
import type { Currency } from '../ui/purse.ts';
import type { PageIndex } from './shell.ts';
import type { OpenWindows } from './windows.ts';

/** A place on the battle page, counted from the middle of the screen, as touches count. Nobody keeps one that is handed over. */
interface Point {
  x: number;
  y: number;
}

export interface FlightOptions {
  from?: Point;
  /** The purses have shown it already. */
  shown?: true;
  /** Whoever lets it fly tells of it. */
  told?: true;
  /** All is where it is kept. */
  landed?(): void;
}

/** What the forge room works on. */
export type ForgeTab = 'reforge' | 'recycle' | 'towers';

/** A piece of the grid's lists, with the very record that lies there. */
export interface ListedPiece {
  type: PieceType;
  record: GridRecord;
}

/** The forge room as page and grid see it: the grid offers pieces for its slot, and they stay in their lists. */
export interface ForgeApi {
  readonly node: Node;
  readonly tab: ForgeTab;
  readonly slot: ListedPiece | undefined;
  /** A work of the furnace runs, or a finger holds the piece of the slot. */
  readonly busy: boolean;
  /** Whether a piece that is let go there falls into the slot. */
  isOver(at: Point): boolean;
  /** A held piece is over the slot. */
  invite(on: boolean): void;
  /** Puts a piece in place of the one that is in the slot. */
  put(piece: ListedPiece): void;
  /** The page has brought the room, or is about to take it away. */
  enter(): void;
  leave(): void;
}

/** The battle page: frame driver, counters, fly-ins and the switches that other rooms read. */
export interface GameApi extends OpenWindows {
  readonly node: Node;
  /** Extra battle passes a tick: what the boost brings. */
  get doubleSpeed(): number;
  /** A special fight may have its own pace; with `undefined` the boost counts again. */
  set doubleSpeed(pace: number | undefined);
  readonly doubleDamage: boolean;
  /** The defeat flash runs. */
  gameOver: boolean;
  /** The formation editor is open. */
  editing: boolean;
  /** The forge room is open. */
  paoChanging: boolean;
  /** Its panel, while it is open. */
  forge?: ForgeApi;
  /** Cannons of a reward are flying into the grid. */
  gifting: boolean;
  /** A button waits for a video. */
  key: boolean;
  tiaoguo: boolean;

  /** Special fights: the board's lists of a trial or a Fun Challenge, and who stands on the map. `fights` keeps them. */
  sltBoxs?: FightGrid;
  tiaozhanBox?: FightGrid;
  mapBoxData?: MapRecord[];
  /** A trial's fight runs. */
  sltStart?: boolean;
  sltDamageHide?: boolean;

  /** Kill gold is the player's at once and flies to its purse. */
  addMoney(amount: BigNum, from: Point, kind?: 0 | 'sdtg'): void;
  /** Lets what was granted already fly to where it went. */
  getGiftAct(gains: readonly Gain[], options?: FlightOptions): void;
  /** The purses don't show what was granted until the answer is called: it will fly to them. */
  keepBack(gains: readonly Gain[]): () => void;
  /** What the player has, but what the purses don't show yet. */
  inFlight(currency: Currency): BigNum | undefined;
  /** True when the kind is new: it is recorded and its showcase queued. Two of level `from` may have become it. */
  checkIsNewPao(type: 1 | 2, level: number, from?: number): boolean;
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
  /** Tells what a piece can do: of one on the field, as it fights there. With its record, for as long as that stays. */
  showPaoDetails(piece: PlacedPiece, record?: GridRecord): void;
  hidePaoDetails(): void;
  /** Opens the formation editor, unless something is in its way. */
  editMap(): void;
  /** Lends the page to a special fight, from whatever page it is asked; `fights` then sends its wave. */
  openFight(plan: FightPlan, frame: FightFrame): void;
  /** Everything is as it was before, also where the player came from. Any number of times. */
  closeFight(): void;
  /** While a trial's wave runs, nobody needs the board. */
  showBoard(shown: boolean): void;
  /** Opens the forge room, unless something is in its way; it is made once. */
  openForge(make: () => ForgeApi): void;
  /** Not while the furnace works. */
  closeForge(): void;
  leftWindowIn(sound?: 'noMusic', mode?: 'turnPage'): void;
  leftWindowOut(sound?: 'noMusic'): void;
  /** Shows the buttons of all that is open. */
  setLock(): void;
  updateCreazy(now?: number, midnight?: number, first?: boolean): void;
  /** What many videos have brought: 1 half-crazy, 2 crazy. */
  getCreazyType(): 0 | 1 | 2;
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

  addBoxBtn(free?: boolean, source?: 'auto'): boolean;
  addBox(
    type: PieceType,
    level: number,
    detail?: PieceDetail | number | string,
    noLimit?: boolean,
    silent?: boolean,
  ): boolean | undefined;
  shiftBoxsType(event: unknown, tab: BoardTab, redraw?: boolean, silent?: boolean): void;
  /** The lists were changed by somebody else: shows the tab anew, and the hand keeps its piece. */
  redraw(): void;
  updateSwitchLb(): void;
  updateHaveBoxType(tab: BoardTab): void;
  checkCanAdd(): boolean;
  /** Says that there is no room for new cannons, and turns to the tab that is full. */
  showFull(): void;
  /** What the sort button does. */
  sortBtn(): void;
  /** Middles of the four tabs, from the middle of the page: pieces for a hidden tab fly there. */
  readonly typeTogglePos: readonly Point[];
  clsSelect(): void;
  /** The list shown has no piece. */
  readonly isEmpty: boolean;
  /** The lists in use are others now: shows them from their first page on. */
  showLists(): void;
  /** Where a piece shows, from the middle of the screen. The grid turns to its page. */
  placeOf(record: GridRecord): Point | undefined;
  /** What a finger would lift there, from the grid or the field. */
  pieceAt(at: Point): GridRecord | MapRecord | undefined;
  /** A piece that was elsewhere flies back from a point of the screen. */
  welcomeBack(record: GridRecord, from: Point): void;
  /** Merges a pair on each tab, the one on the tab shown before the player's eyes. */
  mergePairs(): void;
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
  readonly rainbowing: boolean;
  addBoxLick: boolean;
  init(): void;
  btnEvent(event: unknown, page: PageIndex): void;
  setAddNum(): void;
  setAddCd(): void;
  clsAddSchedule(): void;
  startAddSchedule(): void;
  startFrameProgress(): void;
  restartFrameProgress(): void;
  /** Spends a charge on a cannon; on the battle page the button answers. */
  autoAddBox(source?: 'auto', silent?: boolean): void;
  /** Shows the rainbow gauge as its record stands. */
  drawGauge(): void;
  /** With a full grid it would bring nothing: the player hears why, and the gauge stays full. */
  startRainbowTIme(): void;
  /** Starts it without being asked, once the gauge is full and nothing is in the way. */
  autoRainbow(): void;
  hideRainbow(): void;
}

/** The battlefield on the page. */
/** Somebody's battlefield as it looks. */
export interface ShownField {
  mapIndex: number;
  /** The shortest ones where absent. */
  roads?: RoadRecord;
  pieces: readonly (Cell & PieceLook)[];
  skins: Readonly<Record<SkinKind, number>>;
}

export interface BoxsMapApi {
  readonly node: Node;
  mapIndex: number;
  readonly WIDTH: 124;
  bestMap(mode?: 'clsAll'): void;
  checkIsNextMap(): void;
  /** Shows the player's own field as the records tell of it. */
  initMap(): void;
  /** Searches the roads anew around what stands on the field. */
  showPath(): void;
  /** Everything that makes cannons stronger calls this after a change. */
  updateStoneOrResearchBuff(): void;
  updateStoneOrResearchBuffById(id: number): void;
  refreshPaoRange(): void;
  getPaoById(serial: number): MapCell | undefined;
  refreshPaoBydId(serial: number): void;
  getHighestDamage(): BigNum;
  /** What a cannon can do: as it fights now on its cell of the field, else as it would there. */
  getPaoStats(cannon: PlacedPiece): PaoStats;
  /** Takes the rings of orbs off all cannons, or gives them back. */
  clsFQ(): void;
  resetFQ(): void;
  /** Fights along, at home and wherever pets may come. */
  pet: BattlePet | undefined;

  /** Any battlefield, still and to scale; its origin is the middle. */
  pictureOf(field: ShownField): Node;

  /* For whoever drags pieces. The records are the caller's to change: these calls change what stands and shows. */

  /** The cell under a point; starts, ends and stones only if asked for. */
  getBoxByPos(at: Point, includeBlocked?: boolean): MapCell | undefined;
  /** The middle of a cell. */
  getPosByColRow(x: number, y: number): Point;
  /** Whether every road still reaches the end with one cell taken and another given free. */
  checkRoad(taken: Cell, freed?: Cell): boolean;
  /**
   * Lifts a cell's piece into a layer, where it stands on the screen, and gives its picture to be moved about. The
   * cannon rests until one of the calls below ends that.
   */
  figerMove(cell: MapCell, layer: Node): Node;
  /** The lifted piece flies back to its cell. */
  figerReturn(cell: MapCell, landed?: () => void): void;
  /** Puts a piece on a cell in place of what stood there, and it pops up; from a point it comes gliding. */
  setPao(cell: MapCell, piece: FieldPiece, from?: Point): boolean;
  /** A merge: the cell's piece turns into the grown one amid light and stars, and fights on when they are gone. */
  lvUp(cell: MapCell, grown: FieldPiece): void;
  /** Empties a cell at once, also while its piece is lifted. */
  clsPao(cell: MapCell): void;
  /** Empties a cell; its picture flies from there to a point and vanishes. */
  clsOut(cell: MapCell, to: Point, landed?: () => void): void;

  /** Cells that would take a held piece shine, the best most; the other pieces step back. Its own cell stays as it is. */
  setCantCompose(held: FieldPiece, takes: (cell: MapCell) => boolean): void;
  clsCanOrNotCompose(): void;
  /** The mark beneath the finger: green where the piece may stand, red where not. There is one at a time. */
  showCanPut(cell: MapCell, free: boolean): void;
  hideCanPut(): void;
  /** How far a cannon of this kind reaches, drawn around a point; nothing for towers. */
  showRange(piece: FieldPiece, at: Point): void;
  hideRange(): void;
}

/** A boost or an automatic mode. */
export interface RunApi {
  readonly on: boolean;
  /** In seconds, infinite for one without end. */
  readonly left: number;
  /** What is left of the present run, 0 to 1. */
  readonly share: number;
  /** How strong it is: double speed of level 2 is triple. */
  level: number;
  /** Starts it, or makes it longer; then it keeps its level. */
  add(seconds: number, level?: number): void;
  stop(): void;
  /** So many seconds have gone by. */
  step(seconds: number): void;
}

export type RunName = 'doubleDamage' | 'doubleSpeed' | 'addTimeReduce' | 'autoAdd' | 'autoCompose';
export type RunsApi = Readonly<Record<RunName, RunApi>>;

/** What a cannon can do; the interval in steps, the range in cells. */
export type PaoStats = Pick<MapCell, 'interval' | 'range_ge' | 'critRate' | 'critical' | 'mingzhong' | 'chuantou'> & {
  damage: BigNum;
};

/** A piece as its record tells of it. */
export type FieldPiece = Pick<MapRecord, 'type' | 'lv' | 'd'>;
/** One that stands on the field says where. */
export type PlacedPiece = FieldPiece & Partial<Cell>;

/** What waves wait for: the player's return to the battle page, or a window that tells what a stage has brought. */
export type Hold = 'page' | 'unlock' | 'getBossGift';

/** The waves on the page. */
export interface MonstersApi {
  readonly node: Node;
  /** Something holds the next wave: the end of the running one doesn't bring it. */
  readonly pauseStage: boolean;
  hold(reason: Hold): void;
  /** When nothing else holds it, the next wave comes. */
  letGo(reason: Hold): void;
  time: number;
  readonly headTime: number;
  readonly monsterCount: number;
  readonly monstersJs: readonly Monster[];
  /** The stage's wave, from its beginning. */
  setStageMonsterList(): void;
  clsAll(): void;
  clsMonsters(): void;
  /** Tower cuts of hit points have changed. */
  setTalouBuff(): void;
  /**
   * The whole battle moves on by a tick with so many steps: pet, cannons, monsters and shots, in their fixed order.
   * The frame driver calls it once a tick with 1 + `doubleSpeed`, and not at all during a match.
   */
  updateDo(steps: number): void;
}

export interface BulletsApi {
  /** Everything that flies, orbs too. */
  clsBullets(): void;
}

/** By tab: lights, shadows, gods and demons. */
export type FightGrid = Partial<Record<1 | 2 | 4, GridRecord[]>>;

export interface FightPlan extends FightMap {
  /** The cannons that the board offers. It is asked when it is clear who stands on the map. */
  grid(): FightGrid;
}

/** What stands on the battle page in place of its own parts while a special fight borrows it. It is destroyed afterwards. */
export interface FightFrame {
  /** Hangs on the upper edge. */
  head: Node;
  /** Stands on the lower edge. */
  foot: Node;
  /** Lies above the board. */
  note?: Node;
}

/**
 * Special fights: Fun Challenge, trial tower and demon king. Their maps take the place of the player's own field, which
 * `leave` brings back as it was.
 */
export interface FightsApi {
  /** The fight whose map is open, with its clock. */
  readonly now: Readonly<Fight> | undefined;
  /** Hit points of a plain monster of a stage, as a trial's wave would bring it. */
  hpAt(stage: number): BigNum;
  /** Opens the map. The player may place cannons; nobody comes yet. */
  open(plan: FightPlan): void;
  /** Sends the wave. The map is still open when the fight has ended, and another one may start. */
  start(wave: FightWave, ended: (result: FightResult) => void): void;
  /** A fight that still runs ends without a result. */
  leave(): void;
}

export interface StageActApi {
  stageUp(): void;
  stageDown(): void;
  goBestStage(): void;
  setStage(): void;
  /** The banner that slides across the field; `showStageTip` of `game` hands on to it. */
  showTip(text: string, boss: boolean): void;
  clsTip(): void;
}
