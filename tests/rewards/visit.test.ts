/*
 * Opens the visit window for other players and for the player themselves, and checks what it shows
 * and allows. A visited player is only a small record, from which buildOf derives a whole build;
 * with own set, the build comes from the player's saved records instead. Some tests tap through
 * the window, while others call buildOf, upgradeCards or createPicture directly to cover many
 * players or exact positions.
 */
import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import type { VisitedPlayer } from '../../src/contracts/rewards.ts';
import { encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { Records } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import type { Label } from '../../src/engine/label.ts';
import type { ScrollList } from '../../src/engine/scroll.ts';
import { statsOf } from '../../src/growth/research/cannonLevels.ts';
import { buildOf } from '../../src/rewards/visit/build.ts';
import { upgradeCards } from '../../src/rewards/visit/visitTexts.ts';
import type { Button } from '../../src/ui/button.ts';
import { PieceView } from '../../src/ui/pieceView.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { startGame } from '../startGame.ts';

const FRIEND: VisitedPlayer = { id: 58684, name: '数学课代表', score: 991, rank: 28, vip: 3 };

function begin(save: NonNullable<Parameters<typeof startGame>[0]>['save'] = {}) {
  // userData is taken out so that it merges with the default stage 80; spreading the whole save
  // would replace the defaults.
  const { userData, ...records } = save;
  const world = startGame({
    save: { userData: { bestStage: 80, stage: 80, ...userData }, ...records },
  });
  world.seconds(2);
  const visit = (player: VisitedPlayer) => {
    world.Main.open('visit', player);
    world.seconds(1);
    const press = (name: string) => {
      // The button is kept before the tap because the tap may close its window, after which a
      // search by name would not find it.
      const button = world.stage.root.find(name) as Button;
      world.tap(button);
      world.seconds(1);
      return button;
    };
    return { press, like: world.stage.root.find('zanBtn') as Button };
  };
  // The score is 81 because it is the stage after the saved best stage, 80. The own flag, not the
  // id, marks the player themselves.
  const self: VisitedPlayer = { id: world.PlayerInfo.userData.id, name: '我', score: 81, rank: 300, vip: 0, own: true };
  return Object.assign(world, { visit, self });
}

it('a player can be liked and reported only once', () => {
  const { visit, tips, PlayerInfo, stage } = begin();
  const first = visit(FRIEND);
  expect(first.press('zanBtn').text).toBe('点赞（129）');
  first.press('jubaoBtn');
  // Without a reason nothing is reported, so the first list of visitData, the reports, is still
  // empty while the second, the likes, already has the id.
  first.press('okBtn');
  expect(PlayerInfo.userData.visitData).toEqual([[], [FRIEND.id]]);
  Object.assign(stage.root.find('reason')!, { text: '名字不雅' });
  first.press('okBtn');
  first.press('jubaoBtn');
  expect(PlayerInfo.userData.visitData).toEqual([[FRIEND.id], [FRIEND.id]]);
  expect(tips.at(-1)).toBe('已举报过该用户');
  first.press('clsBtn');
  // Opening the visit again must find the like in the record: the button is disabled and the
  // number stays at 129.
  const { like } = visit(FRIEND);
  expect([like.enabled, like.text]).toEqual([false, '点赞（129）']);
});

it("shows the player's own current build, which can be shared, but neither liked nor reported", () => {
  const { visit, self, tips, host } = begin();
  const { like, press } = visit(self);
  press('jubaoBtn');
  press('shareBtn');
  expect(like.enabled).toBe(false);
  expect(tips[0]).toBe('不能举报自己');
  // Hosts load the picture from the game's files.
  expect(existsSync(`public/${host.shared[0].picture}`)).toBe(true);
  const query = new URLSearchParams(host.shared[0].query);
  expect([query.get('visit'), query.get('name'), query.get('score')]).toEqual(['1', '我', '81']);
});

// Each row gives the stage the visitor is at, the visited player, and the two ranks expected. A
// visited score of 250 shows no rank even when the visitor's own matches are open, so each side is
// judged by its own progress.
it.each([
  ['before matches open', 250, { id: 9, score: 250 }, '', ''],
  ['once they are open', 251, { id: 9, score: 250 }, '白银III◆2星', ''],
  ['of one of the best', 251, { id: 233092, score: 955 }, '白银III◆2星', '王者◆339星'],
  // The table of the best players has 50 rows.
  ['of any other player, however far they have come', 251, { id: 9, score: 999999 }, '白银III◆2星', '王者◆5星'],
])('shows the rank in matches %s', (_when, stage, player, ownRank, playerRank) => {
  const pvpData = { dwLv: encodeTagNum('dw', 16) } as Records['userData']['pvpData'];
  // The save holds completed stages, one less than the stage in the table: 251 is stored as 250.
  const world = begin({ userData: { stage: stage - 1, bestStage: stage - 1, pvpData } });
  const rankOf = (visited: VisitedPlayer) => {
    const { press } = world.visit(visited);
    const { text } = world.stage.root.find('dwLb') as Label;
    press('clsBtn');
    return text;
  };
  expect([rankOf(world.self), rankOf({ ...FRIEND, ...player })]).toEqual([ownRank, playerRank]);
});

it('does not mistake another player with the same id for the player themselves', () => {
  const { visit, self } = begin({ boxData: { mapBox: [] } });
  const friend = { ...self, own: undefined };
  // Both records have the same id, but only the own one reads the emptied mapBox and has no
  // pieces; the friend gets a generated build.
  expect([buildOf(self).box.length, buildOf(friend).box.length > 0]).toEqual([0, true]);
  expect(visit(friend).like.enabled).toBe(true);
});

it('keeps the tabs in place when a shorter tab is chosen at the end of the page', () => {
  const { visit, stage, seconds } = begin();
  visit(FRIEND);
  const tabs = stage.root.find('tabs') as Tabs;
  const list = stage.root.find('scrollNode')!.children[0] as ScrollList<unknown>;
  tabs.onChoose(4);
  list.offset = list.maxOffset;
  // The position is stored before the switch. The shorter tab reduces how far the list can scroll,
  // and the tabs must not jump when the offset adapts.
  const { y } = tabs.toWorld();
  tabs.onChoose(0);
  seconds(1);
  expect(tabs.toWorld().y).toBeCloseTo(y, 3);
});

it('shows the same damage as the research page', () => {
  // Builds twelve records at level 60 with consecutive ids; type 2 gives 201 to 212.
  const kinds = (type: number) =>
    Array.from({ length: 12 }, (_, at) => ({ id: 100 * type + at + 1, lv: encodeNum(60) }));
  const { self } = begin({
    userData: { questBuff: encodeNum(0.4) },
    researchData: {
      research1: kinds(1),
      research2: kinds(2),
      research4: [0, 0, 0, 0, 0, 0, 0, 0, 7, 9, 0].map(encodeNum),
    },
  });
  const build = buildOf(self);
  for (const [tab, id] of [
    [0, 107],
    [1, 203],
  ]) {
    // The cards follow the order of the ids, so 107 is found at index 6 of tab 0 and 203 at index
    // 2 of tab 1.
    expect(upgradeCards(build, tab)[(id % 100) - 1].effect).toBe(NumMath.numToString(statsOf(id).damage));
  }
});

it('generates valid builds for players at every stage', () => {
  // The scores run from 1 to 1808 in steps of 13, plus one huge value. The id changes with the
  // score, so the builds differ in both.
  const { Main, boxsMap } = begin();
  // The last stage comes from an address, which anybody can write.
  for (const score of [...Array.from({ length: 140 }, (_, at) => 1 + 13 * at), 999999999]) {
    const build = buildOf({ ...FRIEND, id: 9000 + 77 * score, score });
    const { research1, research2, research3 } = build.research;
    // Pieces on the map have no id of their own, so one is formed as for research: type 2 at level
    // 5 becomes 205. Every id must be known to getAttrById.
    const kinds = [
      ...research1,
      ...research2,
      ...research3,
      ...build.box.map(({ type, lv }) => ({ id: 100 * type + lv, lv })),
    ];
    expect(kinds.filter(({ id, lv }) => !Main.getAttrById(id) || lv < 0)).toEqual([]);
    // A level must stay below maxLv. If maxLv is missing, zero or not a number, 1e9 stands in,
    // which amounts to no limit.
    expect(
      build.stone.filter(({ id, lv }) => lv < 0 || lv >= (Number(Main.getStoneAttrById(id)!.maxLv) || 1e9)),
    ).toEqual([]);
    expect(
      [0, 1, 2, 3, 4].flatMap((tab) => upgradeCards(build, tab)).some(({ effect }) => /NaN|undefined/.test(effect)),
    ).toBe(false);
    expect(
      boxsMap.createPicture({ mapIndex: build.map!.mapIndex!, roads: build.map, pieces: [], skins: build.pf }),
    ).toBeDefined();
  }
});

it('moves a cannon if a road runs through its cell, and leaves out the towers', () => {
  const { boxsMap } = begin();
  const { initialPath, initialBoxs } = mapList[6];
  const piece = { lv: 5, star: 0, d: undefined };
  const picture = boxsMap.createPicture({
    mapIndex: 6,
    roads: initialPath,
    pieces: [
      { ...piece, type: 2, ...initialPath.road1[2] },
      { ...piece, type: 3, x: 0, y: 0 },
    ],
    skins: { bg: 0, fk: 0, road: 0, stone: 0 },
  });
  const views = picture.find('grid')!.children.filter((node) => node instanceof PieceView);
  const place = initialBoxs.find(({ type }) => type === 2)!;
  // Cells are 124 wide and counted from the centre cell (3, 3), with y pointing up: cell (0, 0)
  // would be at (-372, 372). The cannon ends up where the map first places type 2.
  expect(views.map(({ x, y }) => [x, y])).toEqual([[(place.x - 3) * 124, (3 - place.y) * 124]]);
});
