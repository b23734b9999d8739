import { DEATH_TIME, DEFEAT_TICKS, ESCAPE_TICKS, PORTAL_DELAY } from './constants.ts';
import { resetForWave } from './guns.ts';
import type { Battle, FightWave, Monster, Portal, Wave, WaveEntry } from './model.ts';
import { RoadMonster } from './monster.ts';
import { fixedWave, stageWave, trialWave, type WaveList } from './waveLists.ts';

const HEAD_TIME = 84;
/** From the end of the introduction to the first release. */
const FIRST_RELEASE = 90;
/** The clock of a trial's wave is so many steps ahead. */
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

/** The wave of the stage that the player is at. It comes on his own field only. */
export function buildWave(battle: Battle): void {
  const { env, field, fight } = battle;
  if (!fight) begin(battle, stageWave(env.stage + 1, env, field.mapIndex, battle.random), 0);
}

/** A special fight's wave comes without a banner. */
export function buildFightWave(battle: Battle, wave: FightWave): void {
  const { env, field, fight } = battle;
  if ('monsters' in wave) begin(battle, fixedWave(wave.monsters), HEAD_TIME);
  else begin(battle, trialWave(fight!.kind, wave, env, field.mapIndex), HEAD_TIME + TRIAL_LEAD);
}

function begin(battle: Battle, { entries, bossTime }: WaveList, time: number): void {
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
  gods.yunListForSkill15.length = 0;
  gods.yunListForSkill20.length = 0;
  for (const cell of field.list) if (cell.isPao) resetForWave(battle, cell);
  pet?.newStageTurn(battle);
}

/** One battle step; true when the wave has just been cleared. */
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
    if (portal.entry && --portal.wait <= 0) sendOut(battle, portal);
  }
  if (!wave.allAdd) runClock(battle);
  if (wave.over || !isFieldEmpty(wave)) return false;
  wave.over = true;
  return true;
}

/** Nobody is on the field and nobody will come. */
export function isFieldEmpty({ allAdd, monstersJs, portals }: Wave): boolean {
  if (!allAdd || monstersJs.length > 0) return false;
  for (const portal of portals) if (portal.entry) return false;
  return true;
}

function runClock(battle: Battle): void {
  const { wave, env, say } = battle;
  if (wave.time === wave.headTime / 2) {
    const stage = env.stage + 1;
    say.banner(`关卡 ${stage}`, stage % 5 === 0);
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
  if (!entry || !next) wave.allAdd = true;
  else wave.addTime = next.type >= 2 ? 60 * Math.round(1 / entry.speed) : Math.round((0.5 / entry.speed) * 60);
}

/** A monster on its way through the same portal comes out at once. Without a road nobody comes. */
function openPortal(battle: Battle, entry: WaveEntry): void {
  const portal = battle.wave.portals[entry.roadIndex - 1];
  if (portal.entry) sendOut(battle, portal);
  if (battle.field.roadPos[entry.roadIndex - 1].length === 0) return;
  portal.entry = entry;
  portal.wait = PORTAL_DELAY;
  battle.say.portal(entry.roadIndex);
}

function sendOut(battle: Battle, portal: Portal): void {
  const { entry } = portal;
  portal.entry = undefined;
  if (!entry) return;
  battle.say.sound('born');
  addMonster(battle, entry);
}

/** Puts a monster at the start of its road. */
export function addMonster(battle: Battle, entry: WaveEntry): Monster {
  const monster = new RoadMonster(battle, entry, ++battle.wave.lastSerial);
  battle.wave.monstersJs.push(monster);
  return monster;
}

/** Living monsters first, among each the nearest to the end; in place and stable, since little changes in a step. */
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

/** One monster got through: the others run off with it, and the rest of the wave stays away. */
function startEscape(battle: Battle): void {
  const { wave, say } = battle;
  focusOn(battle, undefined);
  for (const portal of wave.portals) portal.entry = undefined;
  for (const monster of wave.monstersJs) monster.win = !monster.die;
  wave.allAdd = true;
  wave.escapeTime = ESCAPE_TICKS;
  wave.flashTime = DEFEAT_TICKS;
  say.escaped();
}

/** Once a tick, whatever the game speed. Gives the monster that got through, when the escape has just ended. */
export function tickWave(battle: Battle): Monster | undefined {
  const { wave } = battle;
  if (wave.flashTime > 0) wave.flashTime--;
  if (wave.escapeTime === 0 || --wave.escapeTime > 0) return undefined;
  const winner = wave.monstersJs.find((monster) => monster.win);
  dropWave(battle);
  return winner;
}

/** Nobody comes any more, until another wave is built. */
export function dropWave(battle: Battle): void {
  battle.wave.over = true;
  clearMonsters(battle);
}

/**
 * Takes every monster off the field. A wave that has not come to its end begins again with its first monster, also
 * when the others were running off already.
 */
export function clearMonsters(battle: Battle): void {
  const { wave, gods, shots } = battle;
  for (const portal of wave.portals) portal.entry = undefined;
  for (const monster of wave.monstersJs) {
    monster.remove();
    shots.dropTarget(monster);
  }
  wave.monstersJs.length = 0;
  wave.escapeTime = 0;
  gods.yunListForSkill15.length = 0;
  gods.yunListForSkill20.length = 0;
  focusOn(battle, undefined);
  wave.listIndex = 0;
  wave.allAdd = wave.over;
}

/** Points the cannons at a monster, or at none in particular. */
function focusOn({ wave }: Battle, monster: Monster | undefined): void {
  if (wave.focusMonster) wave.focusMonster.focused = false;
  if (monster) monster.focused = true;
  wave.focusMonster = monster;
}

/** The player taps a monster: all cannons that reach it aim at it, until the next tap on it. */
export function tapMonster(battle: Battle, monster: Monster): void {
  if (monster.die || battle.fight) return;
  focusOn(battle, monster.focused ? undefined : monster);
}
