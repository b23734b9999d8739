import type { Battle, Effect, GodBuffs, MapCell } from './model.ts';
import { byStar } from './stars.ts';

/** Never ends. */
const ENDLESS = 99999999;
/** Origin of the slow that comes with the poison of cannon 135. */
const AURA_SLOW = 35;

type Standing = Pick<GodBuffs, 'cannon' | 'magic' | 'cannonTf' | 'magicTf' | 'bjPoision'> & {
  poisons: boolean;
  slow: number;
};

/** What each god or demon gives while it stands, by cannon id. */
const GIFTS: Record<number, (standing: Standing, star: number) => void> = {
  134: (standing, star) => {
    standing.cannon = 1;
    standing.cannonTf = byStar(star, 1, 2, 3, 4);
  },
  135: (standing, star) => {
    standing.poisons = true;
    standing.slow = byStar(star, 0, 0.1, 0.2, 0.5);
  },
  233: (standing, star) => {
    standing.bjPoision = byStar(star, 1, 20, 40, 100);
  },
  234: (standing, star) => {
    standing.magic = 1;
    standing.magicTf = byStar(star, 1, 2, 3, 4);
  },
};

export const createGods = (): GodBuffs => ({
  cannon: 0,
  magic: 0,
  cannonTf: 1,
  magicTf: 1,
  poision: undefined,
  xjPossion: undefined,
  bjPoision: 1,
  yunListForSkill15: [],
  yunListForSkill20: [],
});

function readStanding(cells: readonly MapCell[]): Standing {
  const standing: Standing = { cannon: 0, magic: 0, cannonTf: 1, magicTf: 1, bjPoision: 1, poisons: false, slow: 0 };
  for (const cell of cells) if (cell.isPao) GIFTS[cell.id]?.(standing, cell.star);
  return standing;
}

/**
 * Brings the buffs of gods and demons up to what stands on the field. True when one changed: then every cannon's
 * attributes are to be computed anew, which also gives the poison its damage and its source.
 */
export function refreshGods({ gods, field }: Battle): boolean {
  const { poisons, slow, ...rest } = readStanding(field.list);
  const same =
    gods.cannon === rest.cannon &&
    gods.magic === rest.magic &&
    gods.cannonTf === rest.cannonTf &&
    gods.magicTf === rest.magicTf &&
    gods.bjPoision === rest.bjPoision &&
    (gods.poision !== undefined) === poisons &&
    (gods.xjPossion?.slow ?? 0) === slow;
  if (same) return false;
  const poison: Effect = { type: 'chengPoision', time: ENDLESS, damage: { value: 1, unit: 0 } };
  Object.assign(gods, rest);
  gods.poision = poisons ? poison : undefined;
  gods.xjPossion = slow > 0 ? { type: 'slow', slow, time: ENDLESS, id: AURA_SLOW } : undefined;
  return true;
}
