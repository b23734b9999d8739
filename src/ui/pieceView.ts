import { cannonId, isGod, kindOf, starDetail } from '../core/cannonKinds.ts';
import { getStarType } from '../core/cannonRules.ts';
import type { PieceDetail, PieceType, TowerRecord } from '../core/records.ts';
import { talouColor2 } from '../data/towers.ts';
import { Digits } from '../engine/digits.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { type Look, Sprite } from '../engine/sprite.ts';
import { MergePlaceLight } from './placeLight.ts';
import { COLOUR, onColour } from './style.ts';

/** What a piece looks like, on the field as well as in lists. A piece is a cannon or a tower. */
export interface PieceLook {
  type: PieceType;
  lv: number;
  star: number;
  d: PieceDetail | undefined;
  /** Only in the Fun Challenge: the power, which replaces stars and level. */
  power?: number;
  /** Only in matches: how many other cannons have strengthened this one, which replaces its level. */
  growth?: number | undefined;
}

/** Returns the look of a kind of cannon, given its id. */
export const kindLook = (id: number, star = 0): PieceLook => ({ ...kindOf(id), star, d: undefined });

const TOWERS = ['base', 'poison', 'wind', 'fire', 'light'];

/** Height of the point around which turrets turn, relative to the middle of the pictures, which are 128 x 128. */
const PIVOT = -12;

/** Tint of pieces that are less important than the highlighted ones, but still have to be recognisable. */
export const DIMMED_TINT = 0xc0c4da;

function levelText(lv: number, power: number | undefined, growth: number | undefined): string | number {
  if (growth === undefined) return power || lv;
  return growth ? `+${growth}` : '';
}

/** A cannon or tower with its badge, for grid, field and lists. The turret turns, the emblem on it stays upright. */
export class PieceView extends Node {
  /** The part that turns towards the target and recoils. */
  readonly turret = new Node('turret');
  readonly body = new Node('body');
  readonly badge = new Node('badge');
  readonly #pedestal = new Sprite();
  readonly #stand = new Sprite();
  readonly #barrel = new Sprite();
  readonly #emblem = new Sprite();
  readonly #tower = new Sprite();
  readonly #level = new Digits('', onColour(30), 1);
  readonly #starPicture = new Sprite();
  readonly #starNumber = new Digits('', onColour(26));
  /** Score of a tower. */
  readonly score = new Label('', onColour(24));
  #mark: Look = 'normal';
  #highlight: MergePlaceLight | undefined;
  look: PieceLook | undefined;

  constructor() {
    super();
    this.width = 124;
    this.height = 124;
    this.add(this.body);
    this.body.y = PIVOT;
    for (const part of [this.#pedestal, this.#stand, this.turret, this.#emblem, this.#tower]) this.body.add(part);
    this.turret.add(this.#barrel);
    for (const part of [this.#pedestal, this.#stand, this.#barrel, this.#emblem, this.#tower]) part.y = -PIVOT;
    this.add(this.badge);
    this.badge.place(44, -40);
    this.#level.place(10, 0);
    this.badge.add(this.#level);
    this.badge.add(this.#starPicture);
    this.#starPicture.place(-2, 1);
    this.#starPicture.scale = 1.1;
    this.#starNumber.place(-2, 0);
    this.badge.add(this.#starNumber);
    this.score.place(0, -52);
    this.add(this.score);
  }

  show(look: PieceLook): void {
    this.look = look;
    const tower = look.type === 3;
    this.#tower.active = tower;
    for (const part of [this.#stand, this.turret, this.#emblem]) part.active = !tower;
    if (tower) this.#showTower(look);
    else this.#showCannon(look);
    this.#showBadge(look);
  }

  #showTower({ lv, d }: PieceLook): void {
    const { t: kind, n: score = 0 } = (d as TowerRecord | undefined) ?? { t: 0 };
    this.#tower.picture = `talou/${TOWERS[kind] ?? 'base'}/${Math.min(3, Math.max(1, lv))}`;
    this.#pedestal.picture = '';
    this.score.text = score ? String(score) : '';
    this.score.colour = talouColor2[Math.min(talouColor2.length - 1, Math.floor((4 * score) / 10000))] ?? COLOUR.white;
  }

  #showCannon({ type, lv, d }: PieceLook): void {
    const id = cannonId(type, lv);
    const pedestal = starDetail(d)?.dz;
    this.#stand.picture = `${id}/stand`;
    this.#barrel.picture = `${id}/turret`;
    this.#emblem.picture = `${id}/emblem`;
    this.#pedestal.picture = pedestal === undefined ? '' : `ui/pedestal-${pedestal}`;
    this.score.text = '';
  }

  /** Shows the stars of a cannon or else its level. Towers, gods and demons have no level. */
  #showBadge({ type, lv, star, power, growth }: PieceLook): void {
    const starLook = type !== 3 && star > 0 && power === undefined ? getStarType(star) : undefined;
    this.#starPicture.active = starLook !== undefined;
    this.#starPicture.picture = starLook ? `ui/star-${starLook.type}` : '';
    this.#starNumber.text = starLook ? starLook.num + 1 : '';
    this.#level.text = type === 3 || starLook || isGod(lv) ? '' : levelText(lv, power, growth);
    this.#level.tint = type === 2 ? 0xf0c9ff : 0xffffff;
  }

  /** Shows a kind of cannon by its id, without level and stars. */
  showKind(id: number): void {
    this.show(kindLook(id));
    this.badge.active = false;
  }

  /** `lit` marks a piece that the held one can merge with, `dark` all others. */
  get mark(): Look {
    return this.#mark;
  }
  set mark(look: Look) {
    if (look === this.#mark) return;
    this.#mark = look;
    const parts = [this.#stand, this.#barrel, this.#emblem, this.#tower];
    for (const part of parts) part.look = look === 'grey' ? 'grey' : 'normal';
    for (const part of [...parts, this.#pedestal, this.#starPicture])
      part.tint = look === 'dark' ? DIMMED_TINT : 0xffffff;
    this.#highlight?.destroy();
    this.#highlight = look === 'lit' ? this.add(new MergePlaceLight(this.width, this.height), 0) : undefined;
  }
}
