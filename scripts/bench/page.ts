import type { RoadMonster } from '../../src/battle/core/monster.ts';
import type { Screen } from '../../src/engine/screen.ts';
import { game, monsters, runs } from '../../src/singletons.ts';

/** Runs in the page of the game, after a browser has opened the battle there. */

/** Ticks until all object pools have reached their final size. */
const WARM_UP = 18_000;
/** 20 seconds. */
const FRAMES = 1200;
const TEN_MINUTES = 36_000;
/** Time limit in ms for each of the three parts. A busy machine measures less. */
const MAX_MS = 7_000;

const { screen, gc } = globalThis as never as { screen: Screen; gc(): void };

const nextFrame = (): Promise<unknown> => new Promise(requestAnimationFrame);

/** Heals the monsters and returns them to the start, so that they neither die nor arrive. */
function keepMonstersAlive(): void {
  for (const monster of monsters.monstersJs as RoadMonster[]) {
    monster.hp = monster.fullHp;
    if (monster.next < monster.way.length - 1) continue;
    monster.next = 1;
    monster.x = monster.way[0].x;
    monster.y = monster.way[0].y;
  }
}

function frame(): number {
  keepMonstersAlive();
  const from = performance.now();
  screen.stage.tick();
  screen.draw();
  return performance.now() - from;
}

/** Counts how often the draw list of the page is rebuilt. Layers that are drawn separately have their own lists. */
function countRebuilds(): () => number {
  const list = screen.stage.root.rootView!.renderGroup.instructionSet;
  const reset = list.reset.bind(list);
  let count = 0;
  list.reset = () => {
    count++;
    reset();
  };
  return () => count;
}

function heap(): number {
  gc();
  return (performance as never as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize / 1024;
}

/** Simulates up to this many ticks and returns how many there was time for. */
async function simulate(ticks: number): Promise<number> {
  const until = performance.now() + MAX_MS;
  let i = 0;
  for (; i < ticks && performance.now() < until; i++) {
    keepMonstersAlive();
    screen.stage.tick();
    if (i % 30 === 0) screen.draw();
    if (i % 300 === 0) await nextFrame();
  }
  return i;
}

export async function measurePage() {
  screen.pause();
  game.doubleSpeed = 2;
  for (const run of Object.values(runs)) run.add(3600);
  await simulate(WARM_UP);
  const rebuilds = countRebuilds();
  const times: number[] = [];
  const until = performance.now() + MAX_MS;
  while (times.length < FRAMES && performance.now() < until) {
    times.push(frame());
    await nextFrame();
  }
  const rebuilt = rebuilds();
  times.sort((a, b) => a - b);
  const before = heap();
  const passed = await simulate(TEN_MINUTES);
  return {
    monsters: monsters.monstersJs.length,
    median: times[times.length >> 1],
    slow: times[Math.floor(times.length * 0.99)],
    rebuilt,
    seconds: times.length / 60,
    minutes: passed / 3600,
    growth: heap() - before,
  };
}
