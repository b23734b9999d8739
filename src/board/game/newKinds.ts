import type { WindowKind } from '../../contracts/windows.ts';
import { ZERO } from '../../core/encoding.ts';
import type { ResearchEntry } from '../../core/records.ts';
import { Main, PlayerInfo, Research } from '../../singletons.ts';

/** A kind that the player has never owned. */
export const getNewPao: WindowKind<[id: number]> = {
  waits: true,
  make(id) {
    Main.showFlowTip(`新炮台：${Main.getAttrById(id)?.name}`, 0xffe682, -160, 100, 0.8);
    return undefined;
  },
};

/** Keeps the kinds of cannons that the player has owned, and greets each new one. */
export function checkIsNewPao(type: 1 | 2, level: number): boolean {
  const { researchData } = PlayerInfo;
  const star = level > 12;
  const list: ResearchEntry[] = researchData[`research${star ? 3 : type}`];
  const id = 100 * type + level;
  if (list.some((kind) => kind.id === id)) return false;
  list.push(star ? { id } : { id, lv: ZERO });
  if (!star) list.sort((a, b) => a.id - b.id);
  Research?.updateMedal(type);
  PlayerInfo.saveUserData('researchData');
  Main.open('getNewPao', id);
  return true;
}
