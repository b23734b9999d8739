/*
 * Checks merging, equipping and removing crystals, first through the functions and then through
 * the windows. Crystals move between two places: counted bag entries per kind and grade, and the
 * eq string of a cannon, which has one slot per kind. The begin helper starts a game with a given
 * stock and cannons, and the tests compare both places afterwards. Gold is the third state
 * involved, since merging costs gold as well as crystals.
 */
import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { addBagItemById } from '../../src/core/bag.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { BigNum, StarCannonRecord } from '../../src/core/records.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import {
  equipBest,
  equipCrystal,
  equippedCrystals,
  unequipAll,
  unequipCrystal,
} from '../../src/growth/cannon/equippedCrystals.ts';
import {
  canMerge,
  canMergeAny,
  heldCrystals,
  mergeAll,
  mergeOnce,
  mergePrice,
  planMerges,
} from '../../src/growth/library/merging.ts';
import type { Button } from '../../src/ui/button.ts';
import type { FooterButtons } from '../../src/ui/fullScreenWindow.ts';
import type { NodeGrid } from '../../src/ui/nodeGrid.ts';
import { startGame } from '../startGame.ts';

/**
 * The index of a kind is also its slot on a cannon, which the totals in the random test rely on.
 */
const KINDS = [4101, 4102, 4103, 4104];
const GRADES = Array.from({ length: 16 }, (_, grade) => grade);
/**
 * Large enough that gold does not limit the merges in these tests.
 */
const RICH: BigNum = { unit: 20, value: 1 };

/** Crystals in the bag: kind, grade, count. */
type Stock = readonly (readonly [kind: number, grade: number, count: number])[];

function begin(stock: Stock, cannons: Partial<StarCannonRecord>[] = [{}]) {
  const equips = stock.map(([id, grade, count]) => ({ id, num: encodeNum(count), lv: `a${grade}` }));
  const details = cannons.map((more, index) => ({ i: index + 1, l: encodeNum(1), star: encodeNum(1), ...more }));
  // The first cannon stands on the field and the others wait in the grid. The records are
  // collected in that same order below, so the indexes match the argument.
  const [onField, ...onGrid] = details;
  const game = startGame({
    save: {
      userData: { stage: 50, bestStage: 50, bag: { items: [], boxs: [], equips, activity: [] } },
      boxData: {
        mapBox: [{ type: 1, lv: 13, x: 2, y: 2, d: onField }],
        haveBoxType1: onGrid.map((d) => ({ lv: 14, d })),
      },
    },
  });
  game.seconds(2);
  const { boxData } = game.PlayerInfo;
  // Taken from the loaded data, not from the objects built above, so changes made by the game show
  // up here.
  const records = [...boxData.mapBox, ...boxData.haveBoxType1].map(({ d }) => d as StarCannonRecord);
  return {
    game,
    cannons: records,
    // Sets the balance instead of adding to it: the first call takes away all the gold there is,
    // the second adds the amount.
    gold(amount: BigNum) {
      game.Global.moneyChange(game.PlayerInfo.userData.money);
      game.Global.moneyChange(amount, true);
    },
    held: (kind: number) => GRADES.map((grade) => heldCrystals(kind, grade)),
  };
}

describe('merging', () => {
  it('takes three crystals and the gold, or returns the reason and changes nothing', () => {
    const { game, gold, held } = begin([
      [4101, 0, 4],
      [4101, 1, 2],
      [4101, 15, 9],
    ]);
    // Pays for exactly one merge, so the balance is 0 after the first success.
    gold(mergePrice(0));
    const before = JSON.stringify(game.PlayerInfo.userData.bag);
    // Three reasons to refuse: two crystals are fewer than three, grade 15 is the highest even
    // with nine crystals, and kind 4102 is not in the bag.
    expect([mergeOnce(4101, 1), mergeOnce(4101, 15), mergeOnce(4102, 0)]).toEqual(['材料不足', '品阶已满', '材料不足']);
    expect(JSON.stringify(game.PlayerInfo.userData.bag)).toBe(before);
    expect(mergeOnce(4101, 0)).toBeUndefined();
    expect(held(4101).slice(0, 3)).toEqual([1, 3, 0]);
    expect(game.PlayerInfo.userData.money.value).toBe(0);
    // There are now three crystals of grade 1, so only the gold is missing.
    expect(mergeOnce(4101, 1)).toBe('金币不足');
    expect(held(4101).slice(0, 3)).toEqual([1, 3, 0]);
    expect([canMerge(4101, 1), canMerge(4101, 15), canMergeAny(4101)]).toEqual([false, false, false]);
  });

  // With enough gold, nine crystals become three of grade 1 and those become one of grade 2: 3 + 1
  // = 4 merges. Gold for 2.5 merges pays for two, which leaves three crystals of grade 0 and two
  // of grade 1.
  it.each([
    ['every possible merge', 9, RICH, 4, [0, 0, 1]],
    ['only the merges that the player can pay for', 9, undefined, 2, [3, 2, 0]],
    ['nothing without three equal crystals', 2, RICH, 0, [2, 0, 0]],
  ] as const)('all crystals at once performs %s', (_, count, money, total, left) => {
    const { game, gold, held } = begin([[4103, 0, count]]);
    gold(money ?? NumMath.multi(mergePrice(0), 2.5));
    // The plan and the expected balance have to be worked out first, because mergeAll changes the
    // stock and the gold they depend on.
    const { cost } = planMerges(4103);
    const rest = NumMath.minuse(game.PlayerInfo.userData.money, cost);
    expect(mergeAll(4103).total).toBe(total);
    expect(held(4103).slice(0, 3)).toEqual(left);
    expect(game.PlayerInfo.userData.money).toEqual(rest);
  });
});

describe('equipping crystals', () => {
  it('selects the best ones from bag and slots, and updates the battle immediately', () => {
    const { game, cannons, held } = begin(
      [
        [4101, 3, 1],
        [4101, 7, 1],
        [4103, 2, 1],
      ],
      [{ eq: 'n_15_4_n' }],
    );
    const [cannon] = cannons;
    const damage = () => game.boxsMap.getPaoStats(game.PlayerInfo.boxData.mapBox[0]!).damage;
    // Measured while slots 1 and 2 are filled. The damage is the same once all slots are empty, so
    // here only the crystal in slot 0 changes it.
    const before = damage();
    expect(equipBest(cannon!)).toBe(true);
    // Grade 7 wins over grade 3 in slot 0, while the worn grade 4 in slot 2 stays because the bag
    // only offers grade 2.
    expect(cannon!.eq).toBe('7_15_4_n');
    expect(NumMath.numCompare(damage(), before)).toBe(1);
    expect([held(4101)[3], held(4101)[7], held(4103)[2]]).toEqual([1, 0, 1]);
    expect(equipBest(cannon!)).toBe(false);
    unequipAll(cannon!);
    // Removing the last crystals deletes the field rather than leaving a string of empty slots.
    expect('eq' in cannon!).toBe(false);
    expect(damage()).toEqual(before);
  });

  it('fails for a cannon that the player no longer owns', () => {
    const { game, cannons, held } = begin([[4101, 3, 1]], [{}, { eq: '2_n_n_n' }]);
    // Emptying the list leaves cannons[1] as a record that belongs to nobody. Neither call may
    // then move a crystal to or from the bag.
    game.PlayerInfo.boxData.haveBoxType1.length = 0;
    expect([equipCrystal(cannons[1]!, 0, 3), unequipAll(cannons[1]!)]).toEqual([false, false]);
    expect(held(4101).slice(0, 4)).toEqual([0, 0, 0, 1]);
  });
});

it('merging, equipping and removing crystals at random never loses or duplicates any', () => {
  const stock = KINDS.flatMap((kind) => [0, 1, 2, 5].map((grade) => [kind, grade, 7 + grade] as const));
  const { cannons, gold, held } = begin(stock, [{}, { eq: '3_n_0_n' }, { eq: 'n_n_n_15' }]);
  gold(RICH);
  /** Value of all crystals of each kind, converted to crystals of the lowest grade. */
  const values = () =>
    KINDS.map((kind, slot) => {
      // Compares with undefined because grade 0 is a worn crystal too.
      const worn = cannons.map((cannon) => equippedCrystals(cannon)[slot]).filter((grade) => grade !== undefined);
      // Three crystals make one of the next grade, so a grade counts as 3 ** grade and a merge
      // keeps the sum. Kind 4101 starts with 7 + 24 + 81 + 2916 in the bag and 27 on a cannon,
      // 3055 in all.
      return worn.reduce((sum, grade) => sum + 3 ** grade, 0) + held(kind).reduce((sum, n, g) => sum + n * 3 ** g, 0);
    });
  const before = values();
  const random = createRandom(7);
  const upTo = (end: number) => Math.floor(random() * end);
  for (let step = 0; step < 600; step++) {
    const cannon = cannons[upTo(3)]!;
    // The second equip action draws only grades 0 to 3, so it finds a crystal in the bag more
    // often than the first.
    const actions = [
      () => equipCrystal(cannon, upTo(4), upTo(16)),
      () => equipCrystal(cannon, upTo(4), upTo(4)),
      () => unequipCrystal(cannon, upTo(4)),
      () => mergeOnce(KINDS[upTo(4)]!, upTo(16)),
      () => equipBest(cannon),
      () => unequipAll(cannon),
    ];
    actions[upTo(actions.length)]!();
    if (step % 150 === 149) mergeAll(KINDS[upTo(4)]!);
    expect(values()).toEqual(before);
  }
});

it('crystals can be merged in the library, equipped in the picker, and removed in their details', () => {
  const { game, gold, cannons, held } = begin([
    [4101, 0, 3],
    [4101, 4, 1],
  ]);
  gold(RICH);
  const { Main } = game;
  const part = <N extends Node>(window: 'equipWindow' | 'crystalPicker' | 'crystalDetails', name: string) =>
    game.game[window]!.find(name) as N;

  game.seconds(5);
  Main.open('equipWindow');
  game.seconds(1);
  // The open window clears the battlefield. Monsters return after it is closed, and the stage must
  // not have changed.
  expect(game.monsters.monstersJs).toHaveLength(0);
  game.tap(part<NodeGrid<Node>>('equipWindow', 'grades').items[0]!);
  part<FooterButtons>('equipWindow', 'foot').main.tapped();
  expect(held(4101).slice(0, 2)).toEqual([0, 1]);
  game.tap(part('equipWindow', 'closeBtn'));
  game.seconds(5);
  expect(game.game.equipWindow).toBeUndefined();
  expect(game.monsters.monstersJs.length).toBeGreaterThan(0);
  expect(game.PlayerInfo.userData.stage).toBe(50);

  Main.open('crystalPicker', cannons[0]!, 0);
  game.seconds(1);
  // Nothing is selected yet, so the picker has to stay open.
  part<Button>('crystalPicker', 'equip').tapped();
  expect(game.game.crystalPicker).toBeDefined();
  game.tap(part('crystalPicker', 'list').children[0]!.children[0]!);
  part<Button>('crystalPicker', 'equip').tapped();
  game.seconds(1);
  expect(cannons[0]!.eq).toBe('4_n_n_n');

  Main.open('itemDetailsNode', 4101, 'a1');
  game.seconds(1);
  expect((part('crystalDetails', 'stock') as Label).text).toBe('库存数量：1');
  game.game.crystalDetails!.close();
  game.seconds(1);
  // Passing the cannon shows the crystal it wears, so that it can be taken off; the earlier call
  // showed one from the bag.
  Main.open('crystalDetails', 4101, 4, cannons[0]!);
  game.seconds(1);
  part<Button>('crystalDetails', 'takeOffBtn').tapped();
  game.seconds(1);
  expect([cannons[0]!.eq, held(4101)[4]]).toEqual([undefined, 1]);
});

it('the merge buttons are disabled while the player has no crystals', () => {
  const { game } = begin([]);
  game.Main.open('equipWindow');
  game.seconds(1);
  const { main, second } = game.game.equipWindow!.find('foot') as FooterButtons;
  expect([main.enabled, second.enabled]).toEqual([false, false]);
  // A single crystal is enough to enable both buttons, although a merge takes three, and the open
  // window has to notice the change itself.
  addBagItemById('equips', 4101, 1, 'a0');
  game.seconds(1);
  expect([main.enabled, second.enabled]).toEqual([true, true]);
});
