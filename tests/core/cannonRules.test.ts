/*
 * Checks the rules for drawing, labelling and picturing cannons, mostly with tables of inputs and
 * results. Odds are measured without chance: `shares` replaces the random source by evenly spaced
 * numbers and counts the results. Each test begins with a new world, as `Global` and `PlayerInfo`
 * are shared.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { useRandom } from '../../src/core/chance.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

beforeEach(() => void newWorld());

/** Returns how often each result is drawn, in percent, if the random numbers are evenly distributed. */
function shares(draw: () => number): Record<number, number> {
  // Divisible by 16 and 26, so shares such as 1/26 (800 draws) and 3/16 (3900 draws) come out
  // exactly.
  const draws = 20800;
  const found: Record<number, number> = {};
  for (let i = 0; i < draws; i++) {
    // The half keeps the numbers off 0 and off the borders between steps. Every random call within
    // one draw gets the same number.
    useRandom(() => (i + 0.5) / draws);
    const result = draw();
    found[result] = (found[result] ?? 0) + 100 / draws;
  }
  return Object.fromEntries(Object.entries(found).map(([level, share]) => [level, Math.round(share * 100) / 100]));
}

describe('draws match the odds that the game shows', () => {
  it.each([
    ['light stars', () => Global.getStarPaoResult(1), [13, 18.18, 18.18, 18.18, 18.18, 9.1, 18.18]],
    ['shadow stars', () => Global.getStarPaoResult(2), [13, 10, 20, 20, 10, 20, 20]],
    ['gods', () => Global.getChengPaoResult(1), [31, 3.85, 19.23, 19.23, 19.23, 19.23, 19.23]],
    ['demons', () => Global.getChengPaoResult(2), [31, 18.75, 18.75, 6.25, 18.75, 18.75, 18.75]],
  ])('%s', (_, draw, [first, ...percents]) => {
    // The first entry of a row is the lowest result, and the percentages belong to it and the
    // results that follow: 31 has 3.85%, 32 has 19.23%.
    const found = shares(draw);
    for (const [at, percent] of percents.entries()) expect(found[first! + at]).toBeCloseTo(percent, 1);
  });

  it('a reforged cannon never keeps its kind', () => {
    expect(Object.keys(shares(() => Global.getChengPaoResult(1, 32)))).toEqual(['31', '33', '34', '35', '36']);
  });
});

it('drawing a demon offers the hammer pack if the player owns no god', () => {
  Object.assign(Global, { payGame: true, cantPay: false });
  const { userData, boxData } = PlayerInfo;
  // The only cannon on the field has type 2, so it doesn't count as a god.
  boxData.mapBox = [{ x: 0, y: 0, type: 2, lv: 31 }];
  Global.getChengPaoResult(1);
  expect(userData.chuizibuyTime).toBeUndefined();
  Global.getChengPaoResult(2);
  expect(userData.chuizibuyTime).toBe(new Date(2026, 5, 10, 12, 30).getTime());
});

// The pairs lie on both sides of a border: the field changes at stages 15, 199, 1999, 13999 and
// 14999, and stays 34 from there on.
it.each([
  [14, 0],
  [15, 1],
  [198, 3],
  [199, 4],
  [1998, 8],
  [1999, 9],
  [13998, 32],
  [13999, 33],
  [14999, 34],
  [99999, 34],
])('stage %i uses battlefield %i', (stage, field) => expect(Global.GetMapIndex(stage)).toBe(field));

// Level 0 counts as no level, so the label comes from the cannon's number.
it.each([
  [212, undefined, 'BC'],
  [105, undefined, '5'],
  [212, 7, 'H'],
  [212, 0, 'BC'],
])('the label of cannon %i with level %s is %s', (id, power, label) => expect(Global.paoLvStr(id, power)).toBe(label));

// The background is the picture's type plus 1.
it.each([
  [1, { type: 0, num: 0 }, 1],
  [5, { type: 0, num: 4 }, 1],
  [6, { type: 1, num: 0 }, 2],
  [11, { type: 2, num: 2 }, 3],
  [12, { type: 3, num: 0 }, 4],
  [15, { type: 3, num: 2 }, 4],
])('pictures for %i stars', (star, picture, background) => {
  expect(Global.getStarType(star)).toEqual(picture);
  expect(Global.getPaoBgSpf(1, star)).toBe(background);
});

it('medal steps have the right requirements and bonuses', () => {
  // The functions are passed without their object, so they must not depend on `this`.
  const steps = (of: (step: number) => number) => Array.from({ length: 9 }, (_, step) => of(step));
  expect(steps(Global.medalConfig.getLvUpNeed)).toEqual([1, 10, 25, 50, 75, 100, 125, 150, 175]);
  expect(steps(Global.medalConfig.getBuffPer)).toEqual([0, 50, 100, 200, 400, 500, 700, 800, 1000]);
});

it('the colour of a tower skill depends on its value within the range', () => {
  // The values lie at 0%, 30%, 55% and 100% of the range, one for each colour.
  const colours = [0.1, 0.16, 0.21, 0.3].map((value) => Global.getTalouColor(value, [0.1, 0.3], true));
  expect(colours).toEqual(Global.talouColor2);
});
