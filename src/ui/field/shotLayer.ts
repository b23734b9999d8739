import type { Field, Shot } from '../../battle/core/model.ts';
import { MUZZLE } from '../../data/fieldSizes.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** Position of the head in the picture of a shot, as shares of its width and height from the lower left corner. */
const HEAD = { x: 0.8, y: 0.55 };

const HIT_FRAMES = 4;
const HIT_STEPS = 6;
const HIT_SIZE = 0.58;
const LIGHTNING_LENGTH = 500;
/** Distance from the centre of the turret to the start of a laser beam, and horizontal scale of its picture. */
const BEAM = { start: MUZZLE - 6, width: 0.7 };

/** Width of the field's rim, on which shots fade out. */
const RIM = 28;

const frames = (name: string, count: number): string[] => Array.from({ length: count }, (_, i) => `${name}/${i}`);

const HITS = [frames('hit', HIT_FRAMES), frames('hit1', HIT_FRAMES)] as const;
const BOLTS = frames('lightning', 3);
const BEAMS = frames('laser', 2);
const ORBS = frames('orb', 12);

/** The fields of a shot, and of the field below it, that affect the picture. */
export type ShotLook = Pick<Shot, 'x' | 'y' | 'angle' | 'look' | 'length' | 'opacity' | 'scale' | 'struck' | 'time'> & {
  kind: Shot['kind'] | 'trap';
};
type ShotKind = ShotLook['kind'];
type Below = Pick<Field, 'layout' | 'cellSize' | 'scale'>;

/** Cached names of the bullet pictures, by cannon id. */
const bullets: string[] = [];
const bulletOf = (id: number): string => {
  bullets[id] ??= `bullet/${id}`;
  return bullets[id];
};

class ShotView extends Sprite {
  private _anchoredAt = 0;
  private _size = 1;
  /** Number of the last frame in which the shot was drawn. */
  seen = 0;

  /** Sets the anchor, unless it is the same as before. */
  hold(x: number, y: number): void {
    const key = x * 4 + y;
    if (key === this._anchoredAt) return;
    this._anchoredAt = key;
    this.anchorX = x;
    this.anchorY = y;
  }

  /** Sets the scale. Most shots keep theirs from one frame to the next. */
  grow(size: number): void {
    if (size === this._size) return;
    this._size = size;
    this.scale = size;
  }
}

/** Stretches a laser beam from the muzzle to the edge of the field. */
function stretchBeam(view: ShotView, { x, y, angle }: ShotLook, { layout, cellSize, scale }: Below): void {
  const turn = (angle * Math.PI) / 180;
  const dx = Math.cos(turn);
  const dy = Math.sin(turn);
  const toX = ((layout.col / 2) * cellSize - Math.sign(dx) * x) / Math.max(1e-6, Math.abs(dx));
  const toY = ((layout.row / 2) * cellSize - Math.sign(dy) * y) / Math.max(1e-6, Math.abs(dy));
  const start = BEAM.start * scale;
  view.place(x + dx * start, y + dy * start);
  view.height = Math.max(1, Math.min(toX, toY) - start);
}

/** Fades out a shot that leaves the field, before it reaches the buttons around it. */
function showOnField(view: ShotView, { x, y, opacity }: ShotLook, { layout, cellSize }: Below): void {
  const beyond = Math.max(Math.abs(x) - (layout.col / 2) * cellSize, Math.abs(y) - (layout.row / 2) * cellSize);
  view.opacity = 255 * opacity * Math.min(1, Math.max(0, 1 - beyond / RIM));
}

const DRAW: Record<ShotKind, (view: ShotView, shot: ShotLook, field: Below) => void> = {
  bullet(view, shot, field) {
    showOnField(view, shot, field);
    if (shot.struck) {
      const frame = Math.min(HIT_FRAMES - 1, Math.floor(shot.time / HIT_STEPS));
      view.hold(0.5, 0.5);
      view.picture = HITS[shot.look < 200 ? 0 : 1][frame];
      view.grow(shot.scale * HIT_SIZE);
      return;
    }
    view.hold(HEAD.x, HEAD.y);
    view.picture = bulletOf(shot.look);
    view.angle = shot.angle;
    view.grow(shot.scale);
  },
  lightning(view, shot, field) {
    view.opacity = 255 * shot.opacity;
    view.hold(0.5, 0);
    view.picture = BOLTS[Math.floor(shot.time / 3) % BOLTS.length];
    view.angle = shot.angle - 90;
    view.scaleY = shot.length / LIGHTNING_LENGTH;
    view.scaleX = shot.scale * field.scale;
  },
  laser(view, shot, field) {
    view.opacity = 255;
    view.hold(0.5, 0);
    view.picture = BEAMS[Math.floor(shot.time / 6) % BEAMS.length];
    view.angle = shot.angle - 90;
    view.scaleX = BEAM.width * field.scale;
    stretchBeam(view, shot, field);
  },
  orb(view, shot, field) {
    showOnField(view, shot, field);
    view.hold(0.5, 0.5);
    view.picture = ORBS[shot.look % ORBS.length];
    view.grow(shot.scale);
  },
  trap(view, shot) {
    view.opacity = 255 * shot.opacity;
    view.hold(0.5, 0.5);
    view.picture = shot.struck ? HITS[1][Math.min(HIT_FRAMES - 1, Math.floor(shot.time / HIT_STEPS))] : 'match/trap';
    view.grow(shot.scale);
  },
};

/** Draws the shots of the given kinds. The pictures of shots that are gone are reused. */
export class ShotLayer extends Node {
  private readonly _kinds: readonly ShotKind[];
  private readonly _views = new Map<ShotLook, ShotView>();
  private readonly _free: Record<ShotKind, ShotView[]> = { bullet: [], lightning: [], laser: [], orb: [], trap: [] };
  private _frame = 0;

  constructor(...kinds: ShotKind[]) {
    super('shots');
    this._kinds = kinds;
  }

  draw(list: readonly ShotLook[], field: Below): void {
    this._frame++;
    for (let i = 0; i < list.length; i++) {
      const shot = list[i];
      if (!this._kinds.includes(shot.kind)) continue;
      let view = this._views.get(shot);
      if (!view) {
        view = this._free[shot.kind].pop() ?? this.add(new ShotView());
        this._views.set(shot, view);
      }
      view.seen = this._frame;
      view.place(shot.x, shot.y);
      DRAW[shot.kind](view, shot, field);
    }
    for (const [shot, view] of this._views) {
      if (view.seen === this._frame) continue;
      view.opacity = 0;
      this._views.delete(shot);
      this._free[shot.kind].push(view);
    }
  }
}
