/*
 * Builds a single battle at top level, places an army and monsters spread along three roads, and
 * steps it for one untimed round followed by the timed ones. The same battle carries on through
 * all rounds, and monsters close to the end of their road go back to its start, so the load stays
 * similar. The heap is read before and after the timed rounds, and exceeding either limit sets a
 * failing exit code.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { createBattle } from '../src/battle/core/battle.ts';
import type { Battle, BattleEvents } from '../src/battle/core/model.ts';
import type { RoadMonster } from '../src/battle/core/monster.ts';
import { openMap } from '../src/battle/core/ownField.ts';
import { addMonster } from '../src/battle/core/waves.ts';
import { encodeNum } from '../src/core/encoding.ts';
import type { MapRecord } from '../src/core/records.ts';
import { paoType } from '../src/data/cannons.ts';
import { mapList } from '../src/data/mapLayouts.ts';
import { createEnv } from '../tests/battle/fixture.ts';

/**
 * Measures the largest battle of a late player, without a screen. A minute of game time must take less than a quarter
 * of a second, and memory must not grow. Usage: `npx tsx scripts/benchBattle.ts`
 */

const STEPS = 3600;
const ROUNDS = 21;
const MAX_MS = 250;
const MAX_GROWTH_KB = 1024;
const CANNONS = 54;
const MONSTERS = 25;

const NOTHING = () => {};
/**
 * Reading any property yields a function that does nothing, so the battle can report whatever
 * event it likes.
 */
const NO_EVENTS = new Proxy({}, { get: () => NOTHING }) as BattleEvents;

/**
 * The keys are numbers, because a Map would not find the number 113 under the text "113".
 */
const rows = new Map(paoType.map((row) => [Number(row.id), row]));

const env = createEnv({ stage: 12500, doubleDamage: true, tzSkill: 5, getAttrById: (id) => rows.get(id) });

/** Returns one of each god and demon, then star cannons of all kinds with 1 to 9 stars. Ten cannons have orbs. */
function createArmy(): MapRecord[] {
  const stars = [...rows.keys()].filter((id) => id % 100 > 12 && id % 100 < 19);
  const gods = [...rows.keys()].filter((id) => id % 100 > 30);
  // Gods and demons come first and the star cannons, repeated in turn, fill up the rest to 54.
  const ids = [...gods, ...Array.from({ length: CANNONS - gods.length }, (_, i) => stars[i % stars.length])];
  const cells = mapList[29].initialBoxs;
  return ids.map((id, i) => {
    // Stars run from 1 to 9 and start over, so index 8 gets 9 and index 9 gets 1. Every fifth
    // piece has orbs: index 4 gets "0_12", index 9 gets "1_12". For the others the spread value is
    // false, which adds no field.
    const d = { i, l: encodeNum(200), star: encodeNum(1 + (i % 9)), ...(i % 5 === 4 && { fq: `${(i - 4) / 5}_12` }) };
    return { type: id < 200 ? 1 : 2, lv: id % 100, x: cells[i].x, y: cells[i].y, d };
  });
}

function goBackToStart(monster: RoadMonster): void {
  monster.hp = monster.fullHp;
  monster.next = 1;
  monster.x = monster.way[0].x;
  monster.y = monster.way[0].y;
  // The full road is one cell less than its points: 10 points make 9 cells. It has to be restored
  // together with the position.
  monster.roadLong = (monster.way.length - 1) * monster.battle.field.cellSize;
}

function run(battle: Battle): void {
  for (let i = 0; i < STEPS; i++) {
    battle.step();
    for (const monster of battle.wave.monstersJs as RoadMonster[]) {
      // Checked after each step, so a monster turns back while it is still heading for the last
      // point.
      if (monster.next === monster.way.length - 1) goBackToStart(monster);
    }
  }
}

const battle = createBattle(env, NO_EVENTS, 7);
openMap(battle, { layout: mapList[29], roads: mapList[29].initialPath, pieces: createArmy() });
for (let i = 0; i < MONSTERS; i++) {
  const roadIndex = ((i % 3) + 1) as 1 | 2 | 3;
  const monster = addMonster(battle, { hp: { value: 500, unit: 5000 }, speed: 0.4, type: 2, roadIndex }) as RoadMonster;
  // The offset keeps monsters off the last stretch: counted from 1 on a road of 10 points, the
  // next point is at most 8, not 9.
  monster.next += i % (monster.way.length - 2);
  monster.x = monster.way[monster.next - 1].x;
  monster.y = monster.way[monster.next - 1].y;
}

setFlagsFromString('--expose_gc');
/**
 * V8 adds gc only to contexts created after the flag is set, hence the new context.
 */
const collectGarbage = runInNewContext('gc') as () => void;
const heap = () => {
  collectGarbage();
  return process.memoryUsage().heapUsed / 1024;
};

// This round lets code get compiled and lists fill up before the first heap reading.
run(battle);
const before = heap();
const times: number[] = [];
for (let i = 0; i < ROUNDS; i++) {
  const start = performance.now();
  run(battle);
  times.push(performance.now() - start);
}
const growth = heap() - before;
const median = times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)];
const orbs = battle.shots.list.filter(({ kind }) => kind === 'orb').length;
console.log(`${CANNONS} cannons, ${orbs} orbs, ${battle.wave.monstersJs.length} monsters`);
console.log(`${STEPS} steps: ${median.toFixed(0)} ms at the median (at most ${MAX_MS})`);
console.log(`memory after ${ROUNDS} minutes: ${growth.toFixed(0)} KB more (at most ${MAX_GROWTH_KB})`);
if (median > MAX_MS || growth > MAX_GROWTH_KB) process.exitCode = 1;
