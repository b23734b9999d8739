import type { MapCell } from '../../battle/core/model.ts';
import { getZhanLi } from '../../core/cannonRules.ts';
import type { PieceType } from '../../core/records.ts';
import { MUZZLE } from '../../data/fieldSizes.ts';
import type { Node, Point } from '../../engine/node.ts';
import { type Look, Sprite } from '../../engine/sprite.ts';
import { EASE, stopTweens, tween } from '../../engine/tween.ts';
import { Global } from '../../singletons.ts';
import type { MergeLights } from '../mergeLights.ts';
import { type PieceLook, PieceView } from '../piece.ts';

/** Recoil of the turret: distance in units, number of ticks to get there, number of ticks to return. */
const KICK = { far: 6, back: 3, home: 7 };
const FLASH_TIME = 5;
/** Share of the remaining angle by which a turret turns towards its target per tick. */
const TURN = 0.4;

/** An idle animation of a cannon. `share` is its progress, from 0 to 1. */
interface Motion {
  /** Rotation of the turret, in degrees. */
  turn(share: number): number;
  /** How much taller the cannon gets, as a share of its height. Its width shrinks by half of that. */
  stretch(share: number): number;
}

const still = () => 0;
/** Swings to one side, to the other, and back to the middle. */
const swing = (share: number): number => Math.sin(2 * Math.PI * share);
const LOOK_ROUND: Motion = { turn: (share) => 9 * swing(share), stretch: still };
/** Rare animations: a full turn, and stretching upwards twice. */
const SELDOM: readonly Motion[] = [
  { turn: (share) => 360 * EASE.sineInOut(share), stretch: still },
  { turn: still, stretch: (share) => 0.12 * swing(share) ** 2 },
];
const MOTION_STEPS = 200;
/** Probability that a rare animation follows the usual one. */
const CHANGE = 0.2;

/** How much an idle tower grows and shrinks, as a share of its height. */
const BREATH = 0.025;
/** Duration of the flight back to the cell, in seconds. */
const FLIGHT = 0.2;
/** Scale of a piece that the player holds. */
const LIFTED = 1.12;

/** The fields of a cell that affect the picture of its piece. */
export type SeatCell = Pick<
  MapCell,
  'type' | 'lv' | 'id' | 'star' | 'd' | 'gun' | 'moving' | 'isPao' | 'isTalou' | 'holdTime' | 'aim'
> &
  Pick<PieceLook, 'growth'>;

/** Returns the next angle on the shorter way from `from` to `to`. */
const nearer = (from: number, to: number): number => {
  const way = ((((to - from) % 360) + 540) % 360) - 180;
  return Math.abs(way) < 0.5 ? to : from + way * TURN;
};

function kickAt(time: number): number {
  if (time <= KICK.back) return (KICK.far * time) / KICK.back;
  return KICK.far * Math.max(0, 1 - (time - KICK.back) / KICK.home);
}

/** Shows the piece of one cell: it turns, recoils, shows muzzle flashes, and can be lifted off the field. */
export class CellPieceView<C extends SeatCell> {
  private readonly _layer: Node;
  cell!: C;
  /** Centre of the cell on the unscaled field. */
  private _x = 0;
  private _y = 0;
  private _signs = 1;
  private _view: PieceView | undefined;
  private _flash: Sprite | undefined;
  /** The state that the picture shows. `gun` is a new object each time a cannon is placed. */
  private _shown: Pick<SeatCell, 'type' | 'lv' | 'd' | 'gun' | 'growth'> = {
    type: -1,
    lv: -1,
    d: undefined,
    gun: undefined,
  };
  private _sinceShot = 100;
  private _motion = LOOK_ROUND;
  /** Number of idle animations since the cannon last had a target. */
  private _motions = 0;
  private _age = 0;
  private _angle = 0;
  /** Called at the end of `flyHome`, also if the flight is interrupted. */
  private _landed: (() => void) | undefined;

  constructor(layer: Node) {
    this._layer = layer;
  }

  /** Assigns a cell. `signs` is the scale of the badge with stars and level. */
  sitAt(cell: C, { x, y }: Point, signs: number): void {
    this.cell = cell;
    this._x = x;
    this._y = y;
    this._signs = signs;
    this.settle();
  }

  close(): void {
    this.settle();
    this._view?.destroy();
  }

  draw(): void {
    const { cell } = this;
    const { type, lv, d, gun, growth } = this._shown;
    if (cell.type !== type || cell.lv !== lv || cell.d !== d || cell.gun !== gun || cell.growth !== growth)
      this._show();
    if (cell.moving) return;
    if (cell.isPao) this._aim();
    else if (cell.isTalou) this._view!.body.scaleY = 1 + BREATH * Math.sin(++this._age / 20);
  }

  private _show(): void {
    const { type, lv, id, star, d, gun, growth } = this.cell;
    this._shown = { type, lv, d, gun, growth };
    if (type < 0) {
      this.settle();
      if (this._view) this._view.active = false;
      return;
    }
    if (!this._view) {
      this._view = this._layer.add(new PieceView());
      this._flash = this._view.turret.add(new Sprite());
    }
    this.settle();
    const view = this._view;
    view.active = true;
    // In the Fun Challenge only the power of a cannon counts, so the badge shows that.
    const power = Global.tiaozhaning ? getZhanLi(id) : undefined;
    view.show({ type: type as PieceType, lv, star, d, power, growth });
    const light = type === 1;
    this._flash!.picture = light ? 'muzzle' : 'fx/flash';
    this._flash!.tint = light ? 0xffffff : 0xe2b4ff;
    this._flash!.anchorY = light ? 0 : 0.5;
    this._flash!.place(0, light ? MUZZLE : MUZZLE - 14);
    this._rest();
  }

  /** Ends recoil and idle animation: the cannon stands upright and still. */
  private _rest(): void {
    this._sinceShot = 100;
    this._turn(0);
    this._stretch(0);
    this._view!.turret.place(0, 0);
    this._flash!.opacity = 0;
  }

  private _aim(): void {
    const { holdTime, aim } = this.cell;
    const time = Math.max(0, holdTime - Global.toBeHoldTime) / MOTION_STEPS;
    this._chooseMotion(Math.floor(time));
    this._turn(nearer(this._angle, aim + this._motion.turn(time % 1)));
    this._stretch(this._motion.stretch(time % 1));
    this._recoil();
  }

  /** Chooses the next idle animation. The first is always the usual one, and so is the one after a rare animation. */
  private _chooseMotion(motions: number): void {
    if (motions === this._motions) return;
    this._motions = motions;
    const changes = motions > 0 && this._motion === LOOK_ROUND && Math.random() < CHANGE;
    this._motion = changes ? SELDOM[Math.floor(SELDOM.length * Math.random())] : LOOK_ROUND;
  }

  private _recoil(): void {
    if (this._sinceShot > KICK.back + KICK.home) return;
    const time = ++this._sinceShot;
    const kick = kickAt(time);
    const turn = (this._angle * Math.PI) / 180;
    this._view!.turret.place(kick * Math.sin(turn), -kick * Math.cos(turn));
    const flash = this._flash!;
    flash.opacity = time < FLASH_TIME ? 255 : 0;
    flash.scale = 0.3 + 0.06 * time;
  }

  private _turn(angle: number): void {
    if (angle === this._angle) return;
    this._angle = angle;
    this._view!.turret.angle = angle;
  }

  private _stretch(share: number): void {
    const { body } = this._view!;
    if (body.scaleY === 1 + share) return;
    body.scaleX = 1 - share / 2;
    body.scaleY = 1 + share;
  }

  fired(): void {
    this._sinceShot = 0;
  }

  /** Stops every animation and puts the picture back on its cell. */
  settle(): void {
    const view = this._view;
    if (!view) return;
    stopTweens(view);
    if (view.parent !== this._layer) this._layer.add(view);
    view.place(this._x, this._y);
    view.scale = 1;
    view.opacity = 255;
    view.badge.scale = this._signs;
    this._land();
  }

  private _land(): void {
    const landed = this._landed;
    this._landed = undefined;
    landed?.();
  }

  /** Shows a new piece with a short pop animation. With `from`, a point on the screen, it also glides in from there. */
  pop(from?: Point): void {
    this.draw();
    const view = this._view;
    if (!view) return;
    this.settle();
    if (from) {
      const { x, y } = this._layer.fromWorld(from);
      view.place(x, y);
      tween(view).to(0.12, { x: this._x, y: this._y }, 'quadOut').start();
    }
    tween(view).to(0.2, { scale: 1.1 }, 'sineOut').to(0.1, { scale: 1 }).start();
  }

  /** Shows the result of a merge, with its light effect. */
  grow(lights: MergeLights): void {
    this.draw();
    if (!this._view) return;
    this.settle();
    lights.present(this._view);
  }

  /** `lit` marks a piece that the held one can merge with, `dark` all others. */
  set mark(look: Look) {
    if (this._view) this._view.mark = look;
  }

  /** Moves the picture to another layer, at the same place on the screen, and enlarges it slightly. */
  lift(layer: Node): Node {
    this.draw();
    const view = this._view!;
    const at = layer.fromWorld(view.toWorld());
    const scale = this._layer.toWorld({ x: 1, y: 0 }).x - this._layer.toWorld().x;
    this.settle();
    this._rest();
    layer.add(view);
    view.place(at.x, at.y);
    view.scale = scale;
    tween(view)
      .to(0.1, { scale: scale * LIFTED }, 'quadOut')
      .start();
    return view;
  }

  /** Moves the lifted piece back to its cell, then calls `landed`. */
  flyHome(landed: () => void): void {
    const view = this._view!;
    const { parent } = view;
    if (!parent || parent === this._layer) {
      landed();
      return;
    }
    stopTweens(view);
    this._land();
    this._landed = landed;
    const home = parent.fromWorld(this._layer.toWorld({ x: this._x, y: this._y }));
    tween(view)
      .to(FLIGHT, { ...home, scale: view.scale / LIFTED }, 'quadOut')
      .call(() => this.settle())
      .start();
  }
}
