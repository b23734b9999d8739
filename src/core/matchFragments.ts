import { type MatchSkill, type MatchTech, matchSkills, matchTechs } from '../data/matchSkills.ts';
import { PlayerInfo } from '../singletons.ts';
import { random } from './chance.ts';
import { type B64TagNum, decodeTagNum } from './encoding.ts';
import type { Gain } from './gains.ts';

/** Diamonds for each fragment that the player has no more use for. */
const DIAMONDS = 50;

/** Fragments that the player still needs, with one entry for each skill or technology. */
type Missing = { id: number; num: number }[];

/** Returns what is missing for the skills or technologies in a table. `firstId` is added to their ids. */
function missingIn(
  table: Readonly<Record<number, MatchSkill | MatchTech>>,
  firstId: number,
  unlocked: readonly number[],
  owned: Record<string, B64TagNum>,
): Missing {
  return Object.entries(table).flatMap(([key, { fragments = 0 }]) => {
    const id = Number(key);
    const num = fragments - decodeTagNum(owned[id]);
    return num > 0 && !unlocked.includes(id) ? [{ id: firstId + id, num }] : [];
  });
}

function missingFragments(): [skills: Missing, techs: Missing] {
  const { skillHave, skillSuip, bdHave, bdSuip } = PlayerInfo.userData.pvpData;
  return [missingIn(matchSkills, 8000, skillHave, skillSuip), missingIn(matchTechs, 9000, bdHave, bdSuip)];
}

export const hasAllFragments = (): boolean => missingFragments().every((list) => list.length === 0);

/** Draws random fragments that the player still needs. Once there are none left, the rest becomes diamonds. */
export function drawFragments(count: number): Gain[] {
  const lists = missingFragments();
  const drawn = new Map<number, number>();
  let left = count;
  while (left > 0 && lists.some((list) => list.length > 0)) {
    const chosen = random() < 0.5 ? 0 : 1;
    const list = lists[chosen].length > 0 ? lists[chosen] : lists[1 - chosen];
    const index = Math.floor(random() * list.length);
    const fragment = list[index];
    drawn.set(fragment.id, (drawn.get(fragment.id) ?? 0) + 1);
    fragment.num--;
    if (fragment.num === 0) list.splice(index, 1);
    left--;
  }
  const gains = [...drawn].map(([id, num]): Gain => ({ kind: 'item', id, num }));
  if (left > 0) gains.push({ kind: 'diamond', num: DIAMONDS * left });
  return gains;
}
