/*
 * Checks that the odds and conditions printed in two panels agree with what the draws really give,
 * for accounts that differ in settings, age, stage and payments. `begin` starts a game for such an
 * account, `textsOf` collects the words of an open panel, and fixed random numbers then show which
 * result a draw picks. The settings outlive a game, so they are reset after each test.
 */
import { afterEach, expect, it, test } from 'vitest';
import { useRandom } from '../../src/core/chance.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { draw } from '../../src/modes/lucky/luckyDraws.ts';
import { transformPet } from '../../src/pets/petUpgrades.ts';
import { changeSettings, type Settings } from '../../src/settings.ts';
import { startGame } from '../startGame.ts';

afterEach(() => changeSettings({}));

const DAY = 24 * 3_600_000;
/**
 * Months count from 0, so this is noon on 10 June, in local time.
 */
const NOW = new Date(2026, 5, 10, 12).getTime();

const DEFAULT = {};
const HARD = { payGame: true, cantPay: false, channel: '4010' };

/**
 * Fields in `userData` replace the defaults: stage 300, registered ten days ago, ten each of two
 * items.
 */
function begin(settings: Partial<Settings>, userData: Partial<UserData> = {}) {
  const items = [1009, 1021].map((id) => ({ id, num: encodeNum(10) }));
  const bag = { items, boxs: [], activity: [], equips: [] };
  const user = { stage: 300, bestStage: 300, regDate: NOW - 10 * DAY, bag, ...userData };
  const world = startGame({ now: NOW, save: { userData: user }, settings });
  world.seconds(1);
  return world;
}

/**
 * Looks at the label's own `active` only, so labels inside a hidden parent are included.
 */
const textsOf = (node: Node): string[] => [
  ...(node instanceof Label && node.active ? [node.text] : []),
  ...node.children.flatMap(textsOf),
];

const paid = (yuan: number) => ({ vip: { lv: 0, exp: encodeNum(0), giftGeted: [], payNum: encodeNum(yuan) } });

const USUAL = { god: 31, demon: 33, token: true, pet: 2, set: 1, odds: ['3.85%', '6.25%', '0.04%'], after: [] };
/**
 * The same random numbers as in `USUAL` must now give the next kind, as the rare one has no share.
 */
const LATE = { ...USUAL, god: 32, demon: 34, token: false, odds: ['0%', '0%', '0%'] };
const RARE = { pet: 3, set: undefined };
/**
 * The account is 10 days old, so the remaining time ends at an age of 30 days.
 */
const [AGE, STAGE, PAY] = ['再过19天23小时59分', '通过7000关', '累计充值1000元'];

test.each<[account: string, Partial<Settings>, Partial<UserData>, draws: object]>([
  ['every account of the default build', DEFAULT, {}, USUAL],
  ['every account on a usual channel', { ...HARD, channel: '1' }, {}, USUAL],
  ['a new account', HARD, {}, { ...LATE, ...RARE, after: [`${AGE}，或${STAGE}，或${PAY}后`] }],
  ['a new account without a shop', { ...HARD, payGame: false }, {}, { ...LATE, after: [`${AGE}，或${STAGE}后`] }],
  ['an account without a date', HARD, { regDate: undefined }, { ...LATE, after: [`${STAGE}，或${PAY}后`] }],
  ['an account of 31 days', HARD, { regDate: NOW - 31 * DAY }, USUAL],
  ['a new account at a high stage', HARD, { stage: 7000, bestStage: 7000 }, { ...USUAL, ...RARE }],
  ['a new account that has paid enough', HARD, paid(1000), USUAL],
])('draws match the odds that the panels show, for %s', (_, settings, userData, draws) => {
  const { Global, Main, PlayerInfo, game, seconds } = begin(settings, userData);
  // Panels need a second of game time after `open` before their texts are read.
  const read = (name: 'forgeOdds' | 'zhanbuOdds', ...how: unknown[]) => {
    (Main.open as (name: string, ...how: unknown[]) => void)(name, ...how);
    seconds(1);
    return textsOf((game as unknown as Record<string, Node>)[name]);
  };
  const forge = read('forgeOdds');
  const percents = forge.filter((text) => text.endsWith('%'));
  const house = read('zhanbuOdds', 'choujiangquan').join('\n');
  // Takes the condition in front of the phrase, or undefined if the panel names none. Both panels
  // must state the same one.
  const after = [forge.join('\n'), house].map((text) => text.match(/^(.*)，\n?才会出现/m)?.[1]);
  expect(after[0]).toBe(after[1]);

  const by = <T>(chance: number, draws: () => T): T => {
    useRandom(() => chance);
    return draws();
  };
  // A number in this field can hold back tokens, as the next test shows, and would disturb the
  // token draw below.
  delete PlayerInfo.userData.xinwuBase;
  by(0.12, transformPet);
  // Each number is chosen to hit a certain share. For demons, 31 and 32 take 18.75% each and 33
  // takes 6.25%, so 0.41 lies between 0.375 and 0.4375 and gives 33.
  expect({
    god: by(0, () => Global.getChengPaoResult(1)),
    demon: by(0.41, () => Global.getChengPaoResult(2)),
    token: by(0.99999, () => JSON.stringify(draw('choujiangquan', 10)).includes('1020')),
    pet: PlayerInfo.userData.pet.id,
    set: by(0.05, () => Global.createEquip().tz),
    odds: [percents[12], percents[20], house.match(/魔之信物×1　(.*)/)![1]],
    after: after[0] ? [after[0]] : [],
  }).toEqual(draws);
});

it('new accounts on a channel with lower odds wait longer for their first token, and the odds panel says so', () => {
  // Stages 228 and 229 lie on both sides of the limit: below it the wait is 100 draws by default
  // and 500 with `HARD`, above it there is none.
  const locks = [DEFAULT, HARD].flatMap((settings) =>
    [228, 229].map((bestStage) => begin(settings, { bestStage, regDate: 1 }).PlayerInfo.userData.xinwuBase),
  );
  expect(locks).toEqual([100, undefined, 500, undefined]);
  const texts = [{ xinwuBase: 60 }, {}].map((record) => {
    const { Main, game, seconds } = begin(HARD, record);
    Main.open('zhanbuOdds', 'chengPao');
    seconds(1);
    return textsOf(game.zhanbuOdds!)
      .join('')
      .match(/一次最多1个。(.*?)抽到信物后/)![1];
  });
  expect(texts).toEqual(['接下来的60抽，以及', '']);
});
