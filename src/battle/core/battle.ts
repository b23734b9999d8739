import { mapList } from '../../data/mapLayouts.ts';
import { stepCell } from './cellPieces.ts';
import { createField } from './field.ts';
import { lossTo, reportEnd, stepTimeLimit } from './fights.ts';
import { createGods } from './gods.ts';
import type { Battle, BattleEnv, BattleEvents, BattlePet, Field, Fight, FightResult, PetShot, Shots } from './model.ts';
import { PetBullet } from './petBullet.ts';
import { createRandom } from './random.ts';
import { createShots, launch } from './shots.ts';
import { createWave, sortMonsters, stepWave, tickWave } from './waves.ts';

/** Initial maximum number of `greatPoison` stacks on a monster. */
const GREAT_POISONS = 5;

const CLEARED: FightResult = { won: true };

class LiveBattle implements Battle {
  readonly env: BattleEnv;
  readonly events: BattleEvents;
  readonly random: () => number;
  readonly wave = createWave();
  readonly gods = createGods();
  greatPoisonLimit = GREAT_POISONS;
  time = 0;
  field: Field;
  fight: Fight | undefined;
  pet: BattlePet | undefined;
  readonly shots: Shots;

  constructor(env: BattleEnv, events: BattleEvents, seed: number) {
    this.env = env;
    this.events = events;
    this.random = createRandom(seed);
    this.field = createField(this, mapList[0], 0);
    this.shots = createShots(this);
  }

  get gameOver(): boolean {
    return this.wave.flashTime > 0;
  }

  step(): void {
    this.time++;
    if (this.pet) this.stepPet(this.pet);
    const { list } = this.field;
    for (let i = 0; i < list.length; i++) stepCell(this, list[i]);
    const result = this.stepWave();
    this.shots.step();
    sortMonsters(this.wave);
    // This has to come last: the callback may change the map and build the next wave.
    if (result) reportEnd(this, result);
  }

  private stepPet(pet: BattlePet): void {
    const { fight, env } = this;
    pet.isFighting = fight ? fight.pet && fight.running : !env.editing;
    if (pet.isFighting) pet.step(this);
  }

  /** Runs one step of the monsters. Returns the result if the wave has just ended. */
  private stepWave(): FightResult | undefined {
    if (this.gameOver || this.env.wavePaused) return undefined;
    return stepWave(this) ? CLEARED : stepTimeLimit(this);
  }

  firePetBullet(shot: PetShot): void {
    if (this.pet) launch(this, PetBullet).initFrom(this.pet, shot);
  }

  tick(): void {
    const winner = tickWave(this);
    if (winner) reportEnd(this, lossTo(winner));
  }
}

/** Creates a battle with an empty field. Open a map on it first, then build a wave. */
export const createBattle = (env: BattleEnv, events: BattleEvents, seed: number): Battle =>
  new LiveBattle(env, events, seed);
