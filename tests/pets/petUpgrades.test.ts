/*
 * Checks feeding, levelling, transforming, washing and switching pets, first by calling the rule
 * functions directly and then through the pet window. Each test builds a save with plain numbers,
 * which begin encodes before it starts a game from them. The rule functions take no world
 * argument, so they act on the game started last. Tests then read the pet record, the item stock
 * or the screen to see what changed.
 */
import { describe, expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { PetRecord } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import { advancedSkillChance, feed, levelUp, switchPets, transformPet, wash } from '../../src/pets/petUpgrades.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { buttonsIn } from '../buttonsIn.ts';
import { startGame } from '../startGame.ts';

/**
 * Level, food and washed stand for the stored fields lv, exp and dp, which are left out of the
 * type because begin must encode them. Items maps an item id to a plain count.
 */
interface Start extends Partial<Omit<PetRecord, 'lv' | 'exp' | 'dp'>> {
  level?: number;
  food?: number;
  washed?: number;
  items?: Record<number, number>;
  now?: number;
}

/**
 * Later spreads win, so a test can replace havePets, equip or todyBread through the extra fields.
 * The game runs for one second before the helpers are returned, and pet is the live record, so it
 * shows later changes without being read again.
 */
function begin({ level = 1, food = 0, washed = 0, items = {}, now, ...more }: Start = {}) {
  const pet = {
    ...{ id: 0, havePets: [0], highSkill: false, skill: {}, equip: {}, todyBread: true },
    ...{ lv: encodeNum(level), exp: encodeNum(food), dp: encodeNum(washed) },
    ...more,
  };
  const bag = {
    items: Object.entries(items).map(([id, num]) => ({ id: Number(id), num: encodeNum(num) })),
    ...{ boxs: [], equips: [], activity: [] },
  };
  const mapBox = [{ type: 1 as const, lv: 5, x: 2, y: 2 }];
  const world = startGame({
    now,
    save: { userData: { bestStage: 200, NV: 9000, pet, bag }, boxData: { mapBox } },
  });
  world.seconds(1);
  const { Main, PlayerInfo, seconds, tap } = world;
  return Object.assign(world, {
    pet: PlayerInfo.userData.pet,
    number: (field: 'lv' | 'exp' | 'dp') => decodeNum(PlayerInfo.userData.pet[field]),
    text: (name: string) => (Main.node.find(name) as Node & { text: string }).text,
    openWindow() {
      Main.open('petWindow');
      seconds(1);
    },
    // Takes the last button with this text, so if several share it, the one that comes latest in
    // buttonsIn is tapped. The text must exist, because the result is passed on unchecked.
    press(text: string) {
      tap(buttonsIn(Main.node).findLast((button) => button.text === text)!);
    },
  });
}

describe('pet upgrades', () => {
  it('levels cost more after level 40 and end at 60', () => {
    // Pairs of current level and food needed for the next one. The last two points fit a step of
    // 100 per level: 300 + 18 * 100 = 2100.
    for (const [level, cost] of [
      [1, 200],
      [40, 200],
      [41, 300],
      [59, 2100],
    ]) {
      // Starts one bread short. At level 41 that is 250 food: the level is refused, the only bread
      // adds 50 to reach 300, the second feeding fails because none is left, and the level then
      // uses up exactly 300.
      const { number } = begin({ level, food: cost - 50, items: { 1011: 1 } });
      expect(levelUp()).toBe(false);
      expect([feed(1011, 50), feed(1011, 50)]).toEqual([true, false]);
      expect(levelUp()).toBe(true);
      expect([number('lv'), number('exp')]).toEqual([level + 1, 0]);
    }
    const { number } = begin({ level: 60, food: 9999 });
    expect(levelUp()).toBe(false);
    expect(number('exp')).toBe(9999);
  });

  it('a transformation gives any other kind, and known kinds increase the chance of an advanced skill', () => {
    const tries = 20000;
    const { pet, held } = begin({ items: { 1009: tries } });
    expect(advancedSkillChance()).toBe(0.1);
    // The copied list [0] supplies the counter of kind 0, and the twelve added zeros those of
    // kinds 1 to 12. Because concat copies, kinds added to havePets later don't disturb the
    // counters.
    const counts = pet.havePets.concat(Array(12).fill(0));
    let [newKinds, advanced] = [0, 0];
    for (let index = 0; index < tries; index++) {
      const before = pet.id;
      // The result is truthy only for a kind the player did not have yet, so this ends at 12.
      // Without items the function returns undefined instead.
      if (transformPet()) newKinds++;
      expect(pet.id).not.toBe(before);
      counts[pet.id]++;
      if (pet.highSkill) advanced++;
    }
    // Each try used one item, and the twelve new kinds join the first one to make 13. Kind 0 was
    // the starting pet and is never drawn again.
    expect([held(1009), newKinds, counts[0], pet.havePets.length]).toEqual([0, 12, 0, 13]);
    expect(transformPet()).toBeUndefined();
    // The chance rises from 0.1 with one known kind to about 0.46 with 13, which is 0.36 for
    // twelve more kinds. The few tries before the last kind is found hardly matter among 20000,
    // and the check allows a deviation of 0.05.
    expect(advanced / tries).toBeCloseTo(0.46, 1);
    // No kind comes twice in a row, so a weight of 0.7 makes the rare kinds 0.72 times as frequent.
    expect((counts[2] + counts[4]) / (counts[1] + counts[3])).toBeCloseTo(0.72, 1);
  });

  it.each([
    { washed: 0.45, min: 10, max: 30, mean: 20 },
    { washed: 0.5, min: -10, max: 30, mean: 8 },
    { washed: 20, min: -10, max: 30, mean: 8 },
    { washed: 20.01, min: -10, max: 30, mean: -1 },
  ])('ten washes at once all use the odds for a previous gain of $washed', ({ washed, min, max, mean }) => {
    // Each batch uses ten items, so the stock is exactly used up at the end and one more wash
    // returns undefined.
    const batches = 1000;
    const { pet, number } = begin({ items: { 1018: 10 * batches } });
    let sum = 0;
    for (let batch = 0; batch < batches; batch++) {
      // Every batch starts from the same gain again. If the odds followed the running gain within
      // a batch, one that starts at 0.45 could pass 0.5 midway, get the less favourable odds and
      // end below the minimum of 10.
      pet.dp = encodeNum(washed);
      const change = wash(10)!;
      expect(change).toBeGreaterThanOrEqual(min);
      expect(change).toBeLessThanOrEqual(max);
      // The change counts hundredths: 0.45 with a change of 12 becomes 57 / 100 = 0.57. Rounding
      // in whole hundredths avoids floating-point remainders that would break the exact
      // comparison.
      expect(number('dp')).toBe(Math.round(100 * washed + change) / 100);
      sum += change;
    }
    expect(Math.abs(sum / batches - mean)).toBeLessThan(0.7);
    expect(wash(1)).toBeUndefined();
  });
});

describe('two pets', () => {
  const claw = (id: number) => ({ id, n: 0.5, tz: 1 });

  it('are switched together with their attributes and equipment, and the cannons are updated', () => {
    // Three pieces with the same tz form the set that sets Global.tzSkill to 1. The other pet
    // wears nothing, so the skill must drop to 0 after the switch and return with the equipment.
    const equip = { xl: claw(4001), head: claw(4002), shou: claw(4003) };
    const { pet, number, boxsMap, Global } = begin({
      id: 7,
      level: 40,
      food: 70,
      washed: 0.3,
      equip,
      havePets: [0, 7],
    });
    const strongest = boxsMap.getHighestDamage();
    expect(Global.tzSkill).toBe(1);
    expect(switchPets()).toBe(true);
    // No second pet was saved, so the first switch creates one of kind 0 at level 1 with nothing
    // on. The list of known kinds belongs to the player and survives the switch.
    expect(pet).toMatchObject({ id: 0, highSkill: false, equip: {}, havePets: [0, 7] });
    expect([number('lv'), number('exp'), number('dp'), Global.tzSkill]).toEqual([1, 0, 0, 0]);
    // A result of 1 means that the earlier damage is the greater one, so the cannons were
    // recalculated for the weaker pet.
    expect(NumMath.numCompare(strongest, boxsMap.getHighestDamage())).toBe(1);
    // Switching back works, too.
    expect(switchPets()).toBe(true);
    expect([pet.id, number('lv'), number('dp'), pet.equip, Global.tzSkill]).toEqual([7, 40, 0.3, equip, 1]);
    expect(boxsMap.getHighestDamage()).toEqual(strongest);
  });

  it('can’t be switched during a journey or below level 40; a damaged record becomes a new pet', () => {
    const travelling = begin({ id: 3, level: 50, youliTime: 60, yt: 1 });
    expect([switchPets(), travelling.pet.id]).toEqual([false, 3]);
    const young = begin({ id: 3, level: 39 });
    expect([switchPets(), young.pet.id]).toEqual([false, 3]);
    // The level 7 is usable and is kept in encoded form. The unknown kind 99 becomes 0, the absent
    // food becomes 0, and the text in place of the equipment becomes an empty set.
    const damaged = begin({ id: 3, level: 40, tempPet: { id: 99, lv: 7, equip: 'x' } as never });
    expect(switchPets()).toBe(true);
    expect(damaged.pet).toMatchObject({ id: 0, lv: encodeNum(7), exp: encodeNum(0), equip: {} });
  });
});

describe('the pet screen', () => {
  it('gives two breads a day, also at midnight while it is open', () => {
    const now = new Date(2026, 5, 10, 23, 59, 50).getTime();
    const { openWindow, held, game, seconds } = begin({ todyBread: false, now });
    openWindow();
    // Opening the window a second time on the same day must not add more bread, so the count is
    // still 2.
    game.petWindow!.close();
    seconds(1);
    openWindow();
    expect(held(1011)).toBe(2);
    // Four seconds have passed since 23:59:50, so ten more cross midnight without the window being
    // opened again.
    seconds(10);
    expect(held(1011)).toBe(4);
  });

  it('unlocks its tabs by level, and a double tap transforms the pet only once', () => {
    const { openWindow, press, seconds, frames, text, game, pet, held } = begin({ level: 29, items: { 1009: 2 } });
    openWindow();
    const tabs = game.petWindow!.find('tabs') as Tabs;
    // The locked tabs come first, while tab 0 is chosen, so a refusal shows as 0. Trying tab 1
    // first would change what the other two rows expect.
    for (const [tab, shown] of [
      [3, 0],
      [2, 0],
      [1, 1],
    ]) {
      tabs.choose(tab);
      expect(tabs.chosen).toBe(shown);
    }
    frames(20);
    press('蜕变');
    frames(20);
    // This tap falls into the running transformation, and the close request follows at once. The
    // window must stay until the transformation is over, and only one of the two items may be
    // used.
    press('蜕变');
    game.petWindow!.close();
    seconds(0.4);
    expect(game.petWindow).toBeDefined();
    expect([held(1009), pet.havePets.length]).toEqual([1, 2]);
    expect(text('name')).not.toBe('小火鸟');
    seconds(2);
    expect(game.petWindow).toBeUndefined();
  });

  it('feeds bread repeatedly while the button is held, but only one golden pill', () => {
    const { openWindow, press, seconds, stage, game, number, held } = begin({ items: { 1011: 5, 1009: 3 } });
    openWindow();
    press('喂食');
    seconds(1);
    // Keeps the finger down for three seconds, long enough to use up five breads, and then lets
    // the game settle after the release.
    const hold = () => {
      const { x, y } = game.petFood!.find('feedBtn')!.toWorld();
      stage.touches.start(0, x, y);
      seconds(3);
      stage.touches.end(0);
      seconds(1);
    };
    hold();
    expect([held(1011), number('exp')]).toEqual([0, 250]);
    const pill = game.petFood!.find('pill')!.toWorld();
    stage.touches.start(0, pill.x, pill.y);
    stage.touches.end(0);
    hold();
    // The pill was selected by the short tap. Although the button is held as long as before, just
    // one of the three is eaten, which adds 600 food to the 250 from the breads.
    expect([held(1009), number('exp')]).toEqual([2, 850]);
  });
});
