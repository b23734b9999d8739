import { expect, it } from 'vitest';
import type { Cannon } from '../../src/matches/core/cannon.ts';
import { Match } from '../../src/matches/core/match.ts';
import { Monster } from '../../src/matches/core/monster.ts';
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

it.each<[tech: number, what: string, read: Read, before: number, after: number]>([
  [11, 'more hits are critical', (me) => singleCannon(me).critRate, 0.1, 0.15],
  [14, 'cannons reach farther', (me) => singleCannon(me).reach, 2, 2.1],
  [15, "the opponent's cannons reach less far", (_, other) => singleCannon(other).reach, 2, 1.94],
  [16, "the opponent's cannons fire more slowly", (_, other) => singleCannon(other).interval, 72, 75],
  [17, 'shots at ordinary monsters are stronger', ({ gunBonus }) => gunBonus, 0, 0.05],
  [18, 'shots at bosses are stronger', ({ huntBonus }) => huntBonus, 0, 0.1],
  [22, 'critical hits of area cannons are stronger', (me) => areaCannon(me).critical, 1.5, 1.65],
  [24, 'exclusive cannons come more often', ({ exclusiveRate }) => exclusiveRate, 0.1, 0.11],
])('technology %d: %s', (tech, _, read, before, after) => {
  const [me, other] = begin({ bd: [tech], zs: [1] });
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
