import { NumMath } from '../../core/numMath.ts';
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
  buildFightWave(battle, wave);
}

/** Back to the player's own field, where the next wave waits to be built. As `openHome`. */
export function leaveFight(battle: Battle, records: HomeRecords): boolean {
  battle.fight = undefined;
  dropWave(battle);
  return openHome(battle, records);
}

export const lossTo = ({ hp, oHp }: Monster): FightResult => ({ won: false, hp, damage: NumMath.minuse(oHp, hp) });

/** One step of the clock. Whoever is there at the moment when it runs out has won. */
export function stepClock({ fight, wave }: Battle): FightResult | undefined {
  if (!fight?.running || wave.escapeTime > 0 || ++fight.time !== fight.limit) return undefined;
  const last = wave.monstersJs.findLast((monster) => !monster.die);
  return last && lossTo(last);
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
