import type { Field, Shot } from '../../battle/core/model.ts';
import { MUZZLE } from '../../data/fieldSizes.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** Position of the head in the picture of a shot, as shares of its width and height from the lower left corner. */
const HEAD = { x: 0.8, y: 0.55 };

const HIT_FRAMES = 4;
const HIT_FRAME_TICKS = 6;
const HIT_SCALE = 0.58;
const LIGHTNING_LENGTH = 500;
/** Distance from the centre of the turret to the start of a laser beam, and horizontal scale of its picture. */
const BEAM = { start: MUZZLE - 6, width: 0.7 };

/** Distance beyond the edge of the field over which shots fade out. */
const FADE_DISTANCE = 28;

const frames = (name: string, count: number): string[] => Array.from({ length: count }, (_, i) => `${name}/${i}`);

/** Pictures of a hit: by light cannons, and by shadow cannons. */
const HITS = [frames('hit', HIT_FRAMES), frames('hit1', HIT_FRAMES)] as const;
const BOLTS = frames('lightning', 3);
const BEAMS = frames('laser', 2);
const ORBS = frames('orb', 12);

/** The fields of a shot, and of the field below it, that affect the picture. */
export type ShotLook = Pick<Shot, 'x' | 'y' | 'angle' | 'look' | 'length' | 'opacity' | 'scale' | 'struck' | 'time'> & {
  kind: Shot['kind'] | 'trap';
};
type ShotKind = ShotLook['kind'];
type FieldSize = Pick<Field, 'layout' | 'cellSize' | 'scale'>;

/** Cached names of the bullet pictures, by cannon id. */
const bullets: string[] = [];
const bulletOf = (id: number): string => {
  bullets[id] ??= `bullet/${id}`;
  return bullets[id];
};

/** The picture of a shot. It avoids changes of the PixiJS object that have no effect. */
class ShotView extends Sprite {
  /** Number of the last frame in which the shot was drawn. */
  lastFrame = 0;

  setAnchor(x: number, y: number): void {
    if (x === this.anchorX && y === this.anchorY) return;
    this.anchorX = x;
    this.anchorY = y;
  }

  setScale(scale: number): void {
    if (scale !== this.scale) this.scale = scale;
  }
}

/** Stretches a laser beam from the muzzle to the edge of the field. */
function stretchBeam(view: ShotView, { x, y, angle }: ShotLook, { layout, cellSize, scale }: FieldSize): void {
  const radians = (angle * Math.PI) / 180;
  const dx = Math.cos(radians);
  const dy = Math.sin(radians);
  // Distances along the beam to the vertical and the horizontal edge that it points at.
  const toSide = ((layout.col / 2) * cellSize - Math.sign(dx) * x) / Math.max(1e-6, Math.abs(dx));
  const toEnd = ((layout.row / 2) * cellSize - Math.sign(dy) * y) / Math.max(1e-6, Math.abs(dy));
  const start = BEAM.start * scale;
  view.place(x + dx * start, y + dy * start);
  view.height = Math.max(1, Math.min(toSide, toEnd) - start);
}

/** Fades out a shot that leaves the field, before it reaches the buttons around it. */
function fadeOutsideField(view: ShotView, { x, y, opacity }: ShotLook, { layout, cellSize }: FieldSize): void {
  const beyond = Math.max(Math.abs(x) - (layout.col / 2) * cellSize, Math.abs(y) - (layout.row / 2) * cellSize);
  view.opacity = 255 * opacity * Math.min(1, Math.max(0, 1 - beyond / FADE_DISTANCE));
}

/** Returns the index of the picture that shows a hit at this time. */
const hitFrame = ({ time }: ShotLook): number => Math.min(HIT_FRAMES - 1, Math.floor(time / HIT_FRAME_TICKS));

const DRAW: Record<ShotKind, (view: ShotView, shot: ShotLook, field: FieldSize) => void> = {
  bullet(view, shot, field) {
    fadeOutsideField(view, shot, field);
    if (shot.struck) {
      view.setAnchor(0.5, 0.5);
      view.picture = HITS[shot.look < 200 ? 0 : 1][hitFrame(shot)];
      view.setScale(shot.scale * HIT_SCALE);
      return;
    }
    view.setAnchor(HEAD.x, HEAD.y);
    view.picture = bulletOf(shot.look);
    view.angle = shot.angle;
    view.setScale(shot.scale);
  },
  lightning(view, shot, field) {
    view.opacity = 255 * shot.opacity;
    view.setAnchor(0.5, 0);
    view.picture = BOLTS[Math.floor(shot.time / 3) % BOLTS.length];
    view.angle = shot.angle - 90;
    view.scaleY = shot.length / LIGHTNING_LENGTH;
    view.scaleX = shot.scale * field.scale;
  },
  laser(view, shot, field) {
    view.opacity = 255;
    view.setAnchor(0.5, 0);
    view.picture = BEAMS[Math.floor(shot.time / 6) % BEAMS.length];
    view.angle = shot.angle - 90;
    view.scaleX = BEAM.width * field.scale;
    stretchBeam(view, shot, field);
  },
  orb(view, shot, field) {
    fadeOutsideField(view, shot, field);
    view.setAnchor(0.5, 0.5);
    view.picture = ORBS[shot.look % ORBS.length];
    view.setScale(shot.scale);
  },
  trap(view, shot) {
    view.opacity = 255 * shot.opacity;
    view.setAnchor(0.5, 0.5);
    view.picture = shot.struck ? HITS[1][hitFrame(shot)] : 'match/trap';
    view.setScale(shot.scale);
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

  draw(list: readonly ShotLook[], field: FieldSize): void {
    this._frame++;
    for (let i = 0; i < list.length; i++) {
      const shot = list[i];
      if (!this._kinds.includes(shot.kind)) continue;
      let view = this._views.get(shot);
      if (!view) {
        view = this._free[shot.kind].pop() ?? this.add(new ShotView());
        this._views.set(shot, view);
      }
      view.lastFrame = this._frame;
      view.place(shot.x, shot.y);
      DRAW[shot.kind](view, shot, field);
    }
    for (const [shot, view] of this._views) {
      if (view.lastFrame === this._frame) continue;
      view.opacity = 0;
      this._views.delete(shot);
      this._free[shot.kind].push(view);
    }
  }
}
