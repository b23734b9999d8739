/*
 * Checks the rules of a match without a screen. Most tests build a Match from two entries, advance
 * it with frames and read its sides directly; others call the functions around it, such as those
 * that clean entries, compute angles or name ranks. A frame is one step of the match and its only
 * input from the players, which is why a recorded list of frames is enough to repeat a match.
 */
import { describe, expect, it, test } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { kindOf } from '../../src/core/cannonKinds.ts';
import { matchRoads, rankOf } from '../../src/data/matches.ts';
import { Computer } from '../../src/matches/core/computer.ts';
import { makeComputerEntry } from '../../src/matches/core/computerEntry.ts';
import { angleOf, cosOf, sinOf } from '../../src/matches/core/deterministicMath.ts';
import { digest } from '../../src/matches/core/digest.ts';
import { sanitizeEntry } from '../../src/matches/core/entry.ts';
import { FrameBuilder, type MatchFrame } from '../../src/matches/core/frame.ts';
import { dropOn } from '../../src/matches/core/grid.ts';
import { Match } from '../../src/matches/core/match.ts';
import { Monster, monsterData } from '../../src/matches/core/monster.ts';
import { drawableKinds, type Side } from '../../src/matches/core/side.ts';
import { radiusOf } from '../../src/matches/core/skills.ts';
import { matchRecord } from './matchRecord.ts';

const usual = { lv: 40, skill: [4, 12, 5, 11], bd: [4, 5, 8, 13, 1, 2], zs: [1, 1, 1, 1] };

const record = (one: object = usual, two: object = usual) => matchRecord(one, two);

/**
 * Advances the match without inputs, 60 steps for a second.
 */
const step = (match: Match, frames: number) => {
  for (let i = 0; i < frames; i++) match.apply(7);
};
const free = (side: Side) => side.grid.cells.find((cell) => cell.free)!;

test('the same frames produce the same match, even after being converted to JSON', () => {
  for (const seed of [1, 2, 3]) {
    const random = createRandom(seed);
    const frames: string[] = [];
    // One digest per frame makes it possible to find the first frame at which two runs part.
    const sums: number[] = [];
    const live = new Match({ ...record(), hard: 12 });
    const inputs = new FrameBuilder();
    // Both computers and the frame numbers draw from the same random source. The second run
    // doesn't need it, because it reads the recorded frames.
    const computers = ([1, 2] as const).map(
      (player) => new Computer(live.sides[player - 1], random, (input) => inputs.add(player, input)),
    );
    while (!live.loser) {
      const frame = inputs.build(Math.floor(51 * random()));
      // Recorded before the match gets it, so the second run starts from the same input whatever
      // apply does with the object.
      frames.push(JSON.stringify(frame));
      live.apply(frame);
      // The computers act after the step, so their inputs become part of the next frame.
      for (const computer of computers) computer.step();
      sums.push(digest(live));
    }
    const again = new Match({ ...record(), hard: 12 });
    // The search stops at the first differing digest. A result of -1 also means that the second
    // match has received the whole list, so its loser can be compared.
    const different = frames.findIndex((frame, index) => {
      again.apply(JSON.parse(frame) as MatchFrame);
      return digest(again) !== sums[index];
    });
    // The check of the time makes sure that the match was long enough to mean something.
    expect([different, again.loser, live.time > 3000]).toEqual([-1, live.loser, true]);
  }
});

test('angles match those of the browser to the precision of a match', () => {
  const random = createRandom(5);
  for (let i = 0; i < 2000; i++) {
    const [x, y] = [900 * random() - 450, 900 * random() - 450];
    // angleOf takes x first, unlike Math.atan2, and returns degrees. One decimal place allows an
    // error below 0.05 degrees.
    expect(angleOf(x, y)).toBeCloseTo((Math.atan2(y, x) * 180) / Math.PI, 1);
    // The factor is pi / 180 cut off after nine decimal places. The exact value would differ by
    // about 2e-7 at 450 degrees, far more than the twelve places compared here.
    expect([cosOf(x), sinOf(x)]).toEqual([
      expect.closeTo(Math.cos(x * 0.017453292), 12),
      expect.closeTo(Math.sin(x * 0.017453292), 12),
    ]);
  }
});

// The rows give total stars, name, tier and lit stars. 9 is still in tier 0, while 10 opens tier 1
// with one star. The top rank has no subdivisions and keeps counting: 132 - 104 = 28.
it.each([
  [1, '青铜III', 0, 1],
  [9, '青铜I', 0, 3],
  [10, '白银IV', 1, 1],
  [30, '铂金V', 2, 1],
  [104, '大师I', 4, 5],
  [132, '王者', 5, 28],
])('%i stars are %s', (stars, name, tier, lit) => {
  expect(rankOf(stars)).toMatchObject({ name, tier, stars: lit });
});

describe('frames', () => {
  it('contain every input, in the order of each player', () => {
    // A frame has room for one input of a kind per player. Successive moves collapse into the last
    // one, [3, 3], but the second touchS and the second bdLvUp wait for the next frame. With the
    // queue empty, build returns the bare number.
    const inputs = new FrameBuilder();
    inputs.add(1, ['touchS', [1, 1]]);
    inputs.add(1, ['touchM', [2, 2]]);
    inputs.add(1, ['touchM', [3, 3]]);
    inputs.add(1, ['touchE', [4, 4]]);
    inputs.add(1, ['touchS', [5, 5]]);
    inputs.add(2, ['bdLvUp', 4]);
    inputs.add(2, ['bdLvUp', 4]);
    expect([inputs.build(3), inputs.build(4), inputs.build(5)]).toEqual([
      { s: 3, touchS: { 1: [1, 1] }, touchM: { 1: [3, 3] }, touchE: { 1: [4, 4] }, bdLvUp: { 2: 4 } },
      { s: 4, touchS: { 1: [5, 5] }, bdLvUp: { 2: 4 } },
      5,
    ]);
  });
});

describe('an entry', () => {
  it('gets defaults in place of invalid parts', () => {
    const bad = {
      name: '  <b>\u0000\u202eX</b>很长很长很长很长很长的名字',
      map: {
        path: {
          road1: [
            { x: 1, y: 0 },
            { x: 5, y: 5 },
          ],
        },
      },
      pf: { bg: 99, road: 'a' },
      lv: Number.NaN,
      skill: [4, 4, 77, 5, 6],
      bd: [1, 1, 'x', 2],
      zs: [40, -3, 2],
      zz: '1_99_x_1_2',
    };
    // Invalid technologies become 0 in place, so the others keep their slots: [1, 1, 'x', 2] turns
    // into [1, 0, 0, 2, 0, 0]. In zz, too, the unknown 99, the x and the repeated 1 become 0. A
    // skill list is shortened instead. The road from (1, 0) straight to (5, 5) is replaced by the
    // first built-in one.
    const entry = sanitizeEntry(bad, 12);
    expect(entry).toMatchObject({
      map: { path: matchRoads[0] },
      pf: { bg: 0, road: 0, fk: 0, stone: 0 },
      lv: 1,
      skill: [4, 5],
      bd: [1, 0, 0, 2, 0, 0],
      zz: '1_0_0_0_2_0',
    });
    // Angle brackets, invisible characters and outer spaces are gone, but the letters between them
    // stay.
    expect(entry.name).toMatch(/^bX\/b很/);
    expect(sanitizeEntry(undefined, 12).name).toBe('玩家12');
    for (const path of matchRoads) expect(sanitizeEntry({ map: { path } }).map.path).toEqual(path);
  });

  it('of the computer opponent is valid for a player, too', () => {
    const random = createRandom(9);
    // Cleaning must leave the computer's entry unchanged, so a rule that is added to one of the
    // two functions has to hold in the other.
    for (let lv = 1; lv <= 150; lv++) {
      const rival = makeComputerEntry(
        { entry: sanitizeEntry({ ...usual, lv }), level: Math.min(100, lv), skills: 3 },
        random,
      );
      expect(sanitizeEntry(rival)).toEqual(rival);
    }
  });
});

// There are twelve kinds. Two bans leave ten, but eleven bans would leave one kind and nothing to
// change into, so they are ignored and all twelve remain.
it.each([
  [[1, 12], 10],
  [[1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], 12],
])('bans of %j leave %d kinds: a cannon can always change into another kind', (banned, left) => {
  expect(drawableKinds(banned)).toHaveLength(left);
});

describe('on the field', () => {
  it('a dropped cannon moves, swaps, merges or strengthens another one', () => {
    const { sides } = new Match(record());
    const { grid } = sides[0];
    // Filters by ground and not by free, so that the same two cells are used in each call even
    // when cannons stand on them. growth belongs to the held cannon, other to the target.
    const drop = (held: number, there?: number, growth = {}, other = {}) => {
      const cells = grid.cells.filter(({ ground }) => ground === 'free');
      grid.placeCannon(cells[0], kindOf(held), growth);
      cells[1].cannon = undefined;
      if (there) grid.placeCannon(cells[1], kindOf(there), other);
      return dropOn(cells[0].cannon!, cells[1]);
    };
    // The results match the words below in order. Equal cannons do nothing, but differing tigers
    // make them swap. 222 strengthens 114, and merely swaps with it once that has ten tigers.
    const found = [
      drop(113),
      drop(113, 113),
      drop(113, 113, { tigers: 1 }),
      drop(113, 214),
      drop(122, 122),
      drop(122, 122, { turtles: 1 }),
      drop(222, 114),
      drop(222, 114, {}, { tigers: 10 }),
      drop(222, 122),
      drop(222, 222),
    ];
    expect(found.join(' ')).toBe('move none swap swap merge none strengthen swap swap none');
  });

  it('technologies and dragons change the values of cannons', () => {
    const { sides } = new Match(record());
    const [side, other] = sides;
    const cell = free(side);
    side.grid.placeCannon(cell, kindOf(113));
    const strength = () => [cell.cannon!.baseDamage, cell.cannon!.interval, cell.cannon!.range];
    expect(strength()).toEqual([100, 72, 206.67]);
    // Silver is refilled each time so that the price can't stop an upgrade. Together the four
    // levels raise the base damage from 100 to 118 and cut the interval from 72 to 67.2; the range
    // stays.
    for (const tech of [4, 4, 4, 5]) {
      side.silver = 1000;
      side.techs.upgrade(tech);
    }
    expect(strength()).toEqual([118, 67.2, 206.67]);
    // The list is made before another 121 is placed, so its first cannon is one that the match
    // began with.
    const dragons = [...side.grid.cannons()].filter(({ id }) => id === 121);
    side.grid.placeCannon(free(side), kindOf(121));
    side.grid.refreshDragons();
    expect([dragons[0].baseDamage, dragons[0].damage]).toEqual([280, 200]);
    other.silver = 29;
    other.techs.upgrade(1);
    expect([other.techLevel(1), other.silver]).toEqual([0, 29]);
  });

  it('a larger stock spawns monsters faster, and a very large one spawns bosses', () => {
    const { sides } = new Match(record());
    const [side] = sides;
    side.addStock(52);
    step(side.match, 20);
    expect([side.stock, side.portals.map(({ data }) => data.boss)]).toEqual([47, [true]]);
  });

  it('skills can be used after 30 seconds and then have a cooldown; silence takes effect first', () => {
    const match = new Match(record({ ...usual, skill: [26, 13] }));
    const [side, other] = match.sides;
    // Too early, at step 0: the skill has no effect on the opponent.
    side.useSkillOrBuy({ index: 26 });
    expect(other.skills.stepsLeft(26)).toBe(0);
    step(match, 1800);
    // Both players act in the same frame. The silence of player 1 is handled first, so skill 12 of
    // player 2 fails.
    const both = { 1: { index: 26 }, 2: { index: 12 } };
    match.apply({ s: 1, skillUse: both });
    expect([other.skills.stepsLeft(26), other.skills.stepsLeft(12), side.skills.cooldown(26)]).toEqual([300, 0, 1799]);
  });

  it.each([4, 11, 18])('skill %i affects monsters that overlap its circle, not those that only touch it', (index) => {
    // At 0 the edges just touch, at 0.01 they overlap by a hundredth.
    const taken = [0, 0.01].map((inside) => {
      const match = new Match(record({ ...usual, skill: [index] }));
      const [side] = match.sides;
      step(match, 1800);
      // Leaves the monster below as the only one that the skill can hit.
      side.monsters.length = 0;
      const monster = new Monster(side, monsterData(side, false), 1);
      side.monsters.push(monster);
      // volume acts as the radius of the monster, so this is the distance between the two centres.
      const away = radiusOf(index) + monster.volume - inside;
      side.useSkillOrBuy({ index, pos: { x: monster.x, y: Math.round(100 * (monster.y - away)) / 100 } });
      // The three skills leave different traces, so one of them is enough.
      return monster.die || monster.effects.stunned || side.spiritBonus > 0;
    });
    expect(taken).toEqual([false, true]);
  });

  it('a match ends once, and at the time limit the player with less loses', () => {
    const match = new Match({ ...record(), gameTimeLimit: 10 });
    const ends: unknown[] = [];
    match.events = { ...match.events, ended: (...end) => void ends.push(end) };
    match.sides[1].silver = 5;
    // Goes on past the time limit to show that the event isn't repeated. The 5 silver of player 2
    // make player 1 the loser.
    step(match, 700);
    expect(ends).toEqual([[1, 'silver']]);
  });
});
