import { NumMath } from '../core/numMath.ts';
import type { BigNum } from '../core/records.ts';
import type { Node } from '../engine/node.ts';
import { bottom, Global, game, PlayerInfo, Research } from '../singletons.ts';
import type { Colour, Monster } from './core/model.ts';

/** Whether a hit gets a number; `share` is its part of the monster's full hit points. */
export function isNumberShown(share: number): boolean {
  if (Global.tiaozhanStart) return true;
  if (game.sltBoxs && !game.tiaoguo && !game.sltDamageHide) return true;
  const { b_damageHide, b_damageHide2 } = PlayerInfo.gameSet;
  if (bottom.nowPage !== 2 || b_damageHide2 || Research?.detailsNode?.active) return false;
  return !b_damageHide || share >= Global.damageHideBasePer;
}

/** Three digits are read at a glance, and long numbers would cover a small field. */
function shortText({ value, unit }: BigNum): string {
  return NumMath.numToString({ value: unit > 0 ? Number(value.toPrecision(3)) : value, unit });
}

/** Over the monster's head, a little to either side. */
function rise(mapNode: Node, { x, y, volume }: Monster, text: string, colour: Colour, crit: boolean): void {
  const place = { x: x + (Math.random() - 0.5) * volume, y: y + volume * (0.9 + 0.4 * Math.random()) };
  game.showHitTip(text, mapNode.toWorld(place), colour, crit, false, undefined, true);
}

export function showDamage(
  mapNode: Node,
  monster: Monster,
  damage: BigNum,
  colour: Colour,
  crit: boolean,
  share: number,
): void {
  if (isNumberShown(share)) rise(mapNode, monster, shortText(damage), colour, crit);
}

export function showDodge(mapNode: Node, monster: Monster): void {
  if (!game.sltDamageHide) rise(mapNode, monster, '0', 0xffffff, false);
}
