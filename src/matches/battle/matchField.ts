import { resManager } from '../../core/resManager.ts';
import { matchGround } from '../../data/matches.ts';
import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { cellPlace, Ground, type GroundLook } from '../../ui/field/ground.ts';
import { MonsterLayer, type Walked } from '../../ui/field/monsterLayer.ts';
import { Seat, type SeatCell } from '../../ui/field/seat.ts';
import { ShotLayer } from '../../ui/field/shotLayer.ts';
import { tremble } from '../../ui/tremble.ts';
import { CELL_SIZE, type Cell } from '../core/cell.ts';
import { ARRIVE_TIME, SCALE } from '../core/constants.ts';
import { dropOn } from '../core/grid.ts';
import type { Monster } from '../core/monster.ts';
import type { Portal, Side } from '../core/side.ts';
import { groundLook, palaceGate } from '../ground.ts';
import { growsOn } from './aim.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
const WHITE = 0xffffff;
/** Of its grid. */
export const FIELD_WIDTH = 620;
/** A carried cannon floats so far above the cell that it would go to. */
const HOVER = 30;
const BELOW = { layout: matchGround, cellSize: CELL_SIZE, scale: SCALE };

/** A cell of the match as its seat sees it: each cannon that is put down is a new one. */
class SeatOf implements SeatCell {
  readonly cell: Cell;
  readonly star = 0;
  readonly d = undefined;
  readonly isTalou = false;

  constructor(cell: Cell) {
    this.cell = cell;
  }

  get type(): SeatCell['type'] {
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
  /** Turtles that it has merged with, or tigers that it has taken in. */
  get growth(): number {
    const { cannon } = this.cell;
    return cannon ? cannon.turtles || cannon.tigers : 0;
  }
  get moving(): boolean {
    return this.cell.cannon?.carried ?? false;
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

/** One player's field on the screen, at its own size: its grid is 620 wide. The node that holds it carries the scale. */
export class MatchField extends Node {
  readonly side: Side;
  readonly ground: Ground;
  readonly #seats: readonly Seat<SeatOf>[];
  readonly #put = new Sprite('put', 'put');
  readonly #range = new Sprite('range', 'range');
  readonly #monsters = new MonsterLayer<Monster>('monsters');
  readonly #shots = new ShotLayer('bullet', 'lightning', 'trap');
  readonly #walked: Walked<Monster>;
  readonly #look: GroundLook;
  readonly #palace: Sprite;
  /** The last one that the portal has answered. */
  #portal: Portal | undefined;
  /** What is carried lies above everything. */
  readonly #hand = new Node('hand');
  #carried: Seat<SeatOf> | undefined;
  #figure: Node | undefined;
  #fallen = false;

  constructor(side: Side, plateNode: Node) {
    super('matchField');
    this.width = FIELD_WIDTH;
    this.height = FIELD_WIDTH;
    this.side = side;
    const look = groundLook(side.grid.road);
    this.#look = look;
    const floor = this.add(new Node('floor'));
    floor.scale = SCALE;
    // Of the other player's skins some pictures may still be on their way.
    this.ground = floor.add(new Ground(plateNode, (kind) => (resManager.bundles.skins ? side.entry.pf[kind] : 0)));
    this.ground.draw(look);
    this.#palace = floor.add(palaceGate());
    floor.add(this.#put);
    floor.add(this.#range);
    this.#put.active = false;
    this.#range.active = false;
    const pieces = floor.add(new Node('pieces'));
    this.#seats = side.grid.list.map((cell) => {
      const seat = new Seat<SeatOf>(pieces);
      seat.sitAt(new SeatOf(cell), cellPlace(look, cell), 1);
      return seat;
    });
    this.add(this.#monsters);
    this.add(this.#shots);
    this.add(this.#hand);
    // They come and go all the time.
    for (const busy of [this.#monsters, this.#shots]) busy.drawApart();
    this.#monsters.bossCame = () => tremble(this);
    this.#walked = {
      monsters: side.monsters,
      scale: SCALE,
      cellSize: CELL_SIZE,
      bosses: 1,
      escaped: ({ time }) => time / ARRIVE_TIME,
    };
  }

  #seatOf(cell: Cell): Seat<SeatOf> {
    return this.#seats[cell.y * matchGround.col + cell.x];
  }

  /** Once a tick, however many frames have passed. */
  draw(): void {
    if (this.ground.outworn) this.ground.draw(this.#look);
    this.#stirPortal();
    this.ground.turnPortals();
    this.#carry();
    for (const seat of this.#seats) seat.draw();
    this.#monsters.draw(this.#walked);
    this.#shots.draw(this.side.shots.list, BELOW);
  }

  #stirPortal(): void {
    const portal = this.side.portals.at(-1);
    if (!portal || portal === this.#portal) return;
    this.#portal = portal;
    this.ground.stirPortal(1, portal.data.boss);
  }

  /* What is carried, as the frames say: both players see it */

  #carry(): void {
    const { held, finger } = this.side.grid;
    const cannon = held?.cannon;
    if (!held || !cannon?.carried || this.#fallen) {
      if (this.#carried) this.#putDown(this.#carried);
      return;
    }
    const seat = this.#seatOf(held);
    if (this.#carried !== seat) {
      if (this.#carried) this.#putDown(this.#carried);
      this.#carried = seat;
      this.#figure = seat.lift(this.#hand);
      this.#mark(held);
    }
    const figure = this.#figure!;
    figure.x += (finger[0] - figure.x) * 0.5;
    figure.y += (finger[1] + HOVER - figure.y) * 0.5;
    const below = this.side.grid.at(finger[0], finger[1]);
    const fits = below === held || (below !== undefined && dropOn(cannon, below) !== 'none');
    this.showRange(below && { x: below.gridX, y: below.gridY }, cannon.range);
    this.#range.tint = fits ? WHITE : RED;
    this.showPut(below, fits);
  }

  #putDown(seat: Seat<SeatOf>): void {
    this.#carried = undefined;
    seat.settle();
    for (const one of this.#seats) one.mark = 'normal';
    this.showRange(undefined, 0);
    this.showPut(undefined, false);
  }

  /** Lights the cannons that the held one would merge with or strengthen. */
  #mark(held: Cell): void {
    for (const seat of this.#seats) {
      const { cell } = seat.cell;
      if (!cell.cannon || cell === held) continue;
      seat.mark = growsOn(held.cannon!, cell) ? 'lit' : 'dark';
    }
  }

  /** A circle around a cell; its radius on the field. */
  showRange(at: Point | undefined, radius: number): void {
    this.#range.active = at !== undefined;
    if (!at) return;
    this.#range.place(at.x, at.y);
    this.#range.width = (2 * radius) / SCALE;
    this.#range.height = (2 * radius) / SCALE;
  }

  /** Where something would be put down: green where it may. */
  showPut(cell: Cell | undefined, allowed: boolean): void {
    this.#put.active = cell !== undefined;
    if (!cell) return;
    this.#put.place(cell.gridX, cell.gridY);
    this.#put.tint = allowed ? GREEN : RED;
  }

  /* What the match tells of this side */

  fired(cell: Cell): void {
    this.#seatOf(cell).fired();
  }

  hurt(monster: Monster, force: number): void {
    this.#monsters.hurt(monster, force);
  }

  died(monster: Monster): void {
    this.#monsters.died(monster);
  }

  /** A monster has thrown itself against the palace. */
  shakePalace(): void {
    const palace = this.#palace;
    stopTweens(palace);
    tween(palace).to(0.06, { scaleX: 1.25, scaleY: 0.7 }).to(0.3, { scaleX: 1, scaleY: 1 }, 'backOut').start();
  }

  /** This side has lost. */
  fall(): void {
    this.#fallen = true;
    const { x, y } = matchGround.end;
    this.#palace.picture = 'ruin';
    this.flash(this.side.grid.cells[x][y]);
    this.shakePalace();
    tremble(this);
  }

  /** A cannon has changed or grown. */
  flash(cell: Cell): void {
    const light = this.#hand.add(new Sprite('fx/flash'));
    light.place(cell.px, cell.py);
    light.scale = 0.4;
    tween(light)
      .to(0.3, { scale: 1.2, opacity: 0 }, 'quadOut')
      .call(() => light.destroy())
      .start();
  }

  /** A point of the screen on the field, as the match counts it. */
  spotOf(world: Point): Point {
    const { x, y } = this.fromWorld(world);
    return { x: Math.round(100 * x) / 100, y: Math.round(100 * y) / 100 };
  }
}
