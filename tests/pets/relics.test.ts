/*
 * Checks the prices, unlocking, upgrading and resetting of the pet's five relics. Prices and
 * upgrades are tested through the rule functions, while resets and the way to the lucky house go
 * through the relic window and its buttons. Crystals are item 1032, and relic levels are stored
 * encoded in the pet record as sq1 to sq5.
 */
import { expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { PetRecord } from '../../src/core/records.ts';
import { relicLevel } from '../../src/pets/petRules.ts';
import { isUnlocked, lastUnlocked, RELICS, relicPrice, relicRefusal, upgradeRelic } from '../../src/pets/relicRules.ts';
import { startGame } from '../startGame.ts';

/**
 * The position in levels decides the relic: [49, 0] becomes sq1 = 49 and sq2 = 0, and relics
 * beyond the list get no field. With no crystals the bag holds no entry for them, rather than one
 * with a count of zero.
 */
function begin(crystals: number, levels: readonly number[] = [], diamonds = 100, stage = 200) {
  const relics = Object.fromEntries(levels.map((level, index) => [`sq${index + 1}`, encodeNum(level)]));
  const items = crystals ? [{ id: 1032, num: encodeNum(crystals) }] : [];
  const game = startGame({
    save: {
      userData: {
        stage,
        bestStage: stage,
        diamond: encodeNum(diamonds),
        bag: { items, boxs: [], equips: [], activity: [] },
        pet: { id: 0, lv: encodeNum(60), exp: encodeNum(0), equip: {}, havePets: [0], ...relics } as never as PetRecord,
      },
    },
  });
  game.seconds(2);
  const { userData } = game.PlayerInfo;
  const held = () => game.held(1032);
  return { game, userData, held, levels: () => RELICS.map(relicLevel) };
}

// Each row holds the relic, its prices at levels 0, 49 and 99, and the sum of its first 50
// upgrades.
it.each([
  [1, 1, 20, 40, 520],
  [2, 1, 30, 60, 785],
  [3, 2, 41, 81, 1060],
  [4, 3, 61, 121, 1600],
  [5, 4, 82, 162, 2140],
])('prices of relic %i', (relic, first, half, last, toHalf) => {
  expect([0, 49, 99].map((level) => relicPrice(relic, level))).toEqual([first, half, last]);
  expect(Array.from({ length: 50 }, (_, level) => relicPrice(relic, level)).reduce((a, b) => a + b)).toBe(toHalf);
});

it('relics unlock one after the other and are upgraded with crystals', () => {
  // Relic 2 opens when relic 1 reaches 50. The 100 of relic 5 shows that a high level further on
  // unlocks nothing in between.
  const { held, levels } = begin(50, [49, 0, 0, 0, 100]);
  expect([lastUnlocked(), isUnlocked(2), relicRefusal(2), upgradeRelic(2)]).toEqual([
    1,
    false,
    '该奇遇尚未解锁',
    false,
  ]);
  // The step from 49 to 50 costs 20 crystals, which leaves 30. The next one costs 21 and leaves 9,
  // too few for a third.
  expect([upgradeRelic(1), isUnlocked(2), lastUnlocked(), held()]).toEqual([true, true, 2, 30]);
  expect([upgradeRelic(1), upgradeRelic(1), relicRefusal(1)]).toEqual([true, false, '上古晶石不足']);
  expect([levels(), held()]).toEqual([[51, 0, 0, 0, 100], 9]);
});

it('a reset costs 100 diamonds, refunds all crystals and is saved', () => {
  const { game, userData, held, levels } = begin(7, [50, 3, 1, 1, 2]);
  game.Main.open('petRelics');
  game.seconds(1);
  game.tap(game.game.petRelics!.find('reset')!);
  game.seconds(1);
  game.tap(game.game.yesOrNo!.find('yes')!);
  game.seconds(1);
  // The refund adds up the prices paid: 520 for 50 levels of relic 1, then 1 + 2 + 2 = 5, 2, 3 and
  // 4 + 5 = 9 for the others, on top of the 7 crystals already held.
  expect([levels(), held(), decodeNum(userData.diamond)]).toEqual([[0, 0, 0, 0, 0], 7 + 520 + 5 + 2 + 3 + 9, 0]);
  const later = startGame({ storage: game.storage });
  later.seconds(1);
  expect([relicLevel(1), decodeNum(later.PlayerInfo.userData.diamond)]).toEqual([0, 0]);
});

it('a reset changes nothing if the player can no longer pay for it', () => {
  const { game, userData, held, levels } = begin(0, [10]);
  game.Main.open('petRelics');
  game.seconds(1);
  game.tap(game.game.petRelics!.find('reset')!);
  game.seconds(1);
  // Spends one diamond while the question is open, so 99 are left when it is answered. The price
  // must therefore be checked again on confirmation.
  game.Global.diamondChange(-1);
  game.tap(game.game.yesOrNo!.find('yes')!);
  game.seconds(1);
  expect([levels()[0], held(), decodeNum(userData.diamond)]).toEqual([10, 0, 99]);
});

it.each([
  [229, false],
  [230, true],
])('without crystals, an upgrade opens the lucky house if unlocked (best stage %i: %s)', (stage, open) => {
  const { game } = begin(0, [], 0, stage);
  game.Main.open('petRelics');
  game.seconds(1);
  game.tap(game.game.petRelics!.find('lvUp')!);
  game.seconds(1);
  expect(Boolean(game.game.zhanbu)).toBe(open);
});
