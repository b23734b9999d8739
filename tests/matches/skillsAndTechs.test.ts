import { expect, it, vi } from 'vitest';
import type { Cannon } from '../../src/matches/core/cannon.ts';
import { Match } from '../../src/matches/core/match.ts';
import { Monster, monsterData } from '../../src/matches/core/monster.ts';
import type { Side } from '../../src/matches/core/side.ts';
import { matchRecord } from './matchRecord.ts';

/**
 * Starts a match in which all skills can be used. Eight monsters have walked for five seconds, and no cannon has fired.
 */
function begin(entry: object): readonly [Side, Side] {
  const match = new Match(matchRecord(entry, {}));
  const [me, other] = match.sides;
  for (let i = 0; i < 2300; i++) match.apply(7);
  for (const side of match.sides) {
    for (const cell of side.grid.cells) cell.cannon = undefined;
    side.monsters.length = side.portals.length = 0;
    side.addStock(-side.stock);
  }
  const data = { hp: 300, speed: 0.4, boss: false, look: '00', damage: 10 };
  for (let i = 0; i < 8; i++) me.monsters.push(new Monster(me, data, i));
  for (let i = 0; i < 300; i++) match.apply(7);
  for (const { grid } of match.sides) {
    for (const lv of [14, 18]) grid.placeCannon(grid.cells.find(({ free }) => free)!, { type: 1, lv });
  }
  Object.assign(me, { hp: 40, silver: 100, stock: 30 });
  Object.assign(other, { silver: 300, stock: 30 });
  return match.sides;
}

type Read = (me: Side, other: Side) => unknown;
const [singleCannon, areaCannon] = [114, 118].map(
  (id) =>
    ({ grid }: Side): Cannon =>
      [...grid.cannons()].find((cannon) => cannon.id === id)!,
);

/** Adds a monster that almost nothing can kill. */
function addMonster(side: Side, boss = false): Monster {
  const monster = new Monster(side, { hp: 1e6, speed: 0.4, boss, look: '00', damage: 10 }, 99);
  side.monsters.push(monster);
  return monster;
}

/** Returns the damage that a new monster takes. */
function damageTo(side: Side, harm: (monster: Monster) => void, boss?: boolean): number {
  const monster = addMonster(side, boss);
  harm(monster);
  return 1e6 - monster.hp;
}

/** Returns the damage of a hit that deals 100 without bonuses. */
const hitDamage = (side: Side, cannon?: Cannon, boss?: boolean) =>
  damageTo(side, (monster) => monster.hit({ damage: 100, kind: 'light', source: cannon?.cell }), boss);

/** Returns the damage of a poison that deals 100 per second without bonuses. */
const poisonDamage = (side: Side) =>
  damageTo(side, ({ effects }) => {
    effects.add({ type: 'poison', time: 61, damage: 100 });
    effects.step();
  });

/** Returns how far a monster walks in one step. */
function stepLength(side: Side, boss?: boolean): number {
  const monster = addMonster(side, boss);
  const before = monster.roadLong;
  monster.step();
  return Number((before - monster.roadLong).toFixed(2));
}

/** Returns the silver for defeating a monster. */
function silverForKill(side: Side, boss?: boolean): number {
  const before = side.silver;
  addMonster(side, boss).hit({ damage: 1e6, kind: 'light' });
  return side.silver - before;
}

/** Returns the damage to a monster next to the target of a shot with this effect. */
const areaDamage = (side: Side, type: 'round' | 'roundLock') =>
  damageTo(side, ({ x, y }) => {
    const target = addMonster(side);
    side.shots.add({ kind: 'bullet', cannon: singleCannon(side), x, y, target, damage: 100, effect: { type } });
    for (let i = 0; i < 20; i++) side.shots.step();
  });

/** Returns the chance of an event, by trying it with 100 evenly spaced random numbers. */
function chanceOf({ match }: Side, event: () => boolean): number {
  const random = vi.spyOn(match, 'random');
  const tries = Array.from({ length: 100 }, (_, index) => {
    random.mockReturnValue((index + 0.5) / 100);
    return event();
  });
  return tries.filter(Boolean).length / 100;
}

/** Returns the chance that a hit of a single-target cannon has an effect on its target or on the monster next to it. */
const chanceOnHit = (side: Side, hasEffect: (target: Monster, neighbour: Monster) => boolean) =>
  chanceOf(side, () => {
    const [target, neighbour] = [addMonster(side), addMonster(side)];
    target.hit({ damage: 1, kind: 'light', source: singleCannon(side).cell });
    return hasEffect(target, neighbour);
  });

/** Returns the damage of the next shot of the single-target cannon. */
function shotDamage(side: Side): number {
  const cannon = singleCannon(side);
  const { list } = side.shots;
  list.length = 0;
  Object.assign(addMonster(side), { x: cannon.cell.px, y: cannon.cell.py });
  for (let i = 0; i < 100; i++) cannon.step();
  return list[0].damage;
}

/** Lets a monster arrive. Returns the changes of hit points and silver. */
function arrive(side: Side) {
  const { hp, silver } = side;
  side.monsterArrived(addMonster(side));
  return { hp: side.hp - hp, silver: side.silver - silver };
}

it.each<[skill: number, what: string, read: Read, before: unknown, after: unknown]>([
  [1, 'spawns a monster', (_, { portals }) => portals.length, 0, 1],
  [5, 'spawns a boss', (_, { portals }) => portals.map(({ data }) => data.boss), [], [true]],
  [6, 'moves stock to the opponent', (me, other) => [me.stock, other.stock], [30, 30], [20, 30]],
  [13, 'restores the hit points', ({ hp }) => hp, 40, 100],
  [15, 'shares the silver', (me, other) => [me.silver, other.silver], [100, 300], [200, 200]],
  [16, 'doubles the silver', ({ silver }) => silver, 100, 200],
  [
    17,
    'kills half of the monsters without sending any',
    (me, other) => [me.countLiving(), other.stock],
    [8, 30],
    [4, 30],
  ],
  [18, 'adds damage for each monster nearby', (me) => singleCannon(me).baseDamage, 120, 128],
  [19, 'earns silver', ({ silver }) => silver, 100, 115],
  [20, 'adds stock', (_, { stock }) => stock, 30, 35],
  [22, 'halves the hit points of monsters', ({ monsters }) => monsters[0].hp, 300, 150],
  [23, 'moves monsters back', ({ monsters }) => monsters[0].nextWaypoint, 3, 1],
  [28, 'poisons monsters', ({ monsters }) => monsters[0].marks, 0, 2],
])('skill %d %s', (index, _, read, before, after) => {
  const [me, other] = begin({ skill: [index] });
  expect(read(me, other)).toEqual(before);
  const { x, y } = me.monsters[0];
  me.useSkillOrBuy({ index, pos: { x, y } });
  expect(read(me, other)).toEqual(after);
});

it.each<[skill: number, what: string, seconds: number, read: Read, during: unknown, afterwards: unknown]>([
  [7, 'makes monsters faster', 4, (_, other) => stepLength(other), 1.38, 0.69],
  [8, 'halves the damage to monsters', 3, (_, other) => hitDamage(other), 50, 100],
  [9, 'stops the stock', 3, ({ portals }) => portals.filter(({ time }) => time === 0).length, 0, 1],
  [12, 'doubles the damage of cannons', 3, shotDamage, 240, 120],
  [14, 'turns the damage of arriving monsters into silver', 3, arrive, { hp: 0, silver: 20 }, { hp: -10, silver: 0 }],
  [21, 'reduces the silver', 10, (_, other) => silverForKill(other), 8, 10],
  [28, 'strengthens other poisons', 5, poisonDamage, 120, 100],
])('skill %d %s for %d seconds', (index, _, seconds, read, during, afterwards) => {
  const [me, other] = begin({ skill: [index] });
  const { match } = me;
  // Without critical hits.
  vi.spyOn(match, 'random').mockReturnValue(0.5);
  me.useSkillOrBuy({ index });
  const values: unknown[] = [];
  while (values.length <= seconds) {
    match.apply(7);
    // Monsters leave the stock at full seconds.
    if (me.time % 60 === 0) values.push(read(me, other));
  }
  expect(values).toEqual([...Array(seconds).fill(during), afterwards]);
});

it.each<[tech: number, what: string, read: Read, before: number, after: number]>([
  [1, "the opponent's monsters have more hit points", (_, other) => monsterData(other, false).hp, 360, 396],
  [2, "the opponent's monsters are faster", (_, other) => monsterData(other, false).speed, 0.4, 0.46],
  [
    6,
    'some monsters send three to the opponent',
    (me, other) =>
      chanceOf(me, () => {
        const { stock } = other;
        addMonster(me).kill();
        return other.stock === stock + 3;
      }),
    0,
    0.05,
  ],
  [8, 'kills earn more silver', (me) => silverForKill(me), 10, 11],
  [9, 'some hits stun', (me) => chanceOnHit(me, ({ effects }) => effects.stunned), 0, 0.02],
  [10, 'some hits kill', (me) => chanceOnHit(me, ({ die }) => die), 0, 0.01],
  [11, 'more hits are critical', (me) => singleCannon(me).critRate, 0.1, 0.15],
  [
    12,
    'some monsters send a boss to the opponent',
    (me, { portals }) =>
      chanceOf(me, () => {
        portals.length = 0;
        addMonster(me).kill();
        return portals.some(({ data }) => data.boss);
      }),
    0,
    0.03,
  ],
  [13, 'some hits explode', (me) => chanceOnHit(me, (_, neighbour) => neighbour.hp === 1e6 - 120), 0, 0.06],
  [14, 'cannons reach farther', (me) => singleCannon(me).reach, 2, 2.1],
  [15, "the opponent's cannons reach less far", (_, other) => singleCannon(other).reach, 2, 1.94],
  [16, "the opponent's cannons fire more slowly", (_, other) => singleCannon(other).interval, 72, 75],
  [17, 'shots at ordinary monsters are stronger', (me) => hitDamage(me, singleCannon(me)), 100, 105],
  [18, 'shots at bosses are stronger', (me) => hitDamage(me, areaCannon(me), true), 100, 110],
  [19, 'poison is stronger', poisonDamage, 100, 110],
  [20, 'monsters are slower', (me) => stepLength(me), 0.69, 0.67],
  [20, 'bosses are even slower', (me) => stepLength(me, true), 0.69, 0.66],
  [21, 'bosses earn more silver', (me) => silverForKill(me, true), 10, 14],
  [22, 'critical hits of area cannons are stronger', (me) => areaCannon(me).critical, 1.5, 1.65],
  [
    23,
    "the opponent's single-target cannons do less area damage",
    (_, other) => areaDamage(other, 'roundLock'),
    100,
    93,
  ],
  [23, "the opponent's area cannons do less area damage", (_, other) => areaDamage(other, 'round'), 100, 96.5],
  [24, 'exclusive cannons come more often', ({ exclusiveRate }) => exclusiveRate, 0.1, 0.11],
])('technology %d: %s', (tech, _, read, before, after) => {
  const [me, other] = begin({ bd: [tech], zs: [1] });
  // Without critical hits.
  vi.spyOn(me.match, 'random').mockReturnValue(0.5);
  expect(read(me, other)).toBeCloseTo(before);
  me.techs.upgrade(tech);
  expect(read(me, other)).toBeCloseTo(after);
});

it('each replacement of a cannon costs 5 silver more than the last one', () => {
  const [me] = begin({});
  const { px: x, py: y } = singleCannon(me).cell;
  const paid = [1, 2, 3].map(() => {
    const before = me.silver;
    me.useSkillOrBuy({ index: 'change', pos: { x, y } });
    return before - me.silver;
  });
  expect(paid).toEqual([5, 10, 15]);
});

it('the player takes no damage for a while after healing', () => {
  const [me] = begin({ skill: [13] });
  me.useSkillOrBuy({ index: 13, pos: { x: 0, y: 0 } });
  me.monsterArrived(me.monsters[0]);
  expect(me.hp).toBe(100);
});

it('a player loses three seconds after getting too many monsters', () => {
  const [me] = begin({});
  me.monsterCount = me.match.record.monsterMax + 1;
  for (let i = 0; i < 180; i++) me.match.apply(7);
  expect(me.match.reason).toBeUndefined();
  for (let i = 0; i < 31; i++) me.match.apply(7);
  expect([me.match.loser, me.match.reason]).toEqual([1, 'lastTime']);
});
