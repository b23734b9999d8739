import { addBagItemById } from '../core/bag.ts';
import { random } from '../core/chance.ts';
import { getKillMoney } from '../core/economy.ts';
import { NumMath } from '../core/numMath.ts';
import { addQuestNum } from '../core/quests.ts';
import type { BigNum } from '../core/records.ts';
import { ITEM, SET } from '../data/itemIds.ts';
import type { Point } from '../engine/node.ts';
import { fights, Global, game, PlayerInfo } from '../singletons.ts';

/** Factor for the gold of kills with the gold set of the pet equipment. */
const GOLD_SET_FACTOR = 8;

const GIFT_CHANCE = 0.07;
const GIFTS_A_DAY = 100;

const NOTHING: BigNum = { value: 0, unit: 0 };

function killGold(): BigNum {
  const factor =
    ((PlayerInfo.userData.doubleMoney ?? 0) > 0 ? 2 : 1) * (Global.tzSkill === SET.gold ? GOLD_SET_FACTOR : 1);
  return NumMath.multi(getKillMoney(), factor);
}

function dropGift(at: Point): void {
  if (!Global.gameConfig?.sdtg && !Global.test) return;
  if (random() >= GIFT_CHANCE) return;
  const { userData } = PlayerInfo;
  const dropped = Number((userData.sdtgNum ?? 'a0').slice(1)) || 0;
  if (dropped >= GIFTS_A_DAY && !Global.test) return;
  addBagItemById('items', ITEM.festivalGift);
  game.addMoney(NOTHING, at, 'sdtg');
  userData.sdtgNum = `a${dropped + 1}`;
}

/** Counts a kill and gives its gold and gifts. Kills in special fights are only counted. */
export function rewardKill(at: Point): void {
  addQuestNum('killNum', 1);
  if (fights.now) return;
  game.addMoney(killGold(), at);
  dropGift(at);
}
