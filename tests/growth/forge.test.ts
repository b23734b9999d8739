/*
 * Tests the forge window, where cannons are reforged or recycled and towers are built, upgraded
 * and re-rolled. The begin helper starts a game from a save or from the storage of an earlier
 * game, and returns helpers that tap, drag and press as a player would. A piece goes from the grid
 * into the slot, the main button acts on it, and the lists in PlayerInfo show the outcome.
 * Restarting from the storage shows what was really saved. The last test runs random actions and
 * checks that no piece, crystal or fragment is lost or duplicated.
 */
import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import type { GridView } from '../../src/battlePage/grid/gridView.ts';
import type { ForgeTab } from '../../src/contracts/battlePage.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { allPieces } from '../../src/core/pieces.ts';
import type { BoxData, GridRecord, StarCannonRecord, TowerRecord, UserData } from '../../src/core/records.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import { starsOf } from '../../src/growth/forge/forgePieces.ts';
import { cannonsMatching } from '../../src/growth/forge/recycling.ts';
import { towerScore } from '../../src/growth/forge/towers.ts';
import { sumTowers } from '../../src/growth/towerBuffs.ts';
import type { Button } from '../../src/ui/button.ts';
import type { FooterButtons } from '../../src/ui/fullScreenWindow.ts';
import { GameWindow } from '../../src/ui/gameWindow.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { buttonsIn } from '../buttonsIn.ts';
import { startGame } from '../startGame.ts';

/**
 * Keeps counting across all tests, so no two cannons built here share the same i; the random test
 * finds duplicates by that field.
 */
let serial = 0;
const cannon = (lv: number, star: number, more: Partial<StarCannonRecord> = {}): GridRecord => ({
  lv,
  d: { i: ++serial, l: encodeNum(1), star: encodeNum(star), ...more },
});
const tower = (lv: number, d: TowerRecord): GridRecord => ({ lv, d });

interface Start extends Partial<BoxData> {
  user?: Partial<UserData>;
  storage?: Map<string, string>;
  random?: () => number;
}

/**
 * In the order of the tabs in the window, since openTab() chooses by index.
 */
const TABS: readonly ForgeTab[] = ['reforge', 'recycle', 'towers'];

/**
 * When storage is given, the user and list arguments have no effect: the game loads what was
 * saved.
 */
function begin({ user, storage, random, ...boxData }: Start, open = true) {
  const bag = {
    items: [1002, 1003, 1004, 1005, 1006].map((id) => ({ id, num: encodeNum(1000) })),
    boxs: [],
    equips: [],
    activity: [],
  };
  const userData = { NV: 5000, suiPian: encodeNum(1000), diamond: encodeNum(1000), bag, ...user };
  // Empty lists come first, so the game contains only the pieces that a test names.
  const lists = { mapBox: [], haveBoxType1: [], haveBoxType2: [], haveBoxType3: [], ...boxData };
  const game = startGame({ random, ...(storage ? { storage } : { save: { userData, boxData: lists } }) });
  game.seconds(2);
  const { touches } = game.stage;
  const grid = game.composeBoxs.node.find('grid') as GridView;
  // Read anew on each call, because the forge is created and closed again during a test.
  const forge = () => game.game.forge!;
  const part = <N extends Node>(name: string) => forge().node.find(name) as N;
  const play = {
    game,
    grid,
    forge,
    part,
    open() {
      game.Main.open('changePao');
      game.frames(30);
    },
    openTab(tab: ForgeTab) {
      part<Tabs>('tabs').choose(TABS.indexOf(tab));
      game.frames(30);
    },
    // The record must be one that the grid holds, such as one read from lists(), because its cell
    // is looked up by it.
    insert(record: GridRecord) {
      game.tap(grid.cellOf(record)!);
      game.frames(30);
    },
    // Frames run between the touch events so that the game handles start, move and end one after
    // the other, and 30 more let the piece settle.
    drag(from: Point, to: Point) {
      touches.start(1, from.x, from.y);
      game.frames(3);
      touches.move(1, to.x, to.y);
      game.frames(3);
      touches.end(1);
      game.frames(30);
    },
    runAction: () => game.tap(part<FooterButtons>('foot').main),
    /** Taps the button with this text in the open window. */
    press(text: string) {
      // Gives a window that is just opening time to appear. If several buttons have this text, the
      // last one in the tree is used.
      game.frames(75);
      game.tap(buttonsIn(game.Main.node).findLast((button) => button.text === text)!);
      game.frames(75);
    },
    listedPieces: () => grid.cells.map(({ piece }) => `${piece.type}/${piece.record.lv}`),
    user: () => game.PlayerInfo.userData,
    lists: () => game.PlayerInfo.boxData,
    /** Starts the game again with the saved data. */
    restart: () => begin({ storage: game.storage }, false),
  };
  if (open) play.open();
  return play;
}

describe('the forge', () => {
  it('lists the pieces that the open tab accepts, best first', () => {
    const play = begin({
      mapBox: [{ type: 1, x: 2, y: 1, ...cannon(18, 5) }],
      haveBoxType1: [cannon(13, 3), { lv: 9 }, cannon(33, 5), cannon(31, 5), cannon(14, 6), cannon(15, 5)],
      haveBoxType2: [cannon(16, 3), cannon(32, 5), cannon(17, 1)],
      haveBoxType3: [tower(1, { t: 0 }), tower(2, { t: 1, n: 900 }), tower(1, { t: 2, n: 2000 })],
    });
    // Left out are the cannon on the field, the level 9 piece without details and the cannon with
    // 6 stars. Levels above 30 come first, then more stars before fewer: 5, 3, 3, 1.
    expect(play.listedPieces()).toEqual(['1/31', '1/33', '2/32', '1/15', '2/16', '1/13', '2/17']);
    play.openTab('recycle');
    // Cannons above level 30 can be reforged but not recycled, so 31, 33 and 32 disappear.
    expect(play.listedPieces()).toEqual(['1/15', '2/16', '1/13', '2/17']);
    play.openTab('towers');
    // Sorted by score and not by grade: the tower with 2000 has level 1, the one with 900 has
    // level 2, and the one without a score is last.
    expect(play.grid.cells.map(({ piece }) => (piece.record.d as TowerRecord).t)).toEqual([2, 1, 0]);
    play.game.game.closeForge();
    // Once the forge is closed, the grid shows pieces again that no tab accepted.
    expect(play.listedPieces()).toContain('1/9');
  });

  it('lets the player insert, replace and remove a piece by drag or tap; closing sorts the grid', () => {
    const [oneStar, twoStars] = [cannon(13, 1), cannon(14, 2)];
    const { grid, forge, part, drag, insert, game, lists, restart } = begin({ haveBoxType1: [oneStar, twoStars] });
    const [first, second] = lists().haveBoxType1;
    const slot = part('paoNode').toWorld();
    const home = grid.toWorld();
    drag(grid.cellOf(first)!.toWorld(), slot);
    expect([forge().slot?.record, grid.cells.length]).toEqual([first, 1]);
    // The comparison above only looks at the content; this one requires the very same object, not
    // a copy.
    expect(forge().slot?.record).toBe(first);
    // The slot holds one piece, so the first goes back to the grid when the second is put in.
    insert(second);
    expect(forge().slot?.record).toBe(second);
    expect(grid.cells.map(({ piece }) => piece.record)).toEqual([first]);
    // A move of 20 is still within the slot, so the piece must stay there.
    drag(slot, { x: slot.x + 20, y: slot.y });
    expect(forge().slot?.record).toBe(second);
    drag(slot, home);
    expect([forge().slot, grid.cells.length]).toEqual([undefined, 2]);
    insert(first);
    game.game.closeForge();
    // The piece in the slot returns to its list, and the sorting then puts two stars before one.
    expect([game.game.paoChanging, lists().haveBoxType1, grid.cells.length]).toEqual([false, [twoStars, oneStar], 2]);
    // One frame passes before the storage is read by the restarted game.
    game.frames(1);
    expect(restart().lists().haveBoxType1).toEqual([twoStars, oneStar]);
  });

  type Play = ReturnType<typeof begin>;
  // A row names what keeps the forge open, how it starts and how it ends. The furnace needs no end
  // step, because it finishes by itself.
  it.each<[string, stage: number, start: (play: Play) => void, end: (play: Play) => void]>([
    // At this stage the field grows, and the piece in the furnace moves to the new cell.
    [
      'the furnace is working',
      61,
      ({ grid, insert, runAction }) => {
        insert(grid.cells[0].piece.record);
        runAction();
      },
      () => {},
    ],
    ['a popup is open', 56, ({ game }) => game.Main.open('forgeOdds'), ({ game }) => game.game.forgeOdds!.close()],
    [
      'the player is holding a piece',
      56,
      ({ game, grid }) => game.stage.touches.start(1, grid.cells[0].toWorld().x, grid.cells[0].toWorld().y),
      ({ game }) => game.stage.touches.end(1),
    ],
  ])('closes when a stage unlocks something, but not while %s', (_, stage, start, end) => {
    const user = { stage: stage - 2, bestStage: stage - 2 };
    const play = begin({ user, haveBoxType1: [cannon(13, 1)] });
    const { game } = play.game;
    start(play);
    play.game.stageAct.stageUp();
    // The stage is already done here, but the forge must stay open and the gift must wait until
    // the obstacle is gone.
    play.game.seconds(0.5);
    expect([game.paoChanging, game.getBossGift]).toEqual([true, undefined]);
    end(play);
    play.game.seconds(2);
    expect([game.paoChanging, game.getBossGift?.live]).toEqual([false, true]);
  });

  it('does not open during rainbow time, and its tower tab is locked until a stage or the first tower', () => {
    const play = begin({ haveBoxType1: [cannon(13, 1)] }, false);
    const { game, forge } = play;
    game.bottom.startRainbowTIme();
    play.open();
    expect(game.game.paoChanging).toBe(false);
    game.bottom.hideRainbow();
    // The lock on the tower tab is tested with this flag off.
    game.Global.test = false;
    play.open();
    play.openTab('towers');
    expect(forge().tab).toBe('reforge');
    // The stage stays the same, so it is the first tower alone that unlocks the tab.
    game.PlayerInfo.boxData.haveBoxType3.push(tower(1, { t: 0 }));
    play.openTab('towers');
    expect(forge().tab).toBe('towers');
  });
});

describe('reforging', () => {
  // The price doubles with each star: 2 ** 4 = 16 hammers for five stars. The cannon of level 31
  // costs twice that, 32.
  it.each([
    [1, 14, 1, 1],
    [2, 17, 5, 16],
    [1, 31, 5, 32],
  ] as const)('type %s, level %s, %s stars: costs %s hammers and is saved immediately', (type, lv, star, price) => {
    const record = cannon(lv, star, { l: encodeNum(7), eq: '3_n_0_n', dz: 0 });
    const play = begin({ [`haveBoxType${type}`]: [record] });
    const [owned] = play.lists()[`haveBoxType${type}`];
    play.insert(owned);
    play.runAction();
    play.game.frames(2);
    expect(play.forge().busy).toBe(true);
    // Closing is refused while the furnace works, so the window has to be open afterwards.
    play.game.game.closeForge();
    expect(play.game.game.paoChanging).toBe(true);
    // The new level is stored while the animation still runs, so a restart at this moment neither
    // loses nor repeats the reforge.
    expect(owned.lv).not.toBe(lv);
    // The level changes but stays on its side of 30, and upgrades, crystals and stars are kept.
    expect([owned.lv > 30, owned.d]).toEqual([lv > 30, record.d]);
    const newLevel = owned.lv;
    const later = play.restart();
    expect(later.lists()[`haveBoxType${type}`][0].lv).toBe(newLevel);
    // The count of reforges is 7 in all three rows, so a reforge uses up one of them whatever its
    // price in hammers.
    expect([later.user().xiPaoTime, decodeNum(later.user().bag.items[0].num)]).toEqual([7, 1000 - price]);
    expect(decodeNum(later.user().activity.changPao[1])).toBe(price);
  });

  it('offers to buy exactly the missing number of hammers', () => {
    const bag = { items: [{ id: 1002, num: encodeNum(5) }], boxs: [], equips: [], activity: [] };
    const play = begin({ haveBoxType1: [cannon(14, 4)], user: { bag, diamond: encodeNum(1000) } });
    play.insert(play.lists().haveBoxType1[0]);
    play.runAction();
    play.press('购买');
    // Four stars cost 8 hammers and the player has 5, so 3 are bought. Buying does not start the
    // reforge, or the hammers would be gone.
    expect(decodeNum(play.user().bag.items[0].num)).toBe(8);
  });

  it('does nothing if today’s reforges are used up or hammers are missing', () => {
    // The first player has hammers but no reforges left; the second has an empty bag.
    for (const user of [{ xiPaoTime: 0 }, { bag: { items: [], boxs: [], equips: [], activity: [] } }]) {
      const play = begin({ haveBoxType1: [cannon(14, 3)], user });
      play.insert(play.lists().haveBoxType1[0]);
      play.runAction();
      expect([play.lists().haveBoxType1[0].lv, play.forge().busy]).toEqual([14, false]);
    }
  });
});

describe('recycling', () => {
  it('asks for confirmation before it takes an upgraded cannon, and returns the crystals', () => {
    const play = begin({ haveBoxType1: [cannon(14, 3, { l: encodeNum(4), eq: '3_n_n_0' })] });
    play.openTab('recycle');
    play.insert(play.lists().haveBoxType1[0]);
    play.runAction();
    // The action button has only opened the question so far; nothing may be taken before the
    // answer.
    expect(play.lists().haveBoxType1).toHaveLength(1);
    play.press('回收');
    const { lists, user } = play.restart();
    // Three stars bring 10 * 2 ** 2 = 40 fragments on top of the 1000.
    expect([lists().haveBoxType1, decodeNum(user().suiPian)]).toEqual([[], 1040]);
    // The position in eq gives the kind: grade 3 in the first slot becomes 4101, grade 0 in the
    // last slot becomes 4104.
    expect(user().bag.equips).toEqual([
      { id: 4101, lv: 'a3', num: encodeNum(1) },
      { id: 4104, lv: 'a0', num: encodeNum(1) },
    ]);
    expect(decodeNum(user().activity.huiShou[1])).toBe(4);
  });

  it('in a batch only takes cannons that were never upgraded, including the one in the slot', () => {
    // Wearing a crystal does not count as an upgrade, so this cannon is taken.
    const plain = cannon(13, 1, { eq: '1_n_n_n' });
    // One reason to stay per piece: a raised l, a tf value, a dz field even with value 0, a level
    // above 30, three stars, and no cannon details at all.
    const kept = [
      cannon(13, 1, { l: encodeNum(2) }),
      cannon(13, 1, { tf: encodeNum(0.1) }),
      cannon(13, 1, { dz: 0 }),
      cannon(31, 5),
      cannon(13, 3),
      { lv: 12 },
    ];
    const play = begin({ haveBoxType1: [plain, ...kept], haveBoxType2: [cannon(15, 2)] });
    play.openTab('recycle');
    expect(cannonsMatching({ stars: new Set([1, 2]), types: new Set([2]) })).toHaveLength(1);
    play.insert(play.lists().haveBoxType1[0]);
    play.game.tap(play.part<FooterButtons>('foot').second);
    play.press('确认回收');
    // The batch asks twice: the first press confirms the selection, the second the final question.
    play.press('确认回收');
    expect([play.lists().haveBoxType1, play.lists().haveBoxType2]).toEqual([kept, []]);
    // One star brings 10 fragments and two stars bring 20, so 1030 in all. The slot is empty
    // because its cannon was part of the batch.
    expect([play.forge().slot, decodeNum(play.user().suiPian)]).toEqual([undefined, 1030]);
  });

  it('in a batch only takes cannons with the selected stars and types', () => {
    const play = begin({
      haveBoxType1: [1, 2, 3, 4, 5].map((star) => cannon(13, star)),
      haveBoxType2: [1, 2, 3, 4, 5].map((star) => cannon(14, star)),
    });
    const { game, part, lists } = play;
    play.openTab('recycle');
    // Two of the cannons to keep were put in the slot; the second one is still there.
    const [first, second] = lists().haveBoxType1;
    // Putting in the second cannon sends the first back to the grid, so only the second may still
    // be in the slot at the end.
    play.insert(first);
    play.insert(second);
    game.tap(part<FooterButtons>('foot').second);
    game.frames(75);
    const window = game.game.forgeBatch!;
    // The taps toggle the boxes. One and two stars were selected and are now off, three to five
    // are on, and the shadow type is off.
    for (const name of ['star1', 'star2', 'star3', 'star4', 'star5', 'shadow']) game.tap(window.find(name)!);
    // Cannons of the remaining type with 3, 4 and 5 stars: 40 + 80 + 160 = 280.
    expect((window.find('total') as Label).text).toBe('当前选中3个炮台，可回收280碎片');
    play.press('确认回收');
    play.press('确认回收');
    const left = [lists().haveBoxType1, lists().haveBoxType2].map((list) => list.map(starsOf));
    expect(left).toEqual([
      [1, 2],
      [1, 2, 3, 4, 5],
    ]);
    expect([play.forge().slot?.record, decodeNum(play.user().suiPian)]).toEqual([second, 1280]);
  });
});

describe('towers', () => {
  it('can be built, activated, drawn again and upgraded, and their skills re-rolled', () => {
    const play = begin({});
    const { lists, user, runAction, press, game } = play;
    const money = () => [decodeNum(user().suiPian), decodeNum(user().diamond)];
    play.openTab('towers');
    runAction();
    // The first tower costs 200 fragments and starts without skills, with t = 0.
    expect([lists().haveBoxType3, money()]).toEqual([[{ lv: 1, d: { t: 0 } }], [800, 1000]]);
    expect(play.forge().slot?.record).toBe(lists().haveBoxType3[0]);
    game.frames(40);
    runAction();
    press('重新激活');
    press('开心收下');
    const [record] = lists().haveBoxType3;
    const detail = record.d as TowerRecord;
    // Activation and one more draw leave the fragments alone and cost 300 diamonds in total. Main
    // skills come in groups of three, so the group of z[0] must match t - 1.
    expect([detail.f!.length, Math.floor(detail.z![0] / 3), money()]).toEqual([1, detail.t - 1, [800, 700]]);
    // The upgrades cost 100 and then 150 fragments. The third attempt costs nothing, because grade
    // 3 is the highest.
    for (const left of [700, 550, 550]) {
      runAction();
      game.frames(40);
      expect(money()[0]).toBe(left);
    }
    expect([record.lv, detail.f!.length, detail.n]).toEqual([3, 3, towerScore(record)]);
    // Copies the inner arrays too, so that a change to a skill in place cannot slip into the
    // expected values.
    const before = detail.f!.map((skill) => [...skill]);
    game.tap((play.part('skill2') as Node & { washBtn: Button }).washBtn);
    press('洗练技能');
    // The new roll is only an offer; the tower keeps its skill until the replacement is confirmed.
    expect(detail.f).toEqual(before);
    press('确认替换');
    expect([detail.f![0], detail.f![2]]).toEqual([before[0], before[2]]);
    expect(detail.f![1]).not.toEqual(before[1]);
    expect(play.restart().lists().haveBoxType3).toEqual([record]);
  });

  it('can be built without a connection, but not activated or upgraded', () => {
    const play = begin({ haveBoxType3: [tower(1, { t: 1, z: [0, 0.1], f: [[0, 0.01]] })] });
    const { game, lists, user, runAction } = play;
    game.Global.lostConnect = true;
    play.openTab('towers');
    runAction();
    game.frames(40);
    expect([lists().haveBoxType3.length, decodeNum(user().suiPian)]).toEqual([2, 800]);
    // Taken after building, so it covers the new tower as well as the activated one.
    const before = JSON.stringify(lists().haveBoxType3);
    // The new tower is in the slot: try to activate it.
    runAction();
    play.insert(lists().haveBoxType3[0]);
    runAction();
    expect([JSON.stringify(lists().haveBoxType3), decodeNum(user().suiPian)]).toEqual([before, 800]);
  });

  // With 5 bought, the limit is reported whether the player has 0 or 9000 diamonds. The lack of
  // dew is only reported while another purchase would be allowed.
  it.each([
    ['今日无法购买，已达限购上限', 5, 0],
    ['今日无法购买，已达限购上限', 5, 9000],
    ['高级银仙露不足', 4, 0],
  ])('without premium dew, re-rolling a skill shows the message: %s', (answer, bought, diamonds) => {
    const skills: TowerRecord = { t: 1, z: [0, 0.1], f: [[0, 0.01]] };
    const { game, press, ...play } = begin({
      haveBoxType3: [tower(1, skills)],
      user: { diamond: encodeNum(diamonds), dayXianGou: { 1004: bought } },
    });
    // Uses up all 1000 from the default bag, so the re-roll cannot be paid from stock.
    game.Global.useBagItemById('items', 1004, 1000);
    game.Main.open('towerWash', { type: 3, record: play.lists().haveBoxType3[0] }, 1);
    game.frames(60);
    game.tap(game.game.towerWash!.find('premium')!);
    press('洗练技能');
    expect(game.tips).toEqual([answer]);
  });

  it.each([
    [
      3,
      [0, 0.3],
      [
        [4, 0.05],
        [9, 0.25],
      ],
      7000,
    ],
    [2, [7, 1.2], [], 799],
    [1, [3, 0.1], [[1, 0.01]], 644],
    [
      3,
      [6, 2],
      [
        [0, 0.05],
        [3, 0.05],
        [6, 0.25],
      ],
      10_000,
    ],
  ] as const)('with grade %s, main skill %j and side skills %j have the score %s', (lv, z, f, score) => {
    startGame();
    // The rows are readonly because of the const assertion, so the skills are copied into new
    // arrays.
    expect(towerScore({ lv, d: { t: 1, z: [...z], f: f.map(([skill, value]) => [skill, value]) } })).toBe(score);
  });

  it('always apply their side skills, but the main skill only on the field', () => {
    const onField: TowerRecord = { t: 1, z: [0, 0.3], f: [[9, 0.25]] };
    const play = begin({
      mapBox: [{ type: 3, lv: 2, x: 2, y: 1, d: onField }],
      haveBoxType3: [tower(3, { t: 2, z: [3, 0.3], f: [[4, 0.05]] })],
    });
    // The main skill counts in proportion to the grade: 0.3 at grade 2 of 3 gives about 0.2. It
    // stays a formula because the comparison is exact.
    const cut = (0.3 * 2) / 3;
    const sum = {
      bossHp: cut,
      guaiHp: cut,
      cannonGs: 0.05,
      magicGs: 0,
      cannonDa: 0,
      magicDa: 0,
      cannonBj: 0.25,
      magicBj: 0.25,
    };
    expect(sumTowers()).toEqual(sum);
    expect(play.game.Global.talouBuff).toEqual(sum);
    // Without the tower on the field its main skill must fall to 0, while the side skill of the
    // tower in the grid keeps its 0.05.
    play.lists().mapBox = [];
    play.game.seconds(2);
    expect(play.game.Global.talouBuff).toMatchObject({ bossHp: 0, cannonGs: 0.05 });
  });
});

describe('random actions', () => {
  it.each([1, 2, 3, 4])('never lose or duplicate a cannon, tower, crystal or fragment (seed %s)', (seed) => {
    const random = createRandom(seed);
    const below = (count: number) => Math.floor(count * random());
    const randomCannon = (lv: number) => cannon(lv, 1 + below(5), { eq: below(2) ? '1_n_2_n' : undefined });
    // The game has its own generator, so the number of random values it draws does not shift the
    // choices made by the test.
    const play = begin({
      random: createRandom(seed + 100),
      user: { stage: 0, bestStage: 0, xiPaoTime: 100, suiPian: encodeNum(2000), diamond: encodeNum(90_000) },
      haveBoxType1: Array.from({ length: 14 }, () => randomCannon(13 + below(6))),
      haveBoxType2: [...Array.from({ length: 8 }, () => randomCannon(13 + below(6))), cannon(33, 5)],
      haveBoxType3: [tower(1, { t: 0 })],
    });
    const { game, grid, lists, user, part } = play;

    /**
     * Totals that no action may change. Cannons count as the fragments that they would bring, towers as the fragments
     * that were paid for them.
     */
    function totals() {
      const pieces = allPieces(lists());
      const cannons = pieces.filter(({ type }) => type !== 3).map(({ record }) => record.d as StarCannonRecord);
      // Counts digits, which works as long as worn grades have a single digit: 1_n_2_n holds two
      // crystals.
      const equipped = cannons.flatMap(({ eq }) => eq?.match(/\d/g) ?? []).length;
      const inBag = user().bag.equips.reduce((sum, crystals) => sum + decodeNum((crystals as { num: string }).num), 0);
      const { createTime, lvUpTime } = lists().talouData;
      // The first tower costs 200 and each further one 100 more: three cost 200 + 300 + 400 = 900,
      // and 600 + 50 * 3 * 2 is the same.
      const buildingCosts = 200 * createTime + 50 * createTime * (createTime - 1);
      // Upgrades start at 100 and rise by 50: three cost 100 + 150 + 200 = 450.
      const upgradeCosts = 100 * lvUpTime + 25 * lvUpTime * (lvUpTime - 1);
      const recyclingValue = cannons.reduce((sum, { star }) => sum + 10 * 2 ** (decodeNum(star) - 1), 0);
      const towers = pieces.length - cannons.length;
      // Each value balances something gained against what was used up, for example grades above 1
      // against the number of upgrades. An action may therefore change both sides, but not the
      // difference.
      return {
        fragments: decodeNum(user().suiPian) + buildingCosts + upgradeCosts + recyclingValue,
        crystals: equipped + inBag,
        towers: towers - createTime,
        grades: pieces.reduce((sum, { type, record }) => sum + (type === 3 ? record.lv - 1 : 0), -lvUpTime),
        duplicates: cannons.length - new Set(cannons.map(({ i }) => i)).size,
        hammers: 1000 - decodeNum(user().bag.items[0].num) - decodeNum(user().activity.changPao[1]),
      };
    }

    // A function and not a list, because the cells move and change in number with every action.
    const points = (): Point[] => [
      part('furnaceNode').toWorld(),
      grid.toWorld(),
      { x: 0, y: -600 },
      ...grid.cells.map((cell) => cell.toWorld()),
    ];
    const any = <T>(list: readonly T[]): T => list[below(list.length)];
    const actions: (() => void)[] = [
      () => grid.cells.length > 0 && game.tap(any(grid.cells)),
      () => grid.cells.length > 0 && game.tap(any(grid.cells)),
      () => play.drag(any(points()), any(points())),
      () => {
        // Touch 2 holds the piece while the main button is tapped, so an action can start in the
        // middle of a drag.
        const [from, to] = [any(points()), any(points())];
        game.stage.touches.start(2, from.x, from.y);
        game.frames(below(4));
        game.stage.touches.move(2, to.x, to.y);
        // Tap the main button while the piece is being dragged.
        play.runAction();
        game.frames(below(4));
        game.stage.touches.end(2);
      },
      () => play.runAction(),
      () => play.runAction(),
      () => any(buttonsIn(game.game.forge!.node)) && game.tap(any(buttonsIn(game.game.forge!.node))),
      () => part<Tabs>('tabs').choose(below(3)),
      () => game.game.closeForge(),
    ];
    const before = totals();
    let busySteps = 0;
    for (let step = 0; step < 400; step++) {
      const windows = game.Main.node.find('windows')!;
      // An open popup has to be dealt with first. In about one of six cases, or if it has no
      // buttons, it is closed; otherwise a random button is tapped.
      if (game.Main.covered) {
        const top = windows.children.findLast((window) => window instanceof GameWindow && window.active) as GameWindow;
        const buttons = top ? buttonsIn(top) : [];
        if (buttons.length > 0 && below(6)) game.tap(any(buttons));
        else top?.close();
      } else if (game.game.forge) any(actions)();
      else game.Main.open('changePao');
      // The waits differ so that the next action sometimes falls into a running animation and
      // sometimes after it.
      game.frames(any([1, 5, 20, 60]));
      if (game.game.forge?.busy) busySteps++;
      expect(totals()).toEqual(before);
    }
    // Makes sure that the run was worth something: the furnace was caught at work more than five
    // times and at least one tower was built.
    expect(busySteps).toBeGreaterThan(5);
    expect(lists().talouData.createTime).toBeGreaterThan(0);
    const now = JSON.stringify(lists());
    expect(JSON.stringify(play.restart().lists())).toBe(now);
  });
});
