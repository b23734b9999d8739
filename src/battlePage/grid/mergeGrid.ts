import type { BoardTab, ComposeBoxsApi, ListedPiece } from '../../contracts/battlePage.ts';
import { getStarPaoResult } from '../../core/cannonRules.ts';
import { random } from '../../core/chance.ts';
import { checkConnect } from '../../core/connection.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { GridRecord, PieceDetail, PieceType } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { BOARD_TEXT, MODES } from '../../data/mergeGrid.ts';
import { PAGE } from '../../data/pages.ts';
import type { Cancel } from '../../engine/clock.ts';
import { Component } from '../../engine/component.ts';
import type { Point } from '../../engine/node.ts';
import {
  bottom,
  boxsMap,
  fights,
  GameAudio,
  Global,
  Guide,
  game,
  Main,
  PlayerInfo,
  publish,
} from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { isAutomationAllowed, pauseOf } from '../auto/pauses.ts';
import type { BattlePage } from '../battlePage.ts';
import type { FormationEditor } from '../modes/formationEditor.ts';
import { type Board, currentBoard, type Piece, tabOf } from '../rules/board.ts';
import { addPiece, build } from '../rules/building.ts';
import { type DropContext, drop } from '../rules/dropping.ts';
import type { Merged } from '../rules/merging.ts';
import { sortGrid } from '../rules/sorting.ts';
import { checkCanAdd, isTabFull, piecesOnTab, repairGrid, tabLock } from '../rules/tabs.ts';
import { Drag, type DraggedPiece, flyBack, type Spot } from './drag.ts';
import { type GridViews, showDrop } from './dropAnimation.ts';
import { FreeMerge } from './freeMerge.ts';
import { GridTabs } from './gridTabs.ts';
import { GridView } from './gridView.ts';
import { MergePitch } from './mergePitch.ts';
import { TabFlights } from './tabFlights.ts';

/** Time after which a received piece appears in the grid in any case, in seconds. */
const MAX_DELAY = 3;

const ALL_TABS: readonly BoardTab[] = [1, 2, 3, 4];

/** Returns the point where new cannons appear, behind the build button. */
const buildButtonTop = (): Point => ({ x: 0, y: 200 - Main.node.height / 2 });

/** The merge grid, with all pieces that aren't on the field: builds, merges and sorts them, and handles touches. */
export class MergeGrid extends Component implements ComposeBoxsApi {
  nowTypeIndex: BoardTab = 1;
  readonly #page: BattlePage;
  readonly #editor: FormationEditor;
  readonly #views: GridViews;
  readonly #drag: Drag;
  readonly #freeMerge: FreeMerge;
  readonly #pitch = new MergePitch();
  #cancelLateUpdate: Cancel = () => {};
  /** New star cannons have serial numbers whose counter hasn't been saved yet. */
  #hasNewSerials = false;
  /** Best stage when the tabs and the free merge were last updated. */
  #lastBestStage = -1;

  readonly context: DropContext = {
    random,
    nextSerial: () => {
      this.#hasNewSerials = true;
      return ++PlayerInfo.userData.NV;
    },
    drawStar: (type) => getStarPaoResult(type),
    offline: () => checkConnect(),
    keepsRoadsOpen: (taken, freed) => boxsMap.checkRoad(taken, freed),
  };

  constructor(page: BattlePage, editor: FormationEditor) {
    super();
    const layer = page.flyNode;
    this.#page = page;
    this.#editor = editor;
    this.#views = {
      grid: page.composeTable.add(new GridView()),
      tabs: new GridTabs(page.midUiNode, (tab) => this.shiftBoxsType(tab)),
      layer,
      flights: new TabFlights(layer),
      lights: new MergeLights(),
    };
    this.#drag = new Drag(this.#views.grid, layer, this);
    this.#freeMerge = new FreeMerge(this.#views, this);
  }

  protected override load(): void {
    publish('composeBoxs', this);
    const { page } = this.#page;
    // The page gets every touch that no button has handled, because it may be meant for a piece.
    page.touch = this.#drag;
    page.touchPad = Number.POSITIVE_INFINITY;
    this.#openTab(1);
    this.every(0.1, () => this.#stepFreeMerge());
  }

  protected override update(): void {
    const away = Main.nowIndex !== PAGE.battle && !fights.now;
    if (this.#drag.dragged && (away || Main.acting)) this.clsSelect();
    this.#drag.step();
    const { bestStage } = PlayerInfo.userData;
    if (bestStage === this.#lastBestStage) return;
    this.#lastBestStage = bestStage;
    this.updateSwitchLb();
    this.startFrameProgress();
  }

  /** Returns the lists of pieces that the current mode uses. */
  board(): Board {
    return currentBoard(game, Global, PlayerInfo.boxData, this.nowTypeIndex);
  }

  /* Tabs */

  #openTab(tab: BoardTab): void {
    this.nowTypeIndex = tab;
    const board = this.board();
    repairGrid(board, this.context.nextSerial);
    this.#views.grid.openTab(piecesOnTab(board));
    this.#views.tabs.mark(tab);
    this.updateSwitchLb();
  }

  shiftBoxsType(tab: BoardTab, silent = false): void {
    if (!silent) game.hidePaoDetails();
    if (this.#drag.dragged || tab === this.nowTypeIndex) return;
    if (!MODES[this.board().mode].tabs.includes(tab)) return;
    const locked = tabLock(this.board(), tab, PlayerInfo.userData.bestStage);
    if (locked) {
      tip(locked);
      return;
    }
    if (!silent) game.leftWindowIn('noMusic');
    this.#openTab(tab);
  }

  get isEmpty(): boolean {
    return this.#views.grid.cells.length === 0;
  }

  showLists(): void {
    this.#drag.stop();
    this.#openTab(this.nowTypeIndex);
  }

  placeOf(record: GridRecord): Point | undefined {
    return this.#views.grid.reveal(record)?.toWorld();
  }

  pieceAt(at: Point): GridRecord | undefined {
    return this.#drag.pieceAt(at)?.record;
  }

  flyPieceBack(record: GridRecord, from: Point): void {
    this.redraw();
    this.#views.grid.cellOf(record)?.flyInFrom(this.#views.layer, from);
  }

  /**
   * Updates the grid after its lists were sorted or changed from outside. Pieces slide to their new places, and the
   * player keeps a dragged piece.
   */
  redraw(): void {
    const board = this.board();
    if (!MODES[board.mode].tabs.includes(this.nowTypeIndex)) {
      this.#drag.stop();
      this.#openTab(1);
      return;
    }
    repairGrid(board, this.context.nextSerial);
    this.#views.grid.show(piecesOnTab(board));
    this.#drag.mark();
    this.updateSwitchLb();
  }

  updateSwitchLb(): void {
    this.#views.tabs.draw(this.board(), PlayerInfo.userData);
  }

  get typeTogglePos(): readonly Point[] {
    return ALL_TABS.map((tab) => this.#views.tabs.placeOf(tab));
  }

  sortBtn(): void {
    const board = this.board();
    if (!MODES[board.mode].automation) return;
    game.hidePaoDetails();
    sortGrid(board);
    this.#save();
    this.redraw();
    game.leftWindowIn('noMusic');
  }

  /* Changes of the lists */

  /** Saves the player's lists, unless the grid shows those of a special fight. */
  #save(savesLists = MODES[this.board().mode].saved): void {
    // Save the counter first: if the second save fails, a serial number is skipped instead of used twice.
    if (this.#hasNewSerials) PlayerInfo.saveUserData('userData');
    this.#hasNewSerials = false;
    if (savesLists) PlayerInfo.saveUserData('boxData');
  }

  updateHaveBoxType(tab: BoardTab): void {
    if (tab === this.nowTypeIndex || game.forge) {
      this.#views.grid.update(piecesOnTab(this.board()));
      this.#drag.mark();
    }
    this.#save();
    this.updateSwitchLb();
  }

  checkCanAdd(): boolean {
    return checkCanAdd(this.#views.tabs.counts, PlayerInfo.userData.bestStage);
  }

  addBoxBtn(free = false, source?: 'auto'): boolean {
    // Nothing can be built during a special fight.
    if (!MODES[this.board().mode].saved) return false;
    const { userData } = PlayerInfo;
    const built = build(this.board(), userData, Global.researchBuff, this.context, free);
    if (built === 'full' && source !== 'auto') this.showFull();
    if (typeof built === 'string') return false;
    addQuestNum('addBoxNum');
    if (!free) {
      bottom.setAddNum();
      bottom.startAddSchedule();
      PlayerInfo.saveUserData('userData');
    }
    game.checkIsNewPao(built.type as 1 | 2, built.record.lv);
    this.#showNewPiece(built);
    // Only cannons that the player has built jump out of the button. The others just pop up.
    if (!free && !source) this.#views.grid.cellOf(built.record)?.jumpFrom(buildButtonTop());
    return true;
  }

  showFull(): void {
    tip(BOARD_TEXT.full);
    const { counts } = this.#views.tabs;
    // The full tab may not be the one that is shown.
    const full = ([1, 2] as const).filter((tab) => isTabFull(counts, tab, PlayerInfo.userData.bestStage));
    if (!full.some((tab) => tab === this.nowTypeIndex)) this.shiftBoxsType(full[0]);
  }

  addBox(
    type: PieceType,
    level: number,
    detail?: PieceDetail | number | string,
    noLimit = false,
    silent = false,
  ): boolean {
    // Received pieces go to the player's own lists, even if the grid shows those of a special fight.
    const board = currentBoard({ editing: false, paoChanging: false }, {}, PlayerInfo.boxData, this.nowTypeIndex);
    const piece = addPiece(board, type, level, detail, this.context.nextSerial, noLimit);
    if (!piece) return false;
    this.#save(true);
    if (MODES[this.board().mode].saved) this.#showNewPiece(piece, silent);
    return true;
  }

  #showNewPiece(piece: Piece, silent = false): void {
    const tab = tabOf(piece);
    if (silent) {
      // The piece appears when its flying picture arrives, or after `MAX_DELAY` seconds.
      this.updateSwitchLb();
      this.#cancelLateUpdate();
      this.#cancelLateUpdate = this.after(MAX_DELAY, () => this.updateHaveBoxType(this.nowTypeIndex));
      return;
    }
    this.updateHaveBoxType(tab);
    if (tab === this.nowTypeIndex) return;
    const { flights, tabs } = this.#views;
    flights.present(piece, buildButtonTop(), tabs.placeOf(tab));
  }

  /* Automatic merges */

  merged(merged: Merged, how?: 'unseen' | 'byHand'): void {
    const { type, lv, from, newStar } = merged;
    const heard = Main.nowIndex === PAGE.battle && !Main.covered && how !== 'unseen';
    if (heard) GameAudio?.playEff('compose', how === 'byHand' ? this.#pitch.next() : 0);
    if (game.editing) this.#editor.merges.push(merged);
    else addQuestNum('composeNum');
    if (newStar) addQuestNum('composeStarPao');
    game.checkIsNewPao(type, lv, from);
    this.updateHaveBoxType(this.nowTypeIndex);
  }

  mergePairs(): void {
    this.#freeMerge.mergeAll();
  }

  startFrameProgress(): void {
    this.#freeMerge.start();
  }

  restartFrameProgress(): void {
    this.#freeMerge.restart();
  }

  #stepFreeMerge(): void {
    this.#freeMerge.enabled = isAutomationAllowed();
    if (!pauseOf('freeMerge')) this.#freeMerge.step();
  }

  /* Touches */

  get selectBox(): ListedPiece | undefined {
    return this.#drag.dragged?.held;
  }

  get acting(): boolean {
    return this.#views.grid.cells.some((cell) => cell.lifted && cell !== this.#drag.dragged?.cell);
  }

  clsSelect(): void {
    this.#drag.stop();
  }

  tapped(piece: Piece): void {
    if (game.forge) {
      game.forge.put(piece);
      return;
    }
    const { type, record } = piece;
    game.showPaoDetails({ type, ...record }, record);
  }

  dropped(dragged: DraggedPiece, spot: Spot | undefined): void {
    if (game.forge || spot?.on === 'forge') {
      if (spot?.on === 'forge' && dragged.from === 'grid' && !game.forge?.busy) {
        dragged.cell.hide();
        game.forge?.put(dragged.held);
      } else flyBack(dragged);
      return;
    }
    const board = this.board();
    if (Guide?.allowsMove(dragged.held.record, spot?.on === 'map' ? spot.cell : spot?.cell?.piece.record) === false) {
      flyBack(dragged);
      return;
    }
    const target = spot?.on === 'grid' ? { on: spot.on, piece: spot.cell?.piece } : spot;
    const outcome = drop(board, dragged.held, target, this.context);
    if (outcome.kind === 'refused') {
      GameAudio?.playEff('refused');
      tip(outcome.text);
    }
    if (!spot || outcome.kind === 'back' || outcome.kind === 'refused') {
      flyBack(dragged);
      return;
    }
    showDrop(this.#views, board, dragged, spot, outcome);
    Guide?.moved();
    if (outcome.kind === 'merge') this.merged(outcome.merged, 'byHand');
    else {
      GameAudio?.playEff('movePut');
      this.updateHaveBoxType(this.nowTypeIndex);
    }
    if (board.mode !== 'editing' || (dragged.from === 'grid' && spot.on === 'grid')) return;
    boxsMap.showPath();
  }
}
