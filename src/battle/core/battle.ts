import { mapList } from '../../data/mapLayouts.ts';
import { createField } from './field.ts';
import { createGods } from './gods.ts';
import { createShots, stepCell } from './guns.ts';
import type { Battle, BattleEnv, BattleEvents, Field, Shots } from './model.ts';
import { createRandom } from './random.ts';
import { createWave, sortMonsters, stepWave, tickWave } from './waves.ts';

/** Stacks of great poison that a monster carries at most, to begin with. */
const GREAT_POISONS = 5;

class LiveBattle implements Battle {
  readonly env: BattleEnv;
  readonly say: BattleEvents;
  readonly random: () => number;
  readonly wave = createWave();
  readonly gods = createGods();
  greatPoisonLimit = GREAT_POISONS;
  time = 0;
  field: Field;
  readonly shots: Shots;

  constructor(env: BattleEnv, say: BattleEvents, seed: number) {
    this.env = env;
    this.say = say;
    this.random = createRandom(seed);
    this.field = createField(this, mapList[0], 0);
    this.shots = createShots(this);
  }

  get gameOver(): boolean {
    return this.wave.flashTime > 0;
  }

  step(): void {
    this.time++;
    const { list } = this.field;
    for (let i = 0; i < list.length; i++) stepCell(this, list[i]);
    const cleared = !this.gameOver && !this.env.held && stepWave(this);
    this.shots.step();
    sortMonsters(this.wave);
    // Last of all, for the listener may change the map and build the next wave.
    if (cleared) this.say.cleared();
  }

  tick(): void {
    tickWave(this);
  }
}

/** An empty battlefield; a map is opened on it, then a wave is built. */
export const createBattle = (env: BattleEnv, say: BattleEvents, seed: number): Battle => new LiveBattle(env, say, seed);
