import { NumMath } from '../core/numMath.ts';
import type { BigNum } from '../core/records.ts';
import { PAGE } from '../data/pages.ts';
import { tickCount } from '../engine/clock.ts';
import type { Node } from '../engine/node.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../singletons.ts';
import type { Colour, Monster } from './core/model.ts';

/** Minimum number of ticks between two large numbers. Critical hits in between are shown at normal size. */
const LARGE_NUMBER_INTERVAL = 20;

/** Returns whether the damage of a hit is shown. `share` is its part of the monster's full hit points. */
export function isNumberShown(share: number): boolean {
  if (Global.tiaozhanStart) return true;
  if (game.sltBoxs) return !game.tiaoguo && !game.sltDamageHide;
  const { b_damageHide, b_damageHide2 } = PlayerInfo.gameSet;
  if (bottom.nowPage !== PAGE.battle || b_damageHide2 || Main.hidden) return false;
  return !b_damageHide || share >= Global.damageHideBasePer;
}

/** Maximum length of a number. */
const MAX_LENGTH = 5;

function shortText({ value, unit }: BigNum): string {
  if (unit === 0 && value >= 10 ** MAX_LENGTH) return shortText({ value: value / 1e6, unit: 1 });
  if (unit === 0) return String(Math.floor(value));
  const name = NumMath.UNIT[unit];
  // The number is larger than the largest unit.
  if (name === undefined) return '∞';
  const whole = value < 10 ? 1 : value < 100 ? 2 : 3;
  const step = 10 ** Math.max(0, MAX_LENGTH - name.length - whole - 1);
  return Math.floor(value * step) / step + name;
}

/** Shows the damage of hits as numbers above the monsters. */
export class HitNumbers {
  readonly #mapNode: Node;
  #lastLarge = Number.NEGATIVE_INFINITY;

  constructor(mapNode: Node) {
    this.#mapNode = mapNode;
  }

  show(monster: Monster, damage: BigNum, colour: Colour, crit: boolean, share: number): void {
    if (!isNumberShown(share)) return;
    const isLarge = crit && tickCount() - this.#lastLarge >= LARGE_NUMBER_INTERVAL;
    if (isLarge) this.#lastLarge = tickCount();
    this.#showText(monster, shortText(damage), colour, isLarge);
  }

  showDodge(monster: Monster): void {
    if (isNumberShown(0)) this.#showText(monster, '0', 0xffffff, false);
  }

  /** Shows a number at a random position above the monster. */
  #showText({ x, y, volume }: Monster, text: string, colour: Colour, isLarge: boolean): void {
    const place = { x: x + (Math.random() - 0.5) * volume, y: y + volume * (0.9 + 0.4 * Math.random()) };
    // Damage instead of a gain, on the battle page, at the scale of the field.
    game.showHitTip(text, this.#mapNode.toWorld(place), colour, isLarge, false, undefined, true);
  }
}
