/*
 * Checks the battle page as a whole: how gains reach the player's records and the purses, which
 * hints new players get, when buttons appear, and how damage numbers behave. The tests about gains
 * rest on one distinction: records change at once, while a purse shows the new amount only when
 * the flying reward arrives. They therefore compare both at chosen moments. The hints are tested
 * as a plain function, and the damage numbers on bare nodes without a game.
 */
import { describe, expect, it } from 'vitest';
import { nextHint } from '../../src/battlePage/game/hints.ts';
import type { LeftMenu } from '../../src/battlePage/game/leftMenu.ts';
import { newRecords } from '../../src/core/defaults.ts';
import { decodeNum, decodeTagNum, encodeNum } from '../../src/core/encoding.ts';
import { type Gain, grant } from '../../src/core/gains.ts';
import type { GridRecord, MapRecord, UserData } from '../../src/core/records.ts';
import type { Digits } from '../../src/engine/digits.ts';
import { Node } from '../../src/engine/node.ts';
import { FlyingNumbers } from '../../src/ui/flyingNumbers.ts';
import { Purse } from '../../src/ui/purse.ts';
import { goHome, playTutorial } from '../playTutorial.ts';
import { startGame } from '../startGame.ts';

type Game = ReturnType<typeof startGame>;

/** Starts a game with an empty field, so that no kills give gold. */
function begin(boxData = {}): Game {
  const game = startGame({ save: { boxData } });
  game.seconds(1.5);
  return game;
}

const gold = (value: number) => ({ value, unit: 0 });

/**
 * Returns the amount on display, which can lag behind the player's records.
 */
const purse = ({ Main }: Game, name: 'gold' | 'diamond') => (Main.node.find(name) as Purse).text;

describe('gains on the battle page', () => {
  it("the gold of a kill is the player's at once, and is shown when it arrives", () => {
    const world = begin();
    const { game, PlayerInfo, host } = world;
    game.addMoney(gold(5), { x: 0, y: 200 });
    world.seconds(0.1);
    game.addMoney(gold(7), { x: 0, y: 200 });
    world.seconds(0.5);
    // Both kills, 5 and 7, are already in the records, while the display still shows 0 because
    // neither has arrived.
    expect([PlayerInfo.userData.money, purse(world, 'gold')]).toEqual([gold(12), '0']);
    world.seconds(3);
    expect(purse(world, 'gold')).toBe('12');

    game.addMoney(gold(30), { x: 0, y: 200 });
    // Hides the game while the 30 gold is still on its way. The next game must find 12 + 30 = 42
    // in the storage, so saving can't wait for the animation.
    host.hide();
    const again = startGame({ storage: world.storage });
    again.seconds(1.5);
    expect(again.PlayerInfo.userData.money).toEqual(gold(42));
  });

  it("cannons go to the player's own lists, even while the grid shows those of a trial", () => {
    const { game, PlayerInfo } = begin();
    // Puts the lists of a trial in front of the player's own, as the grid would show them.
    game.sltBoxs = { 1: [], 2: [], 4: [] };
    grant([{ kind: 'cannon', id: 113, num: 2, star: 1 }]);
    expect(PlayerInfo.boxData.haveBoxType1).toHaveLength(3);
    expect(game.sltBoxs[1]).toEqual([]);
  });

  it('all gold is shown in the end, even if kills and rewards overlap', () => {
    const world = begin();
    const { game, Main, seconds } = world;
    Main.open('questNode');
    for (let i = 0; i < 12; i++) {
      if (i % 4 === 0) {
        // The grant changes the records, and the call after it only plays the animation. Both are
        // needed for a reward that the purse shows in the end.
        grant([{ kind: 'gold', num: gold(1000) }]);
        game.getGiftAct([{ kind: 'gold', num: gold(1000) }]);
      }
      game.addMoney(gold(5), { x: 0, y: 200 });
      seconds(0.7);
    }
    game.questNode!.close();
    seconds(4);
    // Rewards come in rounds 0, 4 and 8, and each of the 12 rounds has a kill: 3 * 1000 + 12 * 5 =
    // 3060.
    expect([game.inFlight('gold'), purse(world, 'gold')]).toEqual([undefined, '3060']);
  });

  it('a purse above a window stays until the last reward has arrived, even if an earlier one flies to the page', () => {
    const { game, Main, frames, seconds } = begin();
    const reward = () => game.getGiftAct([{ kind: 'diamond', num: 1 }]);
    const isShown = () => Main.flights.children.some((node) => node instanceof Purse);
    // This reward starts while no window is open, so it flies to the page. The second one starts
    // above the quest window and needs a purse there.
    reward();
    Main.open('questNode');
    frames(35);
    reward();
    while (game.inFlight('diamond')) frames(1);
    // The purse outlasts the last flight for a moment: it is still there after 0.7 seconds and
    // gone a second later.
    seconds(0.7);
    expect(isShown()).toBe(true);
    seconds(1);
    expect(isShown()).toBe(false);
  });

  it('a list of rewards is granted once, cannons even to a full grid, and then flies to its places', () => {
    // 80 pieces fill the grid, so whatever the grant adds starts at index 80 of the list.
    const full = Array.from({ length: 80 }, () => ({ lv: 1 }));
    const world = begin({ haveBoxType1: full, haveBoxType2: [] });
    const gains: Gain[] = [
      { kind: 'diamond', num: 3 },
      { kind: 'gold', num: gold(2000) },
      { kind: 'item', id: 4101, num: 2, lv: 'a3' },
      { kind: 'item', id: 8005, num: 4 },
      { kind: 'item', id: 1029, num: 1 },
      { kind: 'cannon', id: 112, num: 2 },
      { kind: 'cannon', id: 115, num: 1, star: 3 },
      { kind: 'cannon', id: 233, num: 1 },
      { kind: 'cannon', id: 105, num: 1, star: 2 },
      { kind: 'tower', num: 1 },
    ];
    grant(gains);
    const { userData, boxData } = world.PlayerInfo;
    expect([decodeNum(userData.diamond), userData.money]).toEqual([3, gold(2000)]);
    // Where an item ends up depends on its id: 4101 becomes equipment with its level, and the four
    // of 8005 are counted in a slot of the skill list.
    expect(userData.bag).toMatchObject({ items: [], equips: [{ id: 4101, num: encodeNum(2), lv: 'a3' }] });
    expect(decodeTagNum(userData.pvpData.skillSuip[5])).toBe(4);
    const stars = { i: 5101, l: encodeNum(1), star: encodeNum(3) };
    // The first digit of a cannon's id is its type and the rest its level: 112 is type 1, level
    // 12. Stars are kept for 115 but dropped for 105, as a level 5 cannon has no details.
    expect(boxData.haveBoxType1.slice(80)).toEqual([{ lv: 12 }, { lv: 12 }, { lv: 15, d: stars }, { lv: 5 }]);
    // Id 233 is type 2, level 33. It gets 5 stars and a talent of 0.1 although the gain names no
    // stars.
    expect(boxData.haveBoxType2).toMatchObject([{ lv: 33, d: { star: encodeNum(5), tf: encodeNum(0.1) } }]);
    expect(boxData.haveBoxType3).toEqual([{ lv: 1, d: { t: 0 } }]);

    /** Returns everything that the player has, except what changes over time. */
    const owned = () => {
      // Leaves out the values that change by themselves, and copies the rest, so that later
      // changes can't reach the snapshot.
      const { rainbowExp, onlineTime, achievement, activity, ...user } = userData;
      return structuredClone({ user, boxData });
    };
    const before = owned();
    // Plays the animation for gains that were granted above. The records must stay the same, or
    // the player would get everything twice.
    world.game.getGiftAct(gains);
    expect([world.game.gifting, purse(world, 'diamond')]).toEqual([true, '0']);
    world.seconds(4);
    expect([world.game.gifting, purse(world, 'diamond')]).toEqual([false, '3']);
    expect(owned()).toEqual(before);
  });
});

describe('hints for new players', () => {
  const [one, other, better] = [{ lv: 1 }, { lv: 1 }, { lv: 2 }];
  const standing = [{ type: 1 as const, lv: 1, x: 0, y: 0 }];

  // The columns are the pieces in the grid, those on the field, changes to the user, whether the
  // player has merged before, and the expected hint.
  it.each<[string, GridRecord[], MapRecord[], Partial<UserData>, boolean, ReturnType<typeof nextHint>]>([
    ['first place a cannon', [one, other], [], {}, false, { do: 'place', piece: one }],
    ['then build', [one], standing, {}, false, { do: 'build' }],
    ['then merge', [one, better, other], standing, {}, false, { do: 'merge', piece: other, into: one }],
    ['no hint without a charge', [one], standing, { addNum: 0 }, false, undefined],
    ['then fill the field', [one, better], standing, {}, true, { do: 'place', piece: better }],
    ['then build more cannons for the field', [], standing, {}, true, { do: 'build' }],
    ['no hint when the field is full', [one, other], [...standing, ...standing], {}, true, undefined],
    ['no hint in later stages', [one, other], [], { bestStage: 30 }, false, undefined],
  ])('%s', (_, haveBoxType1, mapBox, user, hasMerged, hint) => {
    const boxData = { ...newRecords(0).boxData, haveBoxType1, mapBox };
    // The last argument is the number of places on the field. Two standing cannons therefore fill
    // it, and one leaves room for another.
    expect(nextHint(boxData, { bestStage: 0, addNum: 8, ...user }, hasMerged, 2)).toEqual(hint);
  });
});

describe('the battle page', () => {
  it('runs the battle at the game speed', () => {
    const { game, monsters, frames } = begin();
    const stepsIn = (ticks: number) => {
      const before = monsters.time;
      frames(ticks);
      return monsters.time - before;
    };
    expect(stepsIn(5)).toBe(5);
    game.doubleSpeed = 2;
    // The value counts extra steps and is not a factor: with 2, each frame runs 1 + 2 steps, so 5
    // frames give 15.
    expect(stepsIn(5)).toBe(15);
  });

  it('shows its buttons when their features are unlocked', () => {
    const world = begin();
    const { Main, PlayerInfo } = world;
    const shown = () =>
      ['sortBtn', 'autoAddBtn', 'formationBtn', 'questBtn', 'doubleDamageBtn', 'fastAddBtn'].filter(
        (name) => Main.node.find(name)!.active,
      );
    // Sets the best stage to one below the given stage, then closes the popup that the unlock may
    // open. The buttons are read before the tutorial is played and the page is reset, which
    // prepares the game for the next, higher stage.
    const reach = (stage: number) => {
      PlayerInfo.userData.bestStage = stage - 1;
      Main.checkUnlock();
      world.seconds(1);
      Main.hidePop();
      world.seconds(1);
      const opened = shown();
      playTutorial(world);
      goHome(world);
      return opened;
    };
    expect(shown()).toEqual([]);
    expect(reach(6)).toEqual(['sortBtn']);
    expect(reach(16)).toEqual(['sortBtn', 'autoAddBtn', 'formationBtn']);
    // Stage 31 adds none of these buttons, so the list is the same as at 16.
    expect(reach(31)).toEqual(['sortBtn', 'autoAddBtn', 'formationBtn']);
    expect(reach(71)).toHaveLength(6);
  });

  it('offers forge and equipment only to owners of star cannons', () => {
    const star = { type: 1, lv: 15, x: 2, y: 1 };
    const { game, PlayerInfo, frames } = begin({ mapBox: [star] });
    const menu = game.node.find('leftMenu') as LeftMenu;
    // Waits a frame first, because the menu needs one to follow a change in the player's pieces.
    const offered = () => {
      frames(1);
      return [menu.buttons.changePao.active, menu.buttons.equip.active];
    };
    game.leftWindowOut();
    expect(offered()).toEqual([true, true]);
    // Takes away the only star cannon, so both buttons have to disappear while the menu is open.
    PlayerInfo.boxData.mapBox = [];
    PlayerInfo.saveUserData('boxData');
    expect(offered()).toEqual([false, false]);
  });

  it('shows only a few damage numbers at once, keeps them inside the field, and reuses their letters', () => {
    const layer = new Node();
    // At scale 0.5 the field is 620 wide and high. Around y 200 it covers -310 to 310 across and
    // -110 to 510 upwards, which are the limits used below.
    const field = Object.assign(new Node(), { width: 1240, height: 1240, scale: 0.5, y: 200 });
    const numbers = new FlyingNumbers(layer);
    const letters = () => layer.children.flatMap(({ children }) => children as Digits[]);
    // A letter's x is its centre and its y the lower edge. Empty letters are spare ones waiting
    // for reuse, and the extra 0.1 allows for rounding.
    const isOutside = ({ text, x, y, width, height, scaleX, scaleY }: Digits) =>
      text !== '' && (Math.abs(x) + (width * scaleX) / 2 > 310.1 || y < -110 || y + height * scaleY > 510.1);
    for (let hit = 0; hit < 4000; hit++) {
      // Spreads the hits over -350 to 349 across and -150 to 549 upwards, beyond the field on all
      // sides. The first, at -350 and -150, already has to be moved inside.
      const at = { x: ((hit * 37) % 700) - 350, y: ((hit * 53) % 700) - 150 };
      numbers.show(`${hit}`, at, { colour: 0xffff00, animation: hit % 50 ? 'damage' : 'crit', field });
      // Five hits share one update, so new numbers arrive much faster than old ones finish and the
      // limit is put to the test.
      if (hit % 5 === 0) numbers.update();
      expect(letters().filter(isOutside)).toEqual([]);
    }
    expect(numbers.count).toBeLessThan(9);
    // So few letters after 4000 hits are only possible if finished numbers hand theirs on.
    expect(letters().length).toBeLessThan(20);
    // Without new hits, 80 updates are enough for the remaining animations to end.
    for (let tick = 0; tick < 80; tick++) numbers.update();
    expect(numbers.count).toBe(0);
  });
});
