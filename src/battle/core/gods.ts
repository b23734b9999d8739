import type { Battle, Effect, GodBuffs, MapCell } from './model.ts';
import { byStar } from './stars.ts';

/** Duration of an effect that doesn't end. */
const ENDLESS = 99999999;
/** Id of the slow that comes with the poison of cannon 135. */
const AURA_SLOW_ID = 35;

type FieldBuffs = Pick<GodBuffs, 'light' | 'shadow' | 'lightTalent' | 'shadowTalent' | 'markedPoison'> & {
  poisons: boolean;
  slow: number;
};

/** Buffs that each god or demon gives while it is on the field, by cannon id. */
const BUFFS: Record<number, (buffs: FieldBuffs, star: number) => void> = {
  134: (buffs, star) => {
    buffs.light = 1;
    buffs.lightTalent = byStar(star, 1, 2, 3, 4);
  },
  135: (buffs, star) => {
    buffs.poisons = true;
    buffs.slow = byStar(star, 0, 0.1, 0.2, 0.5);
  },
  233: (buffs, star) => {
    buffs.markedPoison = byStar(star, 1, 20, 40, 100);
  },
  234: (buffs, star) => {
    buffs.shadow = 1;
    buffs.shadowTalent = byStar(star, 1, 2, 3, 4);
  },
};

export const createGods = (): GodBuffs => ({
  light: 0,
  shadow: 0,
  lightTalent: 1,
  shadowTalent: 1,
  poison: undefined,
  slow: undefined,
  markedPoison: 1,
  stoppedBySkill15: [],
  stoppedBySkill20: [],
});

function collectBuffs(cells: readonly MapCell[]): FieldBuffs {
  const buffs: FieldBuffs = {
    light: 0,
    shadow: 0,
    lightTalent: 1,
    shadowTalent: 1,
    markedPoison: 1,
    poisons: false,
    slow: 0,
  };
  for (const cell of cells) if (cell.isPao) BUFFS[cell.id]?.(buffs, cell.star);
  return buffs;
}

/**
 * Updates the buffs from the gods and demons on the field. Returns true if a buff has changed. Then the attributes of
 * all cannons have to be recalculated, which also sets damage and source of the poison.
 */
export function refreshGods({ gods, field }: Battle): boolean {
  const { poisons, slow, ...buffs } = collectBuffs(field.list);
  const same =
    gods.light === buffs.light &&
    gods.shadow === buffs.shadow &&
    gods.lightTalent === buffs.lightTalent &&
    gods.shadowTalent === buffs.shadowTalent &&
    gods.markedPoison === buffs.markedPoison &&
    (gods.poison !== undefined) === poisons &&
    (gods.slow?.slow ?? 0) === slow;
  if (same) return false;
  const poison: Effect = { type: 'fieldPoison', time: ENDLESS, damage: { value: 1, unit: 0 } };
  Object.assign(gods, buffs);
  gods.poison = poisons ? poison : undefined;
  gods.slow = slow > 0 ? { type: 'slow', slow, time: ENDLESS, id: AURA_SLOW_ID } : undefined;
  return true;
}
