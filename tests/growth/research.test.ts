import { expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { PAGE } from '../../src/data/pages.ts';
import type { Node } from '../../src/engine/node.ts';
import { upgradeTechnology } from '../../src/growth/technologies.ts';
import { buttonsIn } from '../buttonsIn.ts';
import { type StartOptions, startGame } from '../startGame.ts';

type Save = NonNullable<StartOptions['save']>;

const LIGHT_DAMAGE = 8;

/** Returns the research records of the first cannons of a type. */
const researched = (type: 1 | 2, levels: readonly number[]) =>
  levels.map((level, index) => ({ id: 100 * type + 1 + index, lv: encodeNum(level) }));

/** Starts the game and opens the research page. */
function begin(userData: Save['userData'], researchData: Save['researchData'] = {}, boxData: Save['boxData'] = {}) {
  const save = { researchData, boxData, userData: { bestStage: 20, ...userData } };
  const world = startGame({ save });
  world.seconds(2);
  const openPage = (page: (typeof PAGE)[keyof typeof PAGE]) => {
    world.bottom.btnEvent(undefined, page);
    world.seconds(1);
  };
  openPage(PAGE.research);
  const find = (name: string) => world.Main.node.find('researchPage')!.find(name);
  return Object.assign(world, {
    openPage,
    find,
    /** Returns the upgrade button in a row of the list. */
    upgradeButton: (row = 0) => buttonsIn(find('listNode')!)[row]!,
    text: (name: string) => (find(name) as Node & { text: string }).text,
    levels: () => world.PlayerInfo.researchData.research1.map(({ lv }) => decodeNum(lv)),
    technologies: () => world.PlayerInfo.researchData.research4.map(decodeNum),
    /** Sets the player's gold to this amount. */
    setGold(value: number) {
      world.Global.moneyChange(world.PlayerInfo.userData.money);
      world.Global.moneyChange(value, true);
    },
    gold: () => world.PlayerInfo.userData.money.value,
    openTab(index: number) {
      world.stage.touches.start(0, 176 * (index - 1.5), 667 - 208);
      world.stage.touches.end(0);
      world.frames(2);
    },
  });
}

/** Price in gold for levels of the first cannon, 格林炮. */
const priceOf = (from: number, to: number): number => {
  let sum = 0;
  for (let level = from; level < to; level++) sum += 11 * 1.084 ** level;
  return sum;
};

it('the research page unlocks at stage 21', () => {
  const { find, PlayerInfo, openPage } = begin({ bestStage: 19 });
  expect([find('lockNode'), find('research')].map(Boolean)).toEqual([true, false]);
  openPage(PAGE.battle);
  PlayerInfo.userData.bestStage = 20;
  openPage(PAGE.research);
  expect([find('lockNode'), find('research')].map(Boolean)).toEqual([false, true]);
});

it.each(['row', 'panel'])('a level bought in the %s costs exactly its price', (where) => {
  const { upgradeButton, find, game, levels, gold, setGold, tap, seconds, PlayerInfo } = begin({});
  if (where === 'panel') tap(find('details')!);
  seconds(1);
  const button = where === 'panel' ? buttonsIn(game.normalDetails!)[0]! : upgradeButton();
  setGold(11);
  tap(button);
  expect([levels(), gold(), PlayerInfo.questData.lvUpPao]).toEqual([[1], 0, [1, 0]]);
  setGold(11);
  tap(button);
  expect([levels(), gold()]).toEqual([[1], 11]);
});

it('holding the button buys levels until the gold runs out, each at its price', () => {
  const { upgradeButton, levels, gold, setGold, stage, seconds } = begin({});
  setGold(5000);
  const { x, y } = upgradeButton().toWorld();
  stage.touches.start(0, x, y);
  seconds(12);
  stage.touches.end(0);
  const [level] = levels();
  expect(gold()).toBeCloseTo(5000 - priceOf(0, level!));
  expect(gold()).toBeLessThan(priceOf(level!, level! + 1));
});

it('cannons on the field are updated after the upgrade button is released', () => {
  const cannon = { type: 1, lv: 1, x: 2, y: 2 } as const;
  const { upgradeButton, setGold, stage, seconds, boxsMap } = begin(
    { diamond: encodeNum(1e4) },
    {},
    { mapBox: [cannon] },
  );
  const damages = () =>
    [cannon, { type: 1, lv: 1, d: undefined } as const].map((piece) => boxsMap.getPaoStats(piece).damage.value);
  setGold(1e5);
  const [before] = damages();
  const { x, y } = upgradeButton().toWorld();
  stage.touches.start(0, x, y);
  seconds(2);
  expect(damages()[0]).toBe(before);
  stage.touches.end(0);
  seconds(0.5);
  const [field, bought] = damages();
  expect(field).toBe(bought);
  expect(field).toBeGreaterThan(before! * 1.5);
  expect(upgradeTechnology(LIGHT_DAMAGE)).toBe(true);
  seconds(1);
  const [stronger, fresh] = damages();
  expect(stronger).toBe(fresh);
  expect(stronger).toBeGreaterThan(field!);
});

it('a row shows the damage of the battle and the gain of the next level, also at milestones', () => {
  const { PlayerInfo, boxsMap, text, frames } = begin({}, { research1: researched(1, [47]) });
  const seen = [47, 48, 49, 50].map((level) => {
    PlayerInfo.researchData.research1[0]!.lv = encodeNum(level);
    PlayerInfo.saveUserData('researchData');
    frames(1);
    const { damage } = boxsMap.getPaoStats({ type: 1, lv: 1, d: undefined });
    const shown = Number(text('damage'));
    return { shown, gain: text('gain'), battle: Math.round(NumMath.multi(damage, 1 / shown).value) };
  });
  expect(seen.map(({ gain }) => gain)).toEqual(['+7%', '+114%', '+7%', '+7%']);
  expect(seen.map(({ battle }) => battle)).toEqual([1, 1, 1, 1]);
  expect(seen[2]!.shown / seen[1]!.shown).toBeCloseTo(2.14, 1);
});

it('a medal levels up with its weakest cannon and strengthens all cannons of that type', () => {
  const { upgradeButton, tap, Global, boxsMap, setGold } = begin(
    {},
    { research1: researched(1, [8, ...Array(11).fill(9)]) },
  );
  const lastCannon = () => boxsMap.getPaoStats({ type: 1, lv: 12, d: undefined }).damage;
  const before = lastCannon();
  setGold(1000);
  tap(upgradeButton());
  expect([Global.medalConfig.cannonLv, Global.medalBuff.cannonDamage]).toEqual([2, 100]);
  expect(NumMath.divideForPer(lastCannon(), before)).toBeCloseTo(2 / 1.5);
});

it('the quick upgrade buys exactly the levels that a medal lacks, at the normal price', () => {
  const levels = [12, ...Array(10).fill(24), 40];
  const world = begin({}, { research1: researched(1, levels) });
  const { tap, find, game, setGold, gold, seconds, Global, PlayerInfo } = world;
  const price = priceOf(12, 24);
  const press = () => tap(buttonsIn(game.fastLvUp!)[0]!);
  tap(find('fast')!);
  seconds(1);
  setGold(price - 0.01);
  press();
  expect(world.levels()).toEqual(levels);
  setGold(price + 5);
  press();
  expect(world.levels()).toEqual([24, ...levels.slice(1)]);
  expect(gold()).toBeCloseTo(5);
  expect([Global.medalConfig.cannonLv, PlayerInfo.questData.lvUpPao]).toEqual([3, [12, 0]]);
});

it('technologies cost diamonds, unlock one after the other, and have a maximum level', () => {
  const { openTab, upgradeButton, tap, technologies, PlayerInfo, Global, frames } = begin(
    { diamond: encodeNum(1000) },
    { research4: [0, 67, 0, 0, 9, 0, 0, 0, 0, 0, 0].map(encodeNum) },
  );
  openTab(3);
  const diamonds = () => decodeNum(PlayerInfo.userData.diamond);
  tap(upgradeButton(5));
  expect([technologies()[5], diamonds()]).toEqual([0, 1000]);
  tap(upgradeButton(4));
  frames(1);
  tap(upgradeButton(5));
  expect([technologies().slice(4, 6), diamonds(), Global.researchBuff.addLv3]).toEqual([[10, 1], 1000 - 200 - 30, 1]);
  PlayerInfo.userData.diamond = encodeNum(25 * 68);
  tap(upgradeButton(1));
  tap(upgradeButton(1));
  expect([technologies()[1], diamonds(), PlayerInfo.userData.maxComposeNum]).toEqual([68, 0, 80]);
});

it('star cannons are listed strongest first and can be filtered by class', () => {
  const star = (i: number, stars: number, level: number) => ({ i, star: encodeNum(stars), l: encodeNum(level) });
  const { openTab, find, stage, seconds, text } = begin(
    {},
    {},
    {
      mapBox: [{ type: 1, lv: 14, x: 2, y: 2, d: star(1, 5, 3) }],
      haveBoxType1: [{ lv: 12 }, { lv: 31, d: star(2, 5, 9) }],
      haveBoxType2: [{ lv: 13, d: star(3, 7, 1) }],
    },
  );
  const list = () => find('list') as unknown as { items: { type: number; lv: number }[] };
  const ids = () => list().items.map(({ type, lv }) => 100 * type + lv);
  openTab(2);
  expect(ids()).toEqual([213, 131, 114]);
  // Tap the filter for light cannons.
  const filters = find('filters')!.toWorld();
  stage.touches.start(0, filters.x - 140, filters.y);
  stage.touches.end(0);
  seconds(0.5);
  expect(ids()).toEqual([114]);
  expect(text('empty')).toBe('');
});

it('the list of star cannons is updated after automatic merges', () => {
  const starCannon = (i: number) => ({ lv: 13, d: { i, star: encodeNum(1), l: encodeNum(1) } });
  const { openTab, find, composeBoxs, seconds, PlayerInfo } = begin(
    {},
    {},
    { haveBoxType1: [starCannon(1), starCannon(2)] },
  );
  const stars = () => (find('list') as unknown as { items: { star: number }[] }).items.map(({ star }) => star);
  openTab(2);
  expect(stars()).toEqual([1, 1]);
  PlayerInfo.gameSet.b_star = true;
  composeBoxs.mergePairs();
  seconds(1);
  expect(stars()).toEqual([2]);
});
