import type { MapCell } from '../../battle/core/model.ts';
import { getZhanLi } from '../../core/cannonRules.ts';
import type { PieceType } from '../../core/records.ts';
import { MUZZLE } from '../../data/fieldSizes.ts';
import type { Node, Point } from '../../engine/node.ts';
import { type Look, Sprite } from '../../engine/sprite.ts';
import { EASE, stopTweens, tween } from '../../engine/tween.ts';
import { Global } from '../../singletons.ts';
import type { MergeLights } from '../mergeLights.ts';
import { type PieceLook, PieceView } from '../pieceView.ts';

/** Recoil of the turret: distance in units, number of ticks to get there, number of ticks to return. */
const RECOIL = { distance: 6, backTicks: 3, returnTicks: 7 };
/** A number of ticks after which the recoil has certainly ended. */
const LONG_AGO = 100;
const FLASH_TICKS = 5;
/** Share of the remaining angle by which a turret turns towards its target per tick. */
const TURN_SHARE = 0.4;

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
const LOOK_AROUND: Motion = { turn: (share) => 9 * swing(share), stretch: still };
/** Rare animations: a full turn, and stretching upwards twice. */
const RARE_MOTIONS: readonly Motion[] = [
  { turn: (share) => 360 * EASE.sineInOut(share), stretch: still },
  { turn: still, stretch: (share) => 0.12 * swing(share) ** 2 },
];
/** Duration of an idle animation. */
const MOTION_TICKS = 200;
/** Probability that a rare animation follows the usual one. */
const RARE_PROBABILITY = 0.2;

/** How much an idle tower grows and shrinks, as a share of its height. */
const TOWER_BREATHING = 0.025;
/** Duration of the flight back to the cell, in seconds. */
const RETURN_SECONDS = 0.2;
/** Scale of a piece that the player holds. */
const LIFTED_SCALE = 1.12;

/** The fields of a cell that affect the picture of its piece. */
export type PieceCell = Pick<
  MapCell,
  'type' | 'lv' | 'id' | 'star' | 'd' | 'gun' | 'moving' | 'isPao' | 'isTalou' | 'holdTime' | 'aim'
> &
  Pick<PieceLook, 'growth'>;

/** Returns the angle after one tick of turning from `from` to `to`, in the direction that is shorter. */
function turnTowards(from: number, to: number): number {
  const difference = ((((to - from) % 360) + 540) % 360) - 180;
  return Math.abs(difference) < 0.5 ? to : from + difference * TURN_SHARE;
}

/** Returns how far the turret is pushed back this many ticks after a shot. */
function recoilAt(ticks: number): number {
  const { distance, backTicks, returnTicks } = RECOIL;
  if (ticks <= backTicks) return (distance * ticks) / backTicks;
  return distance * Math.max(0, 1 - (ticks - backTicks) / returnTicks);
}

/** Shows the piece of one cell: it turns, recoils, shows muzzle flashes, and can be lifted off the field. */
export class CellPieceView<C extends PieceCell> {
  private readonly _layer: Node;
  cell!: C;
  /** Centre of the cell on the unscaled field. */
  private _x = 0;
  private _y = 0;
  private _badgeScale = 1;
  private _view: PieceView | undefined;
  private _flash: Sprite | undefined;
  /** The state that the picture shows. `gun` is a new object each time a cannon is placed. */
  private _drawn: Pick<PieceCell, 'type' | 'lv' | 'd' | 'gun' | 'growth'> = {
    type: -1,
    lv: -1,
    d: undefined,
    gun: undefined,
  };
  private _ticksSinceShot = LONG_AGO;
  private _motion = LOOK_AROUND;
  /** Number of idle animations since the cannon last had a target. */
  private _motionCount = 0;
  private _towerTicks = 0;
  private _angle = 0;
  /** Called when the lifted piece has returned to its cell, also if its flight is interrupted. */
  private _onReturned: (() => void) | undefined;

  constructor(layer: Node) {
    this._layer = layer;
  }

  /** Assigns a cell. `badgeScale` is the scale of the badge with stars and level. */
  assignCell(cell: C, { x, y }: Point, badgeScale: number): void {
    this.cell = cell;
    this._x = x;
    this._y = y;
    this._badgeScale = badgeScale;
    this.settle();
  }

  close(): void {
    this.settle();
    this._view?.destroy();
  }

  /** Draws one tick. */
  draw(): void {
    const { cell } = this;
    const { type, lv, d, gun, growth } = this._drawn;
    if (cell.type !== type || cell.lv !== lv || cell.d !== d || cell.gun !== gun || cell.growth !== growth)
      this._redraw();
    if (cell.moving) return;
    if (cell.isPao) this._aim();
    else if (cell.isTalou) this._view!.body.scaleY = 1 + TOWER_BREATHING * Math.sin(++this._towerTicks / 20);
  }

  private _redraw(): void {
    const { type, lv, id, star, d, gun, growth } = this.cell;
    this._drawn = { type, lv, d, gun, growth };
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
    this._stopMotion();
  }

  /** Ends recoil and idle animation: the cannon stands upright and still. */
  private _stopMotion(): void {
    this._ticksSinceShot = LONG_AGO;
    this._setTurretAngle(0);
    this._setStretch(0);
    this._view!.turret.place(0, 0);
    this._flash!.opacity = 0;
  }

  private _aim(): void {
    const { holdTime, aim } = this.cell;
    const motions = Math.max(0, holdTime - Global.toBeHoldTime) / MOTION_TICKS;
    const progress = motions % 1;
    this._chooseMotion(Math.floor(motions));
    this._setTurretAngle(turnTowards(this._angle, aim + this._motion.turn(progress)));
    this._setStretch(this._motion.stretch(progress));
    this._recoil();
  }

  /** Chooses the next idle animation. The first is always the usual one, and so is the one after a rare animation. */
  private _chooseMotion(count: number): void {
    if (count === this._motionCount) return;
    this._motionCount = count;
    const rare = count > 0 && this._motion === LOOK_AROUND && Math.random() < RARE_PROBABILITY;
    this._motion = rare ? RARE_MOTIONS[Math.floor(RARE_MOTIONS.length * Math.random())] : LOOK_AROUND;
  }

  private _recoil(): void {
    if (this._ticksSinceShot > RECOIL.backTicks + RECOIL.returnTicks) return;
    const ticks = ++this._ticksSinceShot;
    const distance = recoilAt(ticks);
    const angle = (this._angle * Math.PI) / 180;
    this._view!.turret.place(distance * Math.sin(angle), -distance * Math.cos(angle));
    const flash = this._flash!;
    flash.opacity = ticks < FLASH_TICKS ? 255 : 0;
    flash.scale = 0.3 + 0.06 * ticks;
  }

  private _setTurretAngle(angle: number): void {
    if (angle === this._angle) return;
    this._angle = angle;
    this._view!.turret.angle = angle;
  }

  private _setStretch(share: number): void {
    const { body } = this._view!;
    if (body.scaleY === 1 + share) return;
    body.scaleX = 1 - share / 2;
    body.scaleY = 1 + share;
  }

  /** Starts the recoil and the muzzle flash. */
  fired(): void {
    this._ticksSinceShot = 0;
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
    view.badge.scale = this._badgeScale;
    this._finishReturn();
  }

  private _finishReturn(): void {
    const onReturned = this._onReturned;
    this._onReturned = undefined;
    onReturned?.();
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
  showMerge(lights: MergeLights): void {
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
    this._stopMotion();
    layer.add(view);
    view.place(at.x, at.y);
    view.scale = scale;
    tween(view)
      .to(0.1, { scale: scale * LIFTED_SCALE }, 'quadOut')
      .start();
    return view;
  }

  /** Moves the lifted piece back to its cell, then calls `landed`. */
  returnToCell(landed: () => void): void {
    const view = this._view!;
    const { parent } = view;
    if (!parent || parent === this._layer) {
      landed();
      return;
    }
    stopTweens(view);
    this._finishReturn();
    this._onReturned = landed;
    const home = parent.fromWorld(this._layer.toWorld({ x: this._x, y: this._y }));
    tween(view)
      .to(RETURN_SECONDS, { ...home, scale: view.scale / LIFTED_SCALE }, 'quadOut')
      .call(() => this.settle())
      .start();
  }
}
