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
  readonly #layer: Node;
  cell!: C;
  /** Where the cell's middle is on the unscaled field. */
  #x = 0;
  #y = 0;
  #signs = 1;
  #view: PieceView | undefined;
  #flash: Sprite | undefined;
  /** What the picture shows: each placement of a cannon has a gun of its own. */
  #shown: Pick<SeatCell, 'type' | 'lv' | 'd' | 'gun' | 'growth'> = { type: -1, lv: -1, d: undefined, gun: undefined };
  #sinceShot = 100;
  #motion = LOOK_ROUND;
  /** Motions that have gone by since the cannon had a target. */
  #motions = 0;
  #age = 0;
  #angle = 0;
  /** Waits for the end of a flight home, however that comes. */
  #landed: (() => void) | undefined;

  constructor(layer: Node) {
    this.#layer = layer;
  }

  /** `signs` is the size of stars and level. */
  sitAt(cell: C, { x, y }: Point, signs: number): void {
    this.cell = cell;
    this.#x = x;
    this.#y = y;
    this.#signs = signs;
    this.settle();
  }

  close(): void {
    this.settle();
    this.#view?.destroy();
  }

  draw(): void {
    const { cell } = this;
    const { type, lv, d, gun, growth } = this.#shown;
    if (cell.type !== type || cell.lv !== lv || cell.d !== d || cell.gun !== gun || cell.growth !== growth)
      this.#show();
    if (cell.moving) return;
    if (cell.isPao) this.#aim();
    else if (cell.isTalou) this.#view!.body.scaleY = 1 + BREATH * Math.sin(++this.#age / 20);
  }

  #show(): void {
    const { type, lv, id, star, d, gun, growth } = this.cell;
    this.#shown = { type, lv, d, gun, growth };
    if (type < 0) {
      this.settle();
      if (this.#view) this.#view.active = false;
      return;
    }
    if (!this.#view) {
      this.#view = this.#layer.add(new PieceView());
      this.#flash = this.#view.turret.add(new Sprite());
    }
    this.settle();
    const view = this.#view;
    view.active = true;
    // In the Fun Challenge only its power counts.
    const power = Global.tiaozhaning ? getZhanLi(id) : undefined;
    view.show({ type: type as PieceType, lv, star, d, power, growth });
    const light = type === 1;
    this.#flash!.picture = light ? 'muzzle' : 'fx/flash';
    this.#flash!.tint = light ? 0xffffff : 0xe2b4ff;
    this.#flash!.anchorY = light ? 0 : 0.5;
    this.#flash!.place(0, light ? MUZZLE : MUZZLE - 14);
    this.#rest();
  }

  /** Upright and still. */
  #rest(): void {
    this.#sinceShot = 100;
    this.#turn(0);
    this.#stretch(0);
    this.#view!.turret.place(0, 0);
    this.#flash!.opacity = 0;
  }

  #aim(): void {
    const { holdTime, aim } = this.cell;
    const time = Math.max(0, holdTime - Global.toBeHoldTime) / MOTION_STEPS;
    this.#chooseMotion(Math.floor(time));
    this.#turn(nearer(this.#angle, aim + this.#motion.turn(time % 1)));
    this.#stretch(this.#motion.stretch(time % 1));
    this.#recoil();
  }

  /** First it looks round, and again after each other motion. */
  #chooseMotion(motions: number): void {
    if (motions === this.#motions) return;
    this.#motions = motions;
    const changes = motions > 0 && this.#motion === LOOK_ROUND && Math.random() < CHANGE;
    this.#motion = changes ? SELDOM[Math.floor(SELDOM.length * Math.random())] : LOOK_ROUND;
  }

  #recoil(): void {
    if (this.#sinceShot > KICK.back + KICK.home) return;
    const time = ++this.#sinceShot;
    const kick = kickAt(time);
    const turn = (this.#angle * Math.PI) / 180;
    this.#view!.turret.place(kick * Math.sin(turn), -kick * Math.cos(turn));
    const flash = this.#flash!;
    flash.opacity = time < FLASH_TIME ? 255 : 0;
    flash.scale = 0.3 + 0.06 * time;
  }

  #turn(angle: number): void {
    if (angle === this.#angle) return;
    this.#angle = angle;
    this.#view!.turret.angle = angle;
  }

  #stretch(share: number): void {
    const { body } = this.#view!;
    if (body.scaleY === 1 + share) return;
    body.scaleX = 1 - share / 2;
    body.scaleY = 1 + share;
  }

  fired(): void {
    this.#sinceShot = 0;
  }

  /** Puts the picture back where it belongs, whatever it was doing. */
  settle(): void {
    const view = this.#view;
    if (!view) return;
    stopTweens(view);
    if (view.parent !== this.#layer) this.#layer.add(view);
    view.place(this.#x, this.#y);
    view.scale = 1;
    view.opacity = 255;
    view.badge.scale = this.#signs;
    this.#land();
  }

  #land(): void {
    const landed = this.#landed;
    this.#landed = undefined;
    landed?.();
  }

  /** A new piece pops up; from a point of the screen it comes gliding. */
  pop(from?: Point): void {
    this.draw();
    const view = this.#view;
    if (!view) return;
    this.settle();
    if (from) {
      const { x, y } = this.#layer.fromWorld(from);
      view.place(x, y);
      tween(view).to(0.12, { x: this.#x, y: this.#y }, 'quadOut').start();
    }
    tween(view).to(0.2, { scale: 1.1 }, 'sineOut').to(0.1, { scale: 1 }).start();
  }

  /** A merge has landed here. */
  grow(lights: MergeLights): void {
    this.draw();
    if (!this.#view) return;
    this.settle();
    lights.present(this.#view);
  }

  /** Lit where a held piece could merge, dark where not. */
  set mark(look: Look) {
    if (this.#view) this.#view.mark = look;
  }

  /** Into another layer, at its place on the screen and a little larger. */
  lift(layer: Node): Node {
    this.draw();
    const view = this.#view!;
    const at = layer.fromWorld(view.toWorld());
    const scale = this.#layer.toWorld({ x: 1, y: 0 }).x - this.#layer.toWorld().x;
    this.settle();
    this.#rest();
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
    const view = this.#view!;
    const { parent } = view;
    if (!parent || parent === this.#layer) {
      landed();
      return;
    }
    stopTweens(view);
    this.#land();
    this.#landed = landed;
    const home = parent.fromWorld(this.#layer.toWorld({ x: this.#x, y: this.#y }));
    tween(view)
      .to(FLIGHT, { ...home, scale: view.scale / LIFTED }, 'quadOut')
      .call(() => this.settle())
      .start();
  }
}
