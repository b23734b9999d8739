import type { Field, MapCell } from '../../battle/core/model.ts';
import type { SkinKind } from '../../core/records.ts';
import { roadPicture } from '../../core/roads.ts';
import { wornSkin } from '../../core/skins.ts';
import { CELL } from '../../data/fieldSizes.ts';
import { frameOf } from '../../engine/atlas.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';

/** How much larger the plate is than the field, both sides together. */
const RIM = 49;
/** Rotation speed of a portal, in degrees per tick. Normally it turns once in six seconds. */
const PORTAL_TURN = 1;
/** Rotation speed when a monster is about to appear. */
const FASTEST = 12;
const BOSS_LIGHT = 0xff7a6a;

/**
 * The kind of skin that changes each group of pictures, and the number of pictures per skin. If those of a skin are
 * missing, the ones of the first skin are used.
 */
const BLOCKS = { floor: ['fk', 2], road: ['road', 12], stone: ['stone', 2] } as const;

/** The static parts of a field. */
export interface GroundLook extends Pick<Field, 'layout' | 'scale'> {
  roads?: Field['roads'];
  list: readonly Pick<MapCell, 'x' | 'y' | 'tile' | 'stoneType'>[];
}

/** Returns the number of the skin that is in use for a kind. */
export type Worn = (kind: SkinKind) => number;

/** Sprites that are placed again for each map. Unused ones stay hidden at the end of the layer. */
class Layer extends Node {
  #used = 0;

  put(picture: string, { x, y }: { x: number; y: number }, mirrored = false): Sprite {
    const sprite = (this.children[this.#used++] as Sprite | undefined) ?? this.add(new Sprite());
    sprite.active = true;
    sprite.picture = picture;
    sprite.place(x, y);
    sprite.scaleX = mirrored ? -1 : 1;
    return sprite;
  }

  lay(draw: () => void): void {
    this.#used = 0;
    draw();
    for (let i = this.#used; i < this.children.length; i++) this.children[i].active = false;
  }
}

/** Returns the centre of a cell, in the coordinates of the unscaled field. */
export const cellPlace = (
  { layout: { row, col } }: Pick<GroundLook, 'layout'>,
  { x, y }: { x: number; y: number },
) => ({
  x: (x + 0.5 - col / 2) * CELL,
  y: (row / 2 - y - 0.5) * CELL,
});

/** The static parts of the field: floor, roads, stones and portals. */
export class Ground extends Node {
  readonly #plate: Sprite;
  readonly #floor = this.add(new Layer('floor'));
  readonly #roads = this.add(new Layer('roads'));
  readonly #things = this.add(new Layer('things'));
  readonly #portals = this.add(new Layer('portals'));
  /** Rotation speed of each road's portal, in degrees per tick. */
  readonly #turns = [PORTAL_TURN, PORTAL_TURN, PORTAL_TURN];
  readonly #worn: Worn;
  /** The skins that are drawn at the moment. */
  readonly #shown = { fk: 0, road: 0, stone: 0 };

  constructor(plateNode: Node, worn: Worn = wornSkin) {
    super('ground');
    this.#plate = plateNode.add(new Sprite('plate', 'sp'));
    this.#worn = worn;
  }

  #pictureOf(kind: keyof typeof BLOCKS, index: number): string {
    const [skin, count] = BLOCKS[kind];
    const chosen = `${kind}/${index + count * this.#shown[skin]}`;
    return frameOf(chosen) ? chosen : `${kind}/${index}`;
  }

  /** Height of the plate's upper rim above the middle of the field. */
  get rim(): number {
    return this.#plate.height / 2 - RIM / 4;
  }

  /** True if the player has chosen other skins since the last call of `draw`. */
  get skinsChanged(): boolean {
    const worn = this.#worn;
    const { fk, road, stone } = this.#shown;
    return worn('fk') !== fk || worn('road') !== road || worn('stone') !== stone;
  }

  draw(field: GroundLook): void {
    const { layout, roads, scale, list } = field;
    const shown = this.#shown;
    shown.fk = this.#worn('fk');
    shown.road = this.#worn('road');
    shown.stone = this.#worn('stone');
    const plate = `plate/${shown.fk}`;
    this.#plate.picture = frameOf(plate) ? plate : 'plate';
    this.#plate.width = layout.col * CELL * scale + RIM;
    this.#plate.height = layout.row * CELL * scale + RIM;
    // The page layout reads the size of the field from this node.
    const { width, height, parent } = this.#plate;
    Object.assign(parent!, { width, height });
    this.#floor.lay(() => {
      for (const cell of list) this.#floor.put(this.#pictureOf('floor', (cell.x + cell.y) % 2), cellPlace(field, cell));
    });
    this.#roads.lay(() => {
      for (const cell of list) {
        const road = roads && cell.tile !== 'none' && cell.tile !== 'stone' && roadPicture(layout, roads, cell);
        if (road) this.#roads.put(this.#pictureOf('road', road.picture), cellPlace(field, cell), road.mirrored);
      }
    });
    this.#things.lay(() => {
      for (const cell of list) {
        if (cell.tile === 'stone') this.#things.put(this.#pictureOf('stone', cell.stoneType), cellPlace(field, cell));
      }
    });
    this.#portals.lay(() => {
      for (const start of [layout.start1, layout.start2, layout.start3]) {
        if (start) this.#portals.put('portal', cellPlace(field, start));
      }
    });
  }

  /** Announces a monster: its portal spins faster and grows for a moment. For a boss it grows more and glows red. */
  stirPortal(road: 1 | 2 | 3, boss: boolean): void {
    const portal = this.#portals.children[road - 1] as Sprite | undefined;
    if (!portal) return;
    this.#turns[road - 1] = FASTEST;
    stopTweens(portal);
    portal.tint = boss ? BOSS_LIGHT : 0xffffff;
    tween(portal)
      .to(0.3, { scale: boss ? 1.5 : 1.14 }, 'sineOut')
      .wait(boss ? 0.4 : 0)
      .to(0.25, { scale: 1 }, 'backOut')
      .set({ tint: 0xffffff })
      .start();
  }

  turnPortals(): void {
    const { children } = this.#portals;
    for (let i = 0; i < children.length; i++) {
      const turn = this.#turns[i];
      children[i].angle = (children[i].angle + turn) % 360;
      this.#turns[i] = Math.max(PORTAL_TURN, turn * 0.97);
    }
  }
}
