import { Global, Main } from '../singletons.ts';

const ORDINARY_KINDS = 12;
const TOP_LEVEL = 999;

/** The medal of a type rises with the least researched of its ordinary cannons. */
export function updateMedalBuff(type: 1 | 2): void {
  const { medalConfig, medalBuff } = Global;
  let lowest = Number.POSITIVE_INFINITY;
  for (let kind = 1; kind <= ORDINARY_KINDS; kind++) {
    lowest = Math.min(lowest, Main.getResearchLvById(type, kind) + 1);
  }
  let level = 0;
  while (level < TOP_LEVEL && lowest >= medalConfig.getLvUpNeed(level)) level++;

  medalConfig[type === 1 ? 'cannonLv' : 'magicLv'] = level;
  medalBuff[type === 1 ? 'cannonDamage' : 'magicDamage'] = medalConfig.getBuffPer(level);
}
