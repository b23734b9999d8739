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
import type { PieceLook } from '../ui/pieceView.ts';
import type { Currency } from '../ui/purse.ts';
import type { PageIndex } from './shell.ts';
import type { OpenWindows } from './windows.ts';

/**
 * A position on the battle page, relative to the centre of the screen, like touch positions. Copy a point that is
 * passed to you before you keep it.
 */
interface Point {
  x: number;
  y: number;
}

/** How granted rewards fly to where they are kept. */
export interface FlightOptions {
  from?: Point;
  /** The counters already show the new amounts. */
  shown?: true;
  /** Suppresses the message about items in the bag, because the caller shows its own. */
  noMessage?: true;
  /** Called when everything has arrived. */
  landed?(): void;
}

/** Tabs of the forge. */
export type ForgeTab = 'reforge' | 'recycle' | 'towers';

/** A piece in the merge grid, with its original record. */
export interface ListedPiece {
  type: PieceType;
  record: GridRecord;
}

/** The forge, as the battle page and the merge grid see it. A piece in its slot remains in the grid's lists. */
export interface ForgeApi {
  readonly node: Node;
  readonly tab: ForgeTab;
  readonly slot: ListedPiece | undefined;
  /** An animation is running, or the player is dragging the piece out of the slot. */
  readonly busy: boolean;
  /** Returns whether a piece that is dropped at this point goes into the slot. */
  isOver(at: Point): boolean;
  /** Highlights the slot while a held piece is over it. */
  highlight(on: boolean): void;
  /** Puts a piece into the slot, in place of the previous one. */
  put(piece: ListedPiece): void;
  /** Called after the page has shown the forge, and before the page hides it. */
  enter(): void;
  leave(): void;
}

/** The battle page: drives the battle, shows counters and flying rewards, and holds flags that other features read. */
export interface GameApi extends OpenWindows {
  readonly node: Node;
  /** Returns the additional battle steps per tick, usually from the speed boost. */
  get doubleSpeed(): number;
  /** Sets the pace of a special fight; `undefined` returns to that of the boost. */
  set doubleSpeed(pace: number | undefined);
  readonly doubleDamage: boolean;
  /** The red flash after a defeat is on the screen. */
  gameOver: boolean;
  /** The formation editor is open. */
  editing: boolean;
  /** The forge is open. */
  paoChanging: boolean;
  /** The forge while it is open. */
  forge?: ForgeApi;
  /** Cannons or towers of a reward are flying to the merge grid. */
  gifting: boolean;
  /** A button is waiting for a video to end. The player can't leave the battle page meanwhile. */
  key: boolean;
  /** A trial is being skipped: it runs at full speed without sounds and damage numbers. */
  tiaoguo: boolean;

  /**
   * Pieces in the merge grid in a trial (`sltBoxs`) or a Fun Challenge (`tiaozhanBox`), and those on the map. Set by
   * `fights`.
   */
  sltBoxs?: FightGrid;
  tiaozhanBox?: FightGrid;
  mapBoxData?: MapRecord[];
  /** The fight of a trial is running. */
  sltStart?: boolean;
  /** The player has switched off the damage numbers in trials. */
  sltDamageHide?: boolean;

  /**
   * Adds gold for a kill and lets it fly to its counter. With the kind "sdtg", adds nothing and lets a gift fly to the
   * bag instead.
   */
  addMoney(amount: BigNum, from: Point, kind?: 0 | 'sdtg'): void;
  /** Lets rewards that were already granted fly to their counters, the bag or the merge grid. */
  getGiftAct(gains: readonly Gain[], options?: FlightOptions): void;
  /**
   * Hides granted amounts from the counters until the returned function is called, because they will fly there first.
   */
  hideUntilLanded(gains: readonly Gain[]): () => void;
  /** Returns the amount that the player owns, but that the counters don't show yet. */
  inFlight(currency: Currency): BigNum | undefined;
  /**
   * Returns whether a kind of cannon is new to the player. If so, records it and queues the window that presents it.
   * `from` is the level of the two cannons that were merged into it.
   */
  checkIsNewPao(type: 1 | 2, level: number, from?: number): boolean;
  getPaoById(serial: number): GridRecord | MapRecord | undefined;
  removePaoById(serial: number): boolean;
  /**
   * Shows a flying number on the battle page or on `parent`: damage, or with `isGain` an amount that rises towards its
   * counter. With `mapScaled` it has the scale of the field and stays inside it.
   */
  showHitTip(
    text: string,
    at: Point,
    colour?: number,
    crit?: boolean,
    isGain?: boolean,
    parent?: { node: Node },
    mapScaled?: boolean,
  ): void;
  showDieRed(): void;
  /**
   * Shows what a piece can do; for one on the field, with its current values. If `record` is given, the card closes
   * when that piece changes or disappears.
   */
  showPaoDetails(piece: PlacedPiece, record?: GridRecord): void;
  hidePaoDetails(): void;
  /** Opens the formation editor, unless something is in the way. */
  editMap(): void;
  /** Shows a special fight on the battle page, and turns to that page if necessary. `fights` then starts the wave. */
  openFight(plan: FightPlan, frame: FightFrame): void;
  /**
   * Ends the special fight, restores the page and returns the player to where they came from. Extra calls do nothing.
   */
  closeFight(): void;
  /** Shows or hides the merge grid, which isn't needed while the wave of a trial runs. */
  showBoard(shown: boolean): void;
  /** Opens the forge, unless something is in the way. `make` is only called the first time. */
  openForge(make: () => ForgeApi): void;
  /** Closes the forge, unless it is busy. */
  closeForge(): void;
  /** Closes the side menu; with "turnPage", without an animation. */
  leftWindowIn(sound?: 'noMusic', mode?: 'turnPage'): void;
  /** Opens the side menu. */
  leftWindowOut(sound?: 'noMusic'): void;
  /** Shows the buttons of all unlocked features. */
  setLock(): void;
  updateCreazy(now?: number, midnight?: number, first?: boolean): void;
  /** Returns the state that the player has reached by watching many videos: 1 half-crazy, 2 crazy. */
  getCreazyType(): 0 | 1 | 2;
}

/** Tabs of the merge grid: 1 light cannons, 2 shadow cannons, 3 towers, 4 gods and demons. */
export type BoardTab = 1 | 2 | 3 | 4;

/** The merge grid. */
export interface ComposeBoxsApi {
  readonly node: Node;
  nowTypeIndex: BoardTab;
  /** The piece that the player drags, from the merge grid or from the field. */
  readonly selectBox: ListedPiece | undefined;
  /** A dropped piece is still flying back. */
  acting: boolean;

  /** Builds a cannon, which costs a charge unless it is free. Returns false if that isn't possible. */
  addBoxBtn(free?: boolean, source?: 'auto'): boolean;
  /**
   * Adds a certain piece; with `noLimit`, also to a full grid. With `silent`, it is shown later, when its picture has
   * flown there.
   */
  addBox(
    type: PieceType,
    level: number,
    detail?: PieceDetail | number | string,
    noLimit?: boolean,
    silent?: boolean,
  ): boolean | undefined;
  /** Opens a tab, like a tap on it. With `silent`, an open card or menu stays open. */
  shiftBoxsType(tab: BoardTab, silent?: boolean): void;
  /** Updates the current tab after other code has changed the lists. A held piece stays in the hand. */
  redraw(): void;
  updateSwitchLb(): void;
  updateHaveBoxType(tab: BoardTab): void;
  checkCanAdd(): boolean;
  /** Tells the player that the grid is full, and switches to the full tab. */
  showFull(): void;
  /** Sorts the pieces, like a tap on the sort button. */
  sortBtn(): void;
  /** Centres of the four tabs, relative to the centre of the page. Pieces for a hidden tab fly there. */
  readonly typeTogglePos: readonly Point[];
  /** Lets a held piece fly back. */
  clsSelect(): void;
  /** The current tab is empty. */
  readonly isEmpty: boolean;
  /** Shows the lists from their first page on, after other lists have come into use. */
  showLists(): void;
  /** Returns where a piece is shown, relative to the centre of the screen. If necessary, the grid turns to its page. */
  placeOf(record: GridRecord): Point | undefined;
  /** Returns the piece that a finger would lift at this point, from the grid or the field. */
  pieceAt(at: Point): GridRecord | MapRecord | undefined;
  /** Lets a piece fly back to its cell from a point of the screen, for example from the forge. */
  flyPieceBack(record: GridRecord, from: Point): void;
  /** Merges one pair on each tab. Only the merge on the current tab is visible. */
  mergePairs(): void;
  restartFrameProgress(): void;
  startFrameProgress(): void;
}

/** The bottom bar: page buttons, building charges and rainbow time. */
export interface BottomApi {
  readonly node: Node;
  nowPage: PageIndex;
  loaded: boolean;
  readonly rainbowing: boolean;
  /** The build button ignores taps. */
  addBoxLick: boolean;
  init(): void;
  /**
   * Opens a page, like a tap on its button. The button of the open battle page builds a cannon. Special fights pass
   * `home`, which turns the page even while a popup or a video is pending.
   */
  btnEvent(event: 'home' | undefined, page: PageIndex): void;
  setAddNum(): void;
  setAddCd(): void;
  clsAddSchedule(): void;
  startAddSchedule(): void;
  startFrameProgress(): void;
  restartFrameProgress(): void;
  /** Spends a charge to build a cannon. On the battle page, the build button shows the result. */
  autoAddBox(source?: 'auto', silent?: boolean): void;
  /** Updates the rainbow gauge from its record. */
  drawGauge(): void;
  /** Starts rainbow time. If the merge grid is full, it only tells the player so, and the gauge stays full. */
  startRainbowTIme(): void;
  /** Starts rainbow time without a tap, if the gauge is full and nothing is in the way. */
  autoRainbow(): void;
  hideRainbow(): void;
}

/** How a battlefield looks, for example another player's. */
export interface ShownField {
  mapIndex: number;
  /** The shortest roads by default. */
  roads?: RoadRecord;
  pieces: readonly (Cell & PieceLook)[];
  skins: Readonly<Record<SkinKind, number>>;
}

/** The battlefield on the battle page. */
export interface BoxsMapApi {
  readonly node: Node;
  mapIndex: number;
  readonly WIDTH: 124;
  bestMap(mode?: 'clsAll'): void;
  checkIsNextMap(): void;
  /** Shows the player's own field as it is saved. */
  initMap(): void;
  /** Calculates the roads again, around the pieces on the field. */
  showPath(): void;
  /** Updates all cannons. Call this after a change of anything that makes cannons stronger. */
  updateStoneOrResearchBuff(): void;
  updateStoneOrResearchBuffById(id: number): void;
  refreshPaoRange(): void;
  getPaoById(serial: number): MapCell | undefined;
  refreshPaoBydId(serial: number): void;
  getHighestDamage(): BigNum;
  /** Returns what a cannon can do: its current values if it stands on the field, or those that it would have there. */
  getPaoStats(cannon: PlacedPiece): PaoStats;
  /** Restores the orbs of all cannons, after all shots were removed from the field. */
  resetFQ(): void;
  /** The pet that joins the battle, at home and in fights that allow pets. */
  pet: BattlePet | undefined;

  /** Returns a picture of any battlefield, without monsters and shots. Its origin is the centre. */
  createPicture(field: ShownField): Node;

  /* For dragging pieces. These calls change only the field and what it shows; the caller changes the records. */

  /** Returns the cell at a point. Start, end and blocked cells are only found with `includeBlocked`. */
  getBoxByPos(at: Point, includeBlocked?: boolean): MapCell | undefined;
  /** Returns the centre of a cell. */
  getPosByColRow(x: number, y: number): Point;
  /** Returns whether every road still reaches its end if one cell is taken and another one becomes free. */
  checkRoad(taken: Cell, freed?: Cell): boolean;
  /**
   * Lifts the piece of a cell into a layer, at the same place on the screen, and returns its picture, which the caller
   * moves. The cannon doesn't fire until one of the following calls ends this.
   */
  figerMove(cell: MapCell, layer: Node): Node;
  /** Lets the lifted piece fly back to its cell. */
  figerReturn(cell: MapCell, landed?: () => void): void;
  /** Puts a piece on a cell, in place of the previous one. It glides there from `from`, or else pops up. */
  setPao(cell: MapCell, piece: FieldPiece, from?: Point): boolean;
  /** Merges: the piece of the cell turns into the stronger one with an effect, and fires again when that is over. */
  lvUp(cell: MapCell, grown: FieldPiece): void;
  /** Empties a cell at once, even while its piece is lifted. */
  clsPao(cell: MapCell): void;

  /**
   * Highlights the cells that accept a held piece, the best ones most, and dims the other pieces. The cell of the held
   * piece doesn't change.
   */
  setCantCompose(held: FieldPiece, takes: (cell: MapCell) => boolean): void;
  clsCanOrNotCompose(): void;
  /**
   * Marks the cell under the finger: green if the piece can stand there, red if not. Only one cell is marked at a time.
   */
  showCanPut(cell: MapCell, free: boolean): void;
  hideCanPut(): void;
  /** Draws the range of a cannon around a point. Towers have none. */
  showRange(piece: FieldPiece, at: Point): void;
  hideRange(): void;
}

/** A boost or an automatic mode that runs for some time. */
export interface RunApi {
  readonly on: boolean;
  /** Remaining seconds; infinite if it doesn't end. */
  readonly left: number;
  /** Remaining share of the current run, from 0 to 1. */
  readonly share: number;
  /** Strength: double speed of level 2 is triple speed. */
  level: number;
  /** Starts the run or extends it. If it is extended, it keeps its level. */
  add(seconds: number, level?: number): void;
  stop(): void;
  /** Lets some seconds pass. */
  step(seconds: number): void;
}

type RunName = 'doubleDamage' | 'doubleSpeed' | 'addTimeReduce' | 'autoAdd' | 'autoCompose';
export type RunsApi = Readonly<Record<RunName, RunApi>>;

/** What a cannon can do. `interval` is in battle steps, `range_ge` in cells. */
export type PaoStats = Pick<MapCell, 'interval' | 'range_ge' | 'critRate' | 'critical' | 'mingzhong' | 'chuantou'> & {
  damage: BigNum;
};

/** A piece as it is stored in its record. */
export type FieldPiece = Pick<MapRecord, 'type' | 'lv' | 'd'>;
/** A piece with its position, if it stands on the field. */
export type PlacedPiece = FieldPiece & Partial<Cell>;

/** What delays the next wave: the player is on another page, or hasn't closed a window about the last stage yet. */
export type WaveDelay = 'page' | 'unlock' | 'getBossGift';

/** The waves of monsters on the battle page. */
export interface MonstersApi {
  readonly node: Node;
  /** Something delays the next wave, so it won't start when the current one ends. */
  readonly pauseStage: boolean;
  delayWave(reason: WaveDelay): void;
  /** Removes a reason for the delay. The next wave starts if there is no other. */
  endDelay(reason: WaveDelay): void;
  /** Battle steps that the wave has run. It is set back each time monsters are released. */
  time: number;
  /** Battle steps before the first monsters of a wave. */
  readonly headTime: number;
  readonly monsterCount: number;
  readonly monstersJs: readonly Monster[];
  /** Starts the wave of the current stage from its beginning. */
  setStageMonsterList(): void;
  /** Removes all monsters. If the wave hasn't ended, it starts again. */
  clsAll(): void;
  /** Updates the monsters' hit points after the reduction by towers has changed. */
  setTalouBuff(): void;
  /**
   * Runs a tick of the whole battle with so many steps: pet, cannons, monsters and shots, in their fixed order. The
   * battle page calls it once per tick with 1 + `doubleSpeed`, but not during a match.
   */
  updateDo(steps: number): void;
}

export interface BulletsApi {
  /** Removes all shots, and orbs too. */
  clsBullets(): void;
}

/** Cannons in the merge grid by tab: 1 light, 2 shadow, 4 gods and demons. */
export type FightGrid = Partial<Record<1 | 2 | 4, GridRecord[]>>;

export interface FightPlan extends FightMap {
  /** Returns the cannons in the merge grid. Called after pieces that don't fit on the map have left `pieces`. */
  grid(): FightGrid;
}

/** Parts that replace those of the battle page during a special fight. They are destroyed afterwards. */
export interface FightFrame {
  /** Placed at the top of the screen. */
  head: Node;
  /** Placed at the bottom of the screen. */
  foot: Node;
  /** Placed above the merge grid. */
  note?: Node;
}

/**
 * Special fights: Fun Challenge, trial tower and demon king. Their maps replace the player's own field, which `leave`
 * restores.
 */
export interface FightsApi {
  /** The fight whose map is open, including its clock. */
  readonly now: Readonly<Fight> | undefined;
  /** Returns the hit points of an ordinary monster of a stage in a trial. */
  monsterHp(stage: number): BigNum;
  /** Opens the map. The player can place cannons, but there are no monsters yet. */
  open(plan: FightPlan): void;
  /** Starts the wave. After the fight the map stays open, and another fight can start. */
  start(wave: FightWave, ended: (result: FightResult) => void): void;
  /** Closes the map. A fight that is still running ends without a result. */
  leave(): void;
}

/** The player's current stage, and the banner that announces it. */
export interface StageActApi {
  stageUp(): void;
  stageDown(): void;
  goBestStage(): void;
  setStage(): void;
  /** Shows the banner that slides across the field. */
  showTip(text: string, boss: boolean): void;
  clsTip(): void;
}
