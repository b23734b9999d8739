import { resManager } from '../../core/resManager.ts';
import { matchGround } from '../../data/matches.ts';
import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { CellPieceView, type PieceCell } from '../../ui/field/cellPieceView.ts';
import { cellCentre, Ground, type GroundLook } from '../../ui/field/ground.ts';
import { type MonsterField, MonsterLayer } from '../../ui/field/monsterLayer.ts';
import { ShotLayer } from '../../ui/field/shotLayer.ts';
import { shakeField } from '../../ui/shakeField.ts';
import { CELL_SIZE, type Cell } from '../core/cell.ts';
import { ARRIVE_TIME, SCALE } from '../core/constants.ts';
import { dropOn } from '../core/grid.ts';
import type { Monster } from '../core/monster.ts';
import type { Portal, Side } from '../core/side.ts';
import { groundLook, palaceGate } from '../ground.ts';
import { improves } from './aim.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
const WHITE = 0xffffff;
/** Width of the grid in field units. */
export const FIELD_WIDTH = 620;
/** Height at which a dragged cannon floats above its target cell. */
const DRAGGED_HEIGHT = 30;
const SHOT_FIELD = { layout: matchGround, cellSize: CELL_SIZE, scale: SCALE };

/** Adapts a cell of the match to `CellPieceView`, the view that the main battlefield uses, too. */
class CellAdapter implements PieceCell {
  readonly cell: Cell;
  readonly star = 0;
  readonly d = undefined;
  readonly isTalou = false;

  constructor(cell: Cell) {
    this.cell = cell;
  }

  get type(): PieceCell['type'] {
    return this.cell.cannon?.type ?? -1;
  }
  get lv(): number {
    return this.cell.cannon?.lv ?? -1;
  }
  get id(): number {
    return this.cell.cannon?.id ?? 0;
  }
  get gun(): unknown {
    return this.cell.cannon;
  }
  /** Merge level of a turtle, or number of tigers that the cannon has absorbed. */
  get growth(): number {
    const { cannon } = this.cell;
    return cannon ? cannon.turtles || cannon.tigers : 0;
  }
  get moving(): boolean {
    return this.cell.cannon?.dragged ?? false;
  }
  get isPao(): boolean {
    return this.cell.cannon !== undefined;
  }
  get aim(): number {
    return this.cell.cannon?.angle ?? 0;
  }
  get holdTime(): number {
    return this.cell.cannon?.holdTime ?? 0;
  }
}

/** Displays one player's field at its own size: the grid is 620 wide. The parent node scales it. */
export class MatchField extends Node {
  readonly side: Side;
  readonly ground: Ground;
  readonly #pieceViews: readonly CellPieceView<CellAdapter>[];
  readonly #targetMark = new Sprite('put', 'put');
  readonly #range = new Sprite('range', 'range');
  readonly #monsters = new MonsterLayer<Monster>('monsters');
  readonly #shots = new ShotLayer('bullet', 'lightning', 'trap');
  readonly #monsterField: MonsterField<Monster>;
  readonly #look: GroundLook;
  readonly #palace: Sprite;
  /** The latest portal that has been animated. */
  #lastPortal: Portal | undefined;
  /** Top layer, for the dragged cannon. */
  readonly #topLayer = new Node('hand');
  #draggedView: CellPieceView<CellAdapter> | undefined;
  #draggedPicture: Node | undefined;
  #isDefeated = false;

  constructor(side: Side, plateNode: Node) {
    super('matchField');
    this.width = FIELD_WIDTH;
    this.height = FIELD_WIDTH;
    this.side = side;
    const look = groundLook(side.grid.road);
    this.#look = look;
    const floor = this.add(new Node('floor'));
    floor.scale = SCALE;
    // The pictures of the other player's skins may still be loading.
    this.ground = floor.add(new Ground(plateNode, (kind) => (resManager.bundles.skins ? side.entry.pf[kind] : 0)));
    this.ground.draw(look);
    this.#palace = floor.add(palaceGate());
    floor.add(this.#targetMark);
    floor.add(this.#range);
    this.#targetMark.active = false;
    this.#range.active = false;
    const pieces = floor.add(new Node('pieces'));
    this.#pieceViews = side.grid.cells.map((cell) => {
      const view = new CellPieceView<CellAdapter>(pieces);
      view.assignCell(new CellAdapter(cell), cellCentre(look, cell), 1);
      return view;
    });
    this.add(this.#monsters);
    this.add(this.#shots);
    this.add(this.#topLayer);
    // Their content changes all the time, so keep them apart from the rest of the screen.
    for (const busy of [this.#monsters, this.#shots]) busy.useRenderGroup();
    this.#monsters.onBossLanded = () => shakeField(this);
    this.#monsterField = {
      monsters: side.monsters,
      scale: SCALE,
      cellSize: CELL_SIZE,
      bossScale: 1,
      escapeProgress: ({ time }) => time / ARRIVE_TIME,
    };
  }

  #pieceViewOf(cell: Cell): CellPieceView<CellAdapter> {
    return this.#pieceViews[cell.y * matchGround.col + cell.x];
  }

  /** Called once per tick, regardless of the number of frames applied. */
  draw(): void {
    if (this.ground.skinsChanged) this.ground.draw(this.#look);
    this.#animatePortal();
    this.ground.turnPortals();
    this.#drawDragged();
    for (const view of this.#pieceViews) view.draw();
    this.#monsters.draw(this.#monsterField);
    this.#shots.draw(this.side.shots.list, SHOT_FIELD);
  }

  #animatePortal(): void {
    const portal = this.side.portals.at(-1);
    if (!portal || portal === this.#lastPortal) return;
    this.#lastPortal = portal;
    this.ground.announceMonster(1, portal.data.boss);
  }

  /* Dragged cannon. Its position comes from the frames, so both players see it */

  #drawDragged(): void {
    const { heldCell, finger } = this.side.grid;
    const cannon = heldCell?.cannon;
    if (!heldCell || !cannon?.dragged || this.#isDefeated) {
      if (this.#draggedView) this.#putDown(this.#draggedView);
      return;
    }
    const view = this.#pieceViewOf(heldCell);
    if (this.#draggedView !== view) {
      if (this.#draggedView) this.#putDown(this.#draggedView);
      this.#draggedView = view;
      this.#draggedPicture = view.lift(this.#topLayer);
      this.#highlightTargets(heldCell);
    }
    const picture = this.#draggedPicture!;
    picture.x += (finger[0] - picture.x) * 0.5;
    picture.y += (finger[1] + DRAGGED_HEIGHT - picture.y) * 0.5;
    const below = this.side.grid.cellAt(finger[0], finger[1]);
    const fits = below === heldCell || (below !== undefined && dropOn(cannon, below) !== 'none');
    this.showRange(below && { x: below.gridX, y: below.gridY }, cannon.range);
    this.#range.tint = fits ? WHITE : RED;
    this.showTarget(below, fits);
  }

  #putDown(dragged: CellPieceView<CellAdapter>): void {
    this.#draggedView = undefined;
    dragged.settle();
    for (const view of this.#pieceViews) view.mark = 'normal';
    this.showRange(undefined, 0);
    this.showTarget(undefined, false);
  }

  /** Highlights the cannons that the dragged one would merge with or strengthen. */
  #highlightTargets(held: Cell): void {
    for (const view of this.#pieceViews) {
      const { cell } = view.cell;
      if (!cell.cannon || cell === held) continue;
      view.mark = improves(held.cannon!, cell) ? 'lit' : 'dark';
    }
  }

  /** Shows a range circle around a position. The radius is in field units. */
  showRange(at: Point | undefined, radius: number): void {
    this.#range.active = at !== undefined;
    if (!at) return;
    this.#range.place(at.x, at.y);
    this.#range.width = (2 * radius) / SCALE;
    this.#range.height = (2 * radius) / SCALE;
  }

  /** Marks the cell where something would be placed: green if it is allowed, red if not. */
  showTarget(cell: Cell | undefined, allowed: boolean): void {
    this.#targetMark.active = cell !== undefined;
    if (!cell) return;
    this.#targetMark.place(cell.gridX, cell.gridY);
    this.#targetMark.tint = allowed ? GREEN : RED;
  }

  /* Events of this side */

  showShot(cell: Cell): void {
    this.#pieceViewOf(cell).fired();
  }

  showHit(monster: Monster, force: number): void {
    this.#monsters.hurt(monster, force);
  }

  showDeath(monster: Monster): void {
    this.#monsters.died(monster);
  }

  /** Plays the impact of a monster on the palace. */
  shakePalace(): void {
    const palace = this.#palace;
    stopTweens(palace);
    tween(palace).to(0.06, { scaleX: 1.25, scaleY: 0.7 }).to(0.3, { scaleX: 1, scaleY: 1 }, 'backOut').start();
  }

  /** Shows that this side has lost. */
  showDefeat(): void {
    this.#isDefeated = true;
    const { x, y } = matchGround.end;
    this.#palace.picture = 'ruin';
    this.flash(this.side.grid.columns[x][y]);
    this.shakePalace();
    shakeField(this);
  }

  /** Lights up a cell whose cannon has changed or become stronger. */
  flash(cell: Cell): void {
    const light = this.#topLayer.add(new Sprite('fx/flash'));
    light.place(cell.px, cell.py);
    light.scale = 0.4;
    tween(light)
      .to(0.3, { scale: 1.2, opacity: 0 }, 'quadOut')
      .call(() => light.destroy())
      .start();
  }

  /** Converts a screen position to field units, with two decimals as in the frames. */
  toField(world: Point): Point {
    const { x, y } = this.fromWorld(world);
    return { x: Math.round(100 * x) / 100, y: Math.round(100 * y) / 100 };
  }
}
