import type { FieldPiece } from '../../contracts/board.ts';
import { NumMath } from '../../core/numMath.ts';
import { placePiece } from './guns.ts';
import { type HomeRecords, openHome, openMap } from './home.ts';
import type { Battle, Fight, FightKind, FightMap, FightResult, FightWave, Monster } from './model.ts';
import { buildFightWave, dropWave } from './waves.ts';

/** Special fights: on a map of their own, with a wave of their own, and back home. */

const RULES: Readonly<Record<FightKind, Pick<Fight, 'levelsOnly' | 'pet'>>> = {
  challenge: { levelsOnly: true, pet: false },
  slt: { levelsOnly: false, pet: false },
  mowang: { levelsOnly: false, pet: true },
};

const STEPS_A_SECOND = 60;

/** Nobody comes to the new map before the fight starts. */
export function openFight(battle: Battle, map: FightMap): void {
  const { kind } = map;
  const limit = Number.POSITIVE_INFINITY;
  battle.fight = { kind, ...RULES[kind], running: false, time: 0, limit, traits: {}, losses: 0 };
  dropWave(battle);
  openMap(battle, map);
}

/** Sends the wave, as often as the player likes. */
export function startFight(battle: Battle, wave: FightWave): void {
  const { fight } = battle;
  if (!fight) return;
  dropWave(battle);
  fight.running = true;
  fight.time = 0;
  if ('stage' in wave) {
    fight.traits = wave.stage;
    fight.losses = wave.losses ?? 0;
    fight.limit = wave.stage.timeLimit * STEPS_A_SECOND;
  }
  if (fight.levelsOnly) rearm(battle);
  buildFightWave(battle, wave);
}

/** A puzzle comes out alike however long its cannons have been looking about. */
function rearm(battle: Battle): void {
  for (const cell of battle.field.list) {
    const { type, lv, d } = cell as FieldPiece;
    if (cell.isPao) placePiece(battle, cell, { type, lv, d });
  }
}

/** Back to the player's own field, where the next wave waits to be built. As `openHome`. */
export function leaveFight(battle: Battle, records: HomeRecords): boolean {
  battle.fight = undefined;
  dropWave(battle);
  return openHome(battle, records);
}

export const lossTo = ({ hp, oHp }: Monster): FightResult => ({ won: false, hp, damage: NumMath.minuse(oHp, hp) });

/** One step of the clock. When it has run out, whoever is there has won, and so has who was still to come. */
export function stepClock({ fight, wave }: Battle): FightResult | undefined {
  if (!fight?.running || wave.escapeTime > 0 || ++fight.time < fight.limit) return undefined;
  const last = wave.monstersJs.findLast((monster) => !monster.die);
  if (last) return lossTo(last);
  const next = wave.portals.find(({ entry }) => entry)?.entry ?? (wave.allAdd ? undefined : wave.monsterList.at(-1));
  return next && { won: false, hp: next.hp, damage: { value: 0, unit: 0 } };
}

/** Tells how the wave went: to the fight that sent it, or to the stage. */
export function tellEnd(battle: Battle, result: FightResult): void {
  const { fight, say } = battle;
  if (fight) {
    fight.running = false;
    dropWave(battle);
    say.ended(result);
  } else if (result.won) say.cleared();
  else say.lost();
}
