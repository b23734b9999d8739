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

/** Recoil in units and ticks: back at once, home more slowly. */
const KICK = { far: 6, back: 3, home: 7 };
const FLASH_TIME = 5;
/** How much of the way to its target's direction a turret turns in a tick. */
const TURN = 0.4;

/** What a cannon does while there is nothing to shoot at, by the share of its time that has gone by. */
interface Motion {
  /** Of the turret, in degrees. */
  turn(share: number): number;
  /** Of the whole cannon: so much higher, and half as much narrower. */
  stretch(share: number): number;
}

const still = () => 0;
/** There and back. */
const swing = (share: number): number => Math.sin(2 * Math.PI * share);
const LOOK_ROUND: Motion = { turn: (share) => 9 * swing(share), stretch: still };
/** All the way round; up on its toes, twice. */
const SELDOM: readonly Motion[] = [
  { turn: (share) => 360 * EASE.sineInOut(share), stretch: still },
  { turn: still, stretch: (share) => 0.12 * swing(share) ** 2 },
];
const MOTION_STEPS = 200;
/** How often another motion follows on a look round. */
const CHANGE = 0.2;

/** How much a tower stretches and shrinks. */
const BREATH = 0.025;
const FLIGHT = 0.2;
const LIFTED = 1.12;

/** What shows of a cell's piece. */
export type SeatCell = Pick<
  MapCell,
  'type' | 'lv' | 'id' | 'star' | 'd' | 'gun' | 'moving' | 'isPao' | 'isTalou' | 'holdTime' | 'aim'
> &
  Pick<PieceLook, 'growth'>;

const nearer = (from: number, to: number): number => {
  const way = ((((to - from) % 360) + 540) % 360) - 180;
  return Math.abs(way) < 0.5 ? to : from + way * TURN;
};

function kickAt(time: number): number {
  if (time <= KICK.back) return (KICK.far * time) / KICK.back;
  return KICK.far * Math.max(0, 1 - (time - KICK.back) / KICK.home);
}

/** The picture of a cell's piece: it turns, recoils, flashes, and can be lifted off the field. */
export class Seat<C extends SeatCell> {
  private readonly _layer: Node;
  cell!: C;
  /** Where the cell's middle is on the unscaled field. */
  private _x = 0;
  private _y = 0;
  private _signs = 1;
  private _view: PieceView | undefined;
  private _flash: Sprite | undefined;
  /** What the picture shows: each placement of a cannon has a gun of its own. */
  private _shown: Pick<SeatCell, 'type' | 'lv' | 'd' | 'gun' | 'growth'> = {
    type: -1,
    lv: -1,
    d: undefined,
    gun: undefined,
  };
  private _sinceShot = 100;
  private _motion = LOOK_ROUND;
  /** Motions that have gone by since the cannon had a target. */
  private _motions = 0;
  private _age = 0;
  private _angle = 0;
  /** Waits for the end of a flight home, however that comes. */
  private _landed: (() => void) | undefined;

  constructor(layer: Node) {
    this._layer = layer;
  }

  /** `signs` is the size of stars and level. */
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
    // In the Fun Challenge only its power counts.
    const power = Global.tiaozhaning ? getZhanLi(id) : undefined;
    view.show({ type: type as PieceType, lv, star, d, power, growth });
    const light = type === 1;
    this._flash!.picture = light ? 'muzzle' : 'fx/flash';
    this._flash!.tint = light ? 0xffffff : 0xe2b4ff;
    this._flash!.anchorY = light ? 0 : 0.5;
    this._flash!.place(0, light ? MUZZLE : MUZZLE - 14);
    this._rest();
  }

  /** Upright and still. */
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

  /** First it looks round, and again after each other motion. */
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

  /** Puts the picture back where it belongs, whatever it was doing. */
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

  /** A new piece pops up; from a point of the screen it comes gliding. */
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

  /** A merge has landed here. */
  grow(lights: MergeLights): void {
    this.draw();
    if (!this._view) return;
    this.settle();
    lights.present(this._view);
  }

  /** Lit where a held piece could merge, dark where not. */
  set mark(look: Look) {
    if (this._view) this._view.mark = look;
  }

  /** Into another layer, at its place on the screen and a little larger. */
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

  /** The lifted piece flies home. */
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
