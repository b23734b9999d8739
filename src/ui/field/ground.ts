import type { Field, MapCell } from '../../battle/core/model.ts';
import type { SkinKind } from '../../core/records.ts';
import { roadPicture } from '../../core/roads.ts';
import { visibleSkin } from '../../core/skins.ts';
import { CELL } from '../../data/fieldSizes.ts';
import { frameOf } from '../../engine/atlas.ts';
import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';

/** The plate is the picture below the whole field. It is larger by this much, both sides together. */
const PLATE_MARGIN = 49;
/** Rotation speed of a portal, in degrees per tick. Normally it turns once in six seconds. */
const PORTAL_SPEED = 1;
/** Rotation speed when a monster is about to appear, in degrees per tick. */
const SPAWN_PORTAL_SPEED = 12;
const BOSS_TINT = 0xff7a6a;

/**
 * For each group of pictures, the kind of skin that replaces them and the number of pictures per skin. If the
 * pictures of a skin aren't loaded, those of the first skin are shown.
 */
const SKINNED_PICTURES = { floor: ['fk', 2], road: ['road', 12], stone: ['stone', 2] } as const;

/** The static parts of a field. */
export interface GroundLook extends Pick<Field, 'layout' | 'scale'> {
  roads?: Field['roads'];
  list: readonly Pick<MapCell, 'x' | 'y' | 'tile' | 'stoneType'>[];
}

/** Returns the number of the skin that is in use for a kind. */
export type SkinOf = (kind: SkinKind) => number;

interface PlacedPicture extends Point {
  picture: string;
  mirrored?: boolean;
}

/** A layer of pictures. It reuses its sprites for each map and hides those that it doesn't need. */
class PictureLayer extends Node {
  show(pictures: readonly PlacedPicture[]): void {
    while (this.children.length < pictures.length) this.add(new Sprite());
    (this.children as Sprite[]).forEach((sprite, index) => {
      sprite.active = index < pictures.length;
      if (!sprite.active) return;
      const { picture, x, y, mirrored } = pictures[index];
      sprite.picture = picture;
      sprite.place(x, y);
      sprite.scaleX = mirrored ? -1 : 1;
    });
  }
}

/** Returns the centre of a cell, in the coordinates of the unscaled field. */
export const cellCentre = ({ layout: { row, col } }: Pick<GroundLook, 'layout'>, { x, y }: Point): Point => ({
  x: (x + 0.5 - col / 2) * CELL,
  y: (row / 2 - y - 0.5) * CELL,
});

/** The static parts of the field: floor, roads, stones and portals. */
export class Ground extends Node {
  readonly #plate: Sprite;
  readonly #floor = this.add(new PictureLayer('floor'));
  readonly #roads = this.add(new PictureLayer('roads'));
  readonly #stones = this.add(new PictureLayer('stones'));
  readonly #portals = this.add(new PictureLayer('portals'));
  /** Rotation speed of each road's portal, in degrees per tick. */
  readonly #portalSpeeds = [PORTAL_SPEED, PORTAL_SPEED, PORTAL_SPEED];
  readonly #skinOf: SkinOf;
  /** The skins that are drawn at the moment. */
  readonly #drawnSkins = { fk: 0, road: 0, stone: 0 };

  constructor(plateNode: Node, skinOf: SkinOf = visibleSkin) {
    super('ground');
    this.#plate = plateNode.add(new Sprite('plate', 'sp'));
    this.#skinOf = skinOf;
  }

  #pictureOf(kind: keyof typeof SKINNED_PICTURES, index: number): string {
    const [skin, count] = SKINNED_PICTURES[kind];
    const picture = `${kind}/${index + count * this.#drawnSkins[skin]}`;
    return frameOf(picture) ? picture : `${kind}/${index}`;
  }

  /** Height of the plate's upper rim above the middle of the field. */
  get rim(): number {
    return this.#plate.height / 2 - PLATE_MARGIN / 4;
  }

  /** True if the player has chosen other skins since the last call of `draw`. */
  get skinsChanged(): boolean {
    const { fk, road, stone } = this.#drawnSkins;
    return this.#skinOf('fk') !== fk || this.#skinOf('road') !== road || this.#skinOf('stone') !== stone;
  }

  draw(field: GroundLook): void {
    const { layout, roads, scale, list } = field;
    const skins = this.#drawnSkins;
    skins.fk = this.#skinOf('fk');
    skins.road = this.#skinOf('road');
    skins.stone = this.#skinOf('stone');
    const plate = `plate/${skins.fk}`;
    this.#plate.picture = frameOf(plate) ? plate : 'plate';
    this.#plate.width = layout.col * CELL * scale + PLATE_MARGIN;
    this.#plate.height = layout.row * CELL * scale + PLATE_MARGIN;
    // The page layout reads the size of the field from this node.
    const { width, height, parent } = this.#plate;
    Object.assign(parent!, { width, height });
    const starts = [layout.start1, layout.start2, layout.start3].filter((start) => start !== undefined);
    this.#floor.show(
      list.map((cell) => ({
        picture: this.#pictureOf('floor', (cell.x + cell.y) % 2),
        ...cellCentre(field, cell),
      })),
    );
    this.#roads.show(
      list.flatMap((cell) => {
        const road = roads && cell.tile !== 'none' && cell.tile !== 'stone' && roadPicture(layout, roads, cell);
        if (!road) return [];
        return { picture: this.#pictureOf('road', road.picture), mirrored: road.mirrored, ...cellCentre(field, cell) };
      }),
    );
    this.#stones.show(
      list
        .filter(({ tile }) => tile === 'stone')
        .map((cell) => ({ picture: this.#pictureOf('stone', cell.stoneType), ...cellCentre(field, cell) })),
    );
    this.#portals.show(starts.map((start) => ({ picture: 'portal', ...cellCentre(field, start) })));
  }

  /** Announces a monster: its portal spins faster and grows for a moment. For a boss it grows more and glows red. */
  announceMonster(road: 1 | 2 | 3, boss: boolean): void {
    const portal = this.#portals.children[road - 1] as Sprite | undefined;
    if (!portal) return;
    this.#portalSpeeds[road - 1] = SPAWN_PORTAL_SPEED;
    stopTweens(portal);
    portal.tint = boss ? BOSS_TINT : 0xffffff;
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
      const speed = this.#portalSpeeds[i];
      children[i].angle = (children[i].angle + speed) % 360;
      this.#portalSpeeds[i] = Math.max(PORTAL_SPEED, speed * 0.97);
    }
  }
}
