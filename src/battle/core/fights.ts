import type { FieldPiece } from '../../contracts/battlePage.ts';
import { NumMath } from '../../core/numMath.ts';
import { placePiece } from './cellPieces.ts';
import type { Battle, Fight, FightKind, FightMap, FightResult, FightWave, Monster } from './model.ts';
import { type FieldRecords, openMap, openOwnField } from './ownField.ts';
import { buildFightWave, dropWave } from './waves.ts';

/** Special fights: each has its own map and wave, then the game returns to the player's own field. */

const RULES: Readonly<Record<FightKind, Pick<Fight, 'levelsOnly' | 'pet'>>> = {
  challenge: { levelsOnly: true, pet: false },
  slt: { levelsOnly: false, pet: false },
  mowang: { levelsOnly: false, pet: true },
};

const STEPS_PER_SECOND = 60;

/** Opens the map of a special fight. Monsters don't come before `startFight`. */
export function openFight(battle: Battle, map: FightMap): void {
  const { kind } = map;
  const limit = Number.POSITIVE_INFINITY;
  battle.fight = { kind, ...RULES[kind], running: false, time: 0, limit, traits: {}, losses: 0 };
  dropWave(battle);
  openMap(battle, map);
}

/** Starts the wave of the open fight. Can be called again for another attempt. */
export function startFight(battle: Battle, wave: FightWave): void {
  const { fight } = battle;
  if (!fight) return;
  dropWave(battle);
  fight.running = true;
  fight.time = 0;
  if ('stage' in wave) {
    fight.traits = wave.stage;
    fight.losses = wave.losses ?? 0;
    fight.limit = wave.stage.timeLimit * STEPS_PER_SECOND;
  }
  if (fight.levelsOnly) resetCannons(battle);
  buildFightWave(battle, wave);
}

/** Resets all cannons, so that the same placement always gives the same result in the Fun Challenge. */
function resetCannons(battle: Battle): void {
  for (const cell of battle.field.list) {
    const { type, lv, d } = cell as FieldPiece;
    if (cell.isPao) placePiece(battle, cell, { type, lv, d });
  }
}

/** Returns to the player's own field, without a wave. */
export function leaveFight(battle: Battle, records: FieldRecords): void {
  battle.fight = undefined;
  dropWave(battle);
  openOwnField(battle, records);
}

export const lossTo = ({ hp, fullHp }: Monster): FightResult => ({
  won: false,
  hp,
  damage: NumMath.minuse(fullHp, hp),
});

/**
 * Advances the time limit of a fight by one step. When the time is up, the fight is lost to a monster on the field or,
 * if there is none, to one that is still to come.
 */
export function stepTimeLimit({ fight, wave }: Battle): FightResult | undefined {
  if (!fight?.running || wave.escapeTime > 0 || ++fight.time < fight.limit) return undefined;
  const last = wave.monstersJs.findLast((monster) => !monster.die);
  if (last) return lossTo(last);
  const waiting = wave.portals.find(({ entry }) => entry)?.entry;
  const next = waiting ?? (wave.allAdd ? undefined : wave.monsterList.at(-1));
  return next && { won: false, hp: next.hp, damage: { value: 0, unit: 0 } };
}

/** Reports the end of a wave: the result of a special fight, or a won or lost stage. */
export function reportEnd(battle: Battle, result: FightResult): void {
  const { fight, events } = battle;
  if (fight) {
    fight.running = false;
    dropWave(battle);
    events.ended(result);
  } else if (result.won) events.cleared();
  else events.lost();
}
