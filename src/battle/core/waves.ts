import { resetForWave } from './cellPieces.ts';
import { DEATH_TIME, DEFEAT_TICKS, ESCAPE_TICKS, PORTAL_DELAY } from './constants.ts';
import type { Battle, FightWave, Monster, Portal, Wave, WaveEntry } from './model.ts';
import { RoadMonster } from './monster.ts';
import { fixedWave, stageWave, trialWave, type WaveList } from './waveLists.ts';

/** Duration of the introduction before a stage's wave, in steps. */
const HEAD_TIME = 84;
/** Steps from the end of the introduction to the first monster. */
const FIRST_RELEASE = 90;
/** How much sooner the first monster of a trial comes, in steps. */
const TRIAL_LEAD = 130;

export const createWave = (): Wave => ({
  monsterList: [],
  listIndex: 0,
  allAdd: true,
  time: 0,
  headTime: HEAD_TIME,
  bossTime: 0,
  addTime: FIRST_RELEASE,
  monsterCount: 0,
  monstersJs: [],
  focusMonster: undefined,
  portals: [1, 2, 3].map(() => ({ entry: undefined, wait: 0 })),
  escapeTime: 0,
  flashTime: 0,
  over: true,
  lastSerial: 0,
});

/** Builds the wave of the current stage. Does nothing during a special fight. */
export function buildWave(battle: Battle): void {
  const { env, field, fight } = battle;
  if (!fight) startWave(battle, stageWave(env.stage + 1, env, field.mapIndex, battle.random), 0);
}

/** Builds the wave of a special fight, without the introduction and its banner. */
export function buildFightWave(battle: Battle, wave: FightWave): void {
  const { env, field, fight } = battle;
  if ('monsters' in wave) startWave(battle, fixedWave(wave.monsters), HEAD_TIME);
  else startWave(battle, trialWave(fight!.kind, wave, env, field.mapIndex), HEAD_TIME + TRIAL_LEAD);
}

/** Starts a wave. `time` is the initial value of its clock: special fights skip the introduction. */
function startWave(battle: Battle, { entries, bossTime }: WaveList, time: number): void {
  const { wave, gods, field, pet } = battle;
  wave.monsterList = entries;
  wave.monsterCount = entries.length;
  wave.listIndex = 0;
  wave.allAdd = false;
  wave.over = false;
  wave.time = time;
  wave.bossTime = bossTime;
  wave.addTime = FIRST_RELEASE;
  focusOn(battle, undefined);
  gods.stoppedBySkill15.length = 0;
  gods.stoppedBySkill20.length = 0;
  for (const cell of field.list) if (cell.isPao) resetForWave(battle, cell);
  pet?.newStageTurn(battle);
}

/** Runs one battle step of the wave. Returns true when it has just been cleared. */
export function stepWave(battle: Battle): boolean {
  const { wave } = battle;
  const { monstersJs, portals } = wave;
  for (let i = monstersJs.length - 1; i >= 0; i--) {
    const monster = monstersJs[i];
    monster.step();
    if (monster.die && monster.time >= DEATH_TIME) monstersJs.splice(i, 1);
    else if (monster.arrived && wave.escapeTime === 0) startEscape(battle);
  }
  for (let i = 0; i < portals.length; i++) {
    const portal = portals[i];
    if (portal.entry && --portal.wait <= 0) spawnFrom(battle, portal);
  }
  if (!wave.allAdd) stepReleases(battle);
  if (wave.over || !isFieldEmpty(wave)) return false;
  wave.over = true;
  return true;
}

/** Returns whether there is no monster on the field and none to come. */
export function isFieldEmpty({ allAdd, monstersJs, portals }: Wave): boolean {
  if (!allAdd || monstersJs.length > 0) return false;
  for (const portal of portals) if (portal.entry) return false;
  return true;
}

function stepReleases(battle: Battle): void {
  const { wave, env, events } = battle;
  if (wave.time === wave.headTime / 2) {
    const stage = env.stage + 1;
    events.banner(`关卡 ${stage}`, stage % 5 === 0);
  } else {
    const start = wave.headTime + wave.bossTime;
    const waited = wave.time - start;
    if (waited > 0 && waited % wave.addTime === 0) {
      releaseNext(battle);
      wave.time = start;
    }
  }
  wave.time++;
}

function releaseNext(battle: Battle): void {
  const { wave, field } = battle;
  const entry = wave.monsterList[wave.listIndex];
  if (entry) {
    entry.roadIndex = ((wave.listIndex % (field.layout.roads ?? 1)) + 1) as WaveEntry['roadIndex'];
    openPortal(battle, entry);
  }
  wave.listIndex++;
  const next = wave.monsterList[wave.listIndex];
  // The next monster comes when this one has walked half a cell; a boss comes after a whole one.
  if (!entry || !next) wave.allAdd = true;
  else wave.addTime = next.type >= 2 ? 60 * Math.round(1 / entry.speed) : Math.round((0.5 / entry.speed) * 60);
}

/**
 * Opens the portal for a monster. If another one is still waiting there, it appears at once. Does nothing if the
 * monster's road doesn't exist.
 */
function openPortal(battle: Battle, entry: WaveEntry): void {
  const portal = battle.wave.portals[entry.roadIndex - 1];
  if (portal.entry) spawnFrom(battle, portal);
  if (battle.field.roadPos[entry.roadIndex - 1].length === 0) return;
  portal.entry = entry;
  portal.wait = PORTAL_DELAY;
  battle.events.portal(entry.roadIndex);
}

function spawnFrom(battle: Battle, portal: Portal): void {
  const { entry } = portal;
  portal.entry = undefined;
  if (!entry) return;
  battle.events.sound('born');
  addMonster(battle, entry);
}

/** Puts a monster at the start of its road. */
export function addMonster(battle: Battle, entry: WaveEntry): Monster {
  const monster = new RoadMonster(battle, entry, ++battle.wave.lastSerial);
  battle.wave.monstersJs.push(monster);
  return monster;
}

/**
 * Sorts living monsters before dead ones, then by their distance to the end. This is an insertion sort, because the
 * order hardly changes between two steps.
 */
export function sortMonsters({ monstersJs }: Wave): void {
  for (let i = 1; i < monstersJs.length; i++) {
    const monster = monstersJs[i];
    let at = i;
    while (at > 0 && comesBefore(monster, monstersJs[at - 1])) {
      monstersJs[at] = monstersJs[at - 1];
      at--;
    }
    monstersJs[at] = monster;
  }
}

const comesBefore = (a: Monster, b: Monster): boolean => (a.die === b.die ? a.roadLong < b.roadLong : b.die);

/**
 * Starts the escape after a monster reached the end: those on the field run off, and the rest of the wave is dropped.
 */
function startEscape(battle: Battle): void {
  const { wave, events } = battle;
  focusOn(battle, undefined);
  for (const portal of wave.portals) portal.entry = undefined;
  for (const monster of wave.monstersJs) monster.win = !monster.die;
  wave.allAdd = true;
  wave.escapeTime = ESCAPE_TICKS;
  wave.flashTime = DEFEAT_TICKS;
  events.escaped();
}

/** Advances the escape and the defeat flash by a tick. Returns the monster that got through when the escape ends. */
export function tickWave(battle: Battle): Monster | undefined {
  const { wave } = battle;
  if (wave.flashTime > 0) wave.flashTime--;
  if (wave.escapeTime === 0 || --wave.escapeTime > 0) return undefined;
  const winner = wave.monstersJs.find((monster) => monster.win);
  dropWave(battle);
  return winner;
}

/** Ends the wave and removes its monsters. No more come until another wave is built. */
export function dropWave(battle: Battle): void {
  battle.wave.over = true;
  clearMonsters(battle);
}

/**
 * Removes all monsters from the field. If the wave hasn't ended, it starts again with its first monster, even if its
 * monsters were already escaping.
 */
export function clearMonsters(battle: Battle): void {
  const { wave, gods, shots } = battle;
  for (const portal of wave.portals) portal.entry = undefined;
  for (const monster of wave.monstersJs) {
    monster.remove();
    shots.fadeShotsAt(monster);
  }
  wave.monstersJs.length = 0;
  wave.escapeTime = 0;
  gods.stoppedBySkill15.length = 0;
  gods.stoppedBySkill20.length = 0;
  focusOn(battle, undefined);
  wave.listIndex = 0;
  wave.allAdd = wave.over;
}

/** Makes all cannons aim at a monster if they can reach it, or lets them choose freely again. */
function focusOn({ wave }: Battle, monster: Monster | undefined): void {
  if (wave.focusMonster) wave.focusMonster.focused = false;
  if (monster) monster.focused = true;
  wave.focusMonster = monster;
}

/** Handles a tap on a monster: all cannons in range aim at it until the next tap on it. Ignored in special fights. */
export function tapMonster(battle: Battle, monster: Monster): void {
  if (monster.die || battle.fight) return;
  focusOn(battle, monster.focused ? undefined : monster);
}
