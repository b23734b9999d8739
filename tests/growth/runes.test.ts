import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { buyRunes, CHESTS } from '../../src/growth/runeBoard/chests.ts';
import { RuneSlot } from '../../src/growth/runeBoard/runeSlot.ts';
import {
  codeOf,
  hasFillableSlot,
  insertRune,
  ownedRunes,
  SLOT,
  SLOTS,
  unlockSlots,
} from '../../src/growth/runeBoard/slots.ts';
import { canUpgrade, getStoneAttr, upgradeRune } from '../../src/growth/runes.ts';
import { COLOUR } from '../../src/ui/style.ts';
import { type StartOptions, startGame } from '../startGame.ts';

/** Level and spare copies of runes, by id. */
type Runes = Record<number, [lv: number, num: number]>;

function begin(stage: number, gem = 0, runes: Runes = {}, options: StartOptions = {}) {
  const save = { userData: { bestStage: stage - 1, stage: stage - 1, gem: encodeNum(gem) } };
  const game = startGame({ save, ...options });
  game.seconds(3);
  const { stoneData } = game.PlayerInfo;
  for (const [id, [lv, num]] of Object.entries(runes)) Object.assign(stoneData.haveStone[Number(id)]!, { lv, num });
  return { ...game, game, stoneData, gems: () => Number(atob(game.PlayerInfo.userData.gem)) };
}

describe('slots', () => {
  it.each([
    [99, [[-2, -2], [-2, -1, -1, -2], [-2, -3, -1, -2], [-2, -2, -2, -2], [-2, -2, -2, -2], [-2]]],
    [100, [[-2, -2], [-2, -1, -1, -2], [-2, -3, -3, -2], [-2, -1, -2, -2], [-2, -2, -2, -2], [-2]]],
    [800, [[-3, -3], [-3, -3, -3, -3], [-3, -3, -3, -3], [-3, -3, -3, -3], [-1, -2, -3, -2], [-3]]],
    [9999, [[-3, -3], [-3, -3, -3, -3], [-3, -3, -3, -3], [-3, -3, -3, -3], [-3, -2, -3, -2], [-3]]],
  ])('in an old save at stage %i are unlocked up to that stage', (stage, slots) => {
    expect(begin(stage).stoneData.stoneUsed).toEqual(slots);
  });

  it('unlock with a new best stage and keep their runes', () => {
    const { game, stoneData } = begin(199, 0, { 4: [0, 1] });
    insertRune(4, [2, 1]);
    game.PlayerInfo.userData.bestStage = 199;
    game.Main.checkUnlock();
    expect(stoneData.stoneUsed.slice(0, 3)).toEqual([
      [-2, -1],
      [-2, -3, -3, -1],
      [-2, 4, -3, -2],
    ]);
    unlockSlots();
    expect(stoneData.stoneUsed[0]).toEqual([-2, -1]);
  });

  it('need attention only if the player has a matching rune or can draw one', () => {
    const { game, stoneData } = begin(76);
    expect(hasFillableSlot()).toBe(false);
    stoneData.haveStone[13]!.num = 1;
    expect(hasFillableSlot()).toBe(false);
    stoneData.haveStone[3]!.num = 1;
    expect(hasFillableSlot()).toBe(true);
    insertRune(3, [2, 1]);
    game.PlayerInfo.userData.gem = encodeNum(300);
    expect(hasFillableSlot()).toBe(false);
  });
});

it('a rune can only be in one slot, and its effect applies immediately', () => {
  const { game, stoneData } = begin(200, 0, { 3: [3, 0], 4: [0, 1] });
  insertRune(3, [2, 1]);
  insertRune(3, [1, 1]);
  expect([stoneData.stoneUsed[1]![1], stoneData.stoneUsed[2]![1]]).toEqual([3, -3]);
  expect(game.Global.stoneBuff.cannonDamage).toBe(1);
  insertRune(4, [1, 1]);
  expect(game.Global.stoneBuff).toMatchObject({ cannonDamage: 0.5, magicDamage: 0 });
});

it('a rune upgrade takes copies and gems, or nothing if either is missing', () => {
  const { gems, stoneData } = begin(100, 1100, { 0: [0, 3], 1: [0, 1], 6: [15, 900], 4: [1, 4] });
  expect(upgradeRune(0)).toBe(true);
  expect([stoneData.haveStone[0], gems()]).toEqual([{ id: 0, lv: 1, num: 1, type: 0 }, 700]);
  // These runes lack copies or gems, or have their maximum level.
  const before = JSON.stringify(stoneData);
  for (const id of [0, 1, 4, 6]) expect([canUpgrade(getStoneAttr(id)!), upgradeRune(id)]).toEqual([false, false]);
  expect([JSON.stringify(stoneData), gems()]).toEqual([before, 700]);
});

describe('chests', () => {
  const ONE = CHESTS[0];
  const FIFTY = CHESTS[2];
  const drawn = (runes: ReturnType<typeof buyRunes>) => runes!.length;

  it('cost tickets if the player has enough, otherwise gems', () => {
    const { game, gems } = begin(100, 13600);
    game.Global.addBagItemById('items', 1007, 49);
    expect(drawn(buyRunes(FIFTY))).toBe(50);
    expect(gems()).toBe(100);
    expect(drawn(buyRunes(ONE))).toBe(1);
    expect([gems(), buyRunes(FIFTY)]).toEqual([100, undefined]);
    expect(game.PlayerInfo.userData.bag.items).toContainEqual({ id: 1007, num: encodeNum(48) });
  });

  it('are free in the tutorial, and the price is not red', () => {
    const { game, gems, stoneData } = begin(100);
    game.Guide!.teach('runes');
    game.Main.open('stoneBuyNode');
    game.seconds(1);
    const window = game.game.stoneBuyNode!;
    const price = window.find('onePrice')!.children.find((part) => part instanceof Label && part.text === '0') as Label;
    expect(price.colour).not.toBe(COLOUR.insufficient);
    expect(buyRunes(ONE)).toEqual([0]);
    expect([gems(), stoneData.haveStone[0]!.num]).toEqual([0, 1]);
  });

  it.each([
    [1, 2, 60],
    [2, 3, 70],
  ] as const)('contain more runes in crazy mode %i', (crazy, one, fifty) => {
    const { game } = begin(100, 20000);
    game.game.getCreazyType = () => crazy;
    expect([drawn(buyRunes(ONE)), drawn(buyRunes(FIFTY))]).toEqual([one, fifty]);
  });

  it('never contain a rune that has its maximum level', () => {
    const maximum: Runes = { 6: [15, 0], 7: [89, 0], 13: [24, 0], 14: [18, 0], 15: [18, 0] };
    for (const id of [8, 9, 10, 11, 12, 16]) maximum[id] = [29, 0];
    const { stoneData } = begin(100, 27000, maximum);
    const chest = buyRunes(CHESTS[3])!;
    expect([...new Set(chest)].sort()).toEqual([0, 1, 2, 3, 4, 5]);
    expect(stoneData.haveStone.map(({ num }) => num)).toEqual(
      stoneData.haveStone.map(({ id }) => chest.filter((drawnId) => drawnId === id).length),
    );
  });
});

it('random actions never lose a rune or put it in two slots', () => {
  const { game, stoneData, gems } = begin(700, 400_000);
  const random = createRandom(7);
  const any = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  let [copies, spent] = [0, 0];
  for (let turn = 0; turn < 600; turn++) {
    const kind = any([0, 1, 2]);
    const rune = any(ownedRunes(kind));
    const before = gems();
    if (random() < 0.1) {
      const chest = any(CHESTS.slice(0, 2));
      if (!buyRunes(chest)) continue;
      copies += chest.count;
      spent += chest.price;
      expect(before - gems()).toBe(chest.price);
    } else if (rune === undefined) continue;
    else if (random() < 0.5) {
      const { lv } = stoneData.haveStone[rune]!;
      if (upgradeRune(rune)) spent += 400 * (lv + 1);
    } else
      insertRune(
        rune,
        any(SLOTS[kind]!.filter((place) => codeOf(place) !== SLOT.next && codeOf(place) !== SLOT.locked)),
      );
  }
  const inSlots = stoneData.stoneUsed.flat().filter((code) => code >= 0);
  expect(new Set(inSlots).size).toBe(inSlots.length);
  // A rune at level L has taken L (L + 1) copies.
  expect(stoneData.haveStone.reduce((sum, { lv, num }) => sum + num + lv * (lv + 1), 0)).toBe(copies);
  expect(gems()).toBe(400_000 - spent);
  const previous = { ...game.Global.stoneBuff };
  game.Main.updateInsertedStoneAttr();
  expect(game.Global.stoneBuff).toEqual(previous);
});

it.each([
  [75, false, ['符文系统在76关解锁', '对战模式在第251关解锁', '必须拥有星级炮才能挑战', '主线达到1000关后才能挑战']],
  [1000, false, ['opens', 'opens', '必须拥有星级炮才能挑战', '必须拥有星级炮才能挑战']],
  [1000, true, ['opens', 'opens', 'opens', 'opens']],
])('buttons of the trials page at stage %i, with a star cannon: %s', (stage, star, answers) => {
  const { game } = begin(stage);
  if (star) game.composeBoxs.addBox(1, 13, 1, true, true);
  game.bottom.btnEvent(undefined, 3);
  game.seconds(0.5);
  const answered: string[] = [];
  game.Main.showFlowTip = (text) => void answered.push(text);
  game.Main.open = () => void answered.push('opens');
  const page = game.Main.node.find('trialsPage')!;
  for (const button of ['runes', 'pvp', 'slt', 'mowang']) game.tap(page.find(button)!);
  expect(answered).toEqual(answers);
});

describe('the rune board', () => {
  function enter(gem: number, runes: Runes) {
    const world = begin(200, gem, runes);
    const { game } = world;
    const tap = (node: Node) => {
      game.tap(node);
      game.seconds(0.6);
    };
    game.bottom.btnEvent(undefined, 3);
    game.seconds(0.5);
    tap(game.Main.node.find('runes')!);
    game.seconds(0.5);
    const slots = game.game.stoneNode!.find('boardNode')!.children.filter((node) => node instanceof RuneSlot);
    // The second slot of the third row, which is the first one to unlock.
    return { ...world, tap, first: slots[7]! };
  }

  it('opens from the trials page and lets the player place, upgrade and replace a rune', () => {
    const { game, tap, first, stoneData, gems } = enter(400, { 3: [0, 2], 5: [0, 1] });
    const open = (name: 'stoneAttrNode' | 'stoneLvUpNode' | 'stoneChangeNode') => game.game[name]!;
    tap(first);
    tap(open('stoneAttrNode').find('listNode')!.children[0]!);
    tap(open('stoneAttrNode').find('levelUpBtn')!);
    tap(open('stoneLvUpNode').find('okBtn')!);
    expect([stoneData.haveStone[3], gems()]).toEqual([{ id: 3, lv: 1, num: 0, type: 0 }, 0]);
    tap(open('stoneLvUpNode').find('close')!);
    tap(open('stoneAttrNode').find('saveBtn')!);
    expect(stoneData.stoneUsed[2]![1]).toBe(3);

    tap(first);
    tap(open('stoneAttrNode').find('listNode')!.children[1]!);
    tap(open('stoneAttrNode').find('saveBtn')!);
    expect(stoneData.stoneUsed[2]![1]).toBe(3);
    tap(open('stoneChangeNode').find('okBtn')!);
    expect([stoneData.stoneUsed[2]![1], game.Global.stoneBuff.magicDamage]).toEqual([5, 0.5]);
    expect(game.game.stoneAttrNode).toBeUndefined();
  });

  it('without a connection, sells single runes for gems and larger chests only for tickets', () => {
    const { game, gems } = begin(200, 20_000);
    game.Global.lostConnect = true;
    const buy = (button: string) => {
      game.Main.open('stoneBuyNode');
      game.seconds(1);
      game.tap(game.game.stoneBuyNode!.find(button)!);
      game.seconds(1);
      game.game.getItemNode?.close();
      game.game.stoneBuyNode?.close();
      game.seconds(1);
    };
    buy('oneBtn');
    buy('tenBtn');
    expect(gems()).toBe(19_700);
    game.Global.addBagItemById('items', 1007, 10);
    buy('tenBtn');
    expect([gems(), game.held(1007)]).toEqual([19_700, 0]);
  });

  it('offers chests to a player without runes, and shows the contents of a chest', () => {
    const { game, tap, first, stoneData } = enter(300, {});
    tap(first);
    tap(game.game.stoneAttrNode!.find('drawBtn')!);
    tap(game.game.stoneBuyNode!.find('oneBtn')!);
    expect(stoneData.haveStone.reduce((sum, { num }) => sum + num, 0)).toBe(1);
    tap(game.game.getItemNode!.find('skipBtn')!);
    tap(game.game.getItemNode!.find('getBtnNode')!);
    expect([game.game.getItemNode, game.Main.hidden]).toEqual([undefined, true]);
  });
});
