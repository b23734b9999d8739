import type { TowerBuff } from '../contracts/global.ts';
import type { TowerRecord, TowerSkill } from '../core/records.ts';
import { noTowerBuff } from '../data/towers.ts';
import { boxsMap, Global, Main, monsters, PlayerInfo } from '../singletons.ts';

/**
 * Each pair of bonuses belongs to three consecutive skill numbers: the first skill increases both bonuses, the second
 * only the first one, the third only the second one.
 */
const BUFFS: readonly (readonly [keyof TowerBuff, keyof TowerBuff])[] = [
  ['guaiHp', 'bossHp'],
  ['cannonGs', 'magicGs'],
  ['cannonDa', 'magicDa'],
  ['cannonBj', 'magicBj'],
];

const HIT_POINTS: readonly (keyof TowerBuff)[] = ['bossHp', 'guaiHp'];

function add(sum: TowerBuff, [skill, value]: TowerSkill): void {
  const [first, second] = BUFFS[Math.floor(skill / 3)];
  const variant = skill % 3;
  if (variant !== 2) sum[first] += value;
  if (variant !== 1) sum[second] += value;
}

/** Sums up the bonuses of all towers. Side skills always count, main skills only for towers on the field. */
export function sumTowers(): TowerBuff {
  const sum: TowerBuff = { ...noTowerBuff };
  const { haveBoxType3, mapBox } = PlayerInfo.boxData;
  const addSideSkills = (tower: TowerRecord | undefined) => {
    for (const skill of tower?.f ?? []) add(sum, skill);
  };
  for (const { d } of haveBoxType3) addSideSkills(d as TowerRecord);
  for (const { type, lv, d } of mapBox) {
    if (type !== 3) continue;
    const tower = d as TowerRecord | undefined;
    if (tower?.z) add(sum, [tower.z[0], (tower.z[1] * lv) / Global.talouMaxLv]);
    addSideSkills(tower);
  }
  return sum;
}

/** Recalculates the tower bonuses and updates the battle if they have changed. Runs every second. */
export function countTalouBuff(): void {
  const sum = sumTowers();
  const { talouBuff } = Global;
  const changed = (Object.keys(sum) as (keyof TowerBuff)[]).filter((key) => sum[key] !== talouBuff[key]);
  Object.assign(talouBuff, sum);
  if (changed.length === 0 || !Main.loaded) return;
  if (changed.some((key) => HIT_POINTS.includes(key))) monsters.setTalouBuff();
  if (changed.some((key) => !HIT_POINTS.includes(key))) boxsMap.updateStoneOrResearchBuff();
}
