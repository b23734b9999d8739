import { describe, expect, it, vi } from 'vitest';
import { isNumberShown } from '../../src/battle/hitNumbers.ts';
import { rewardKill } from '../../src/battle/killRewards.ts';
import { boardMode } from '../../src/battlePage/rules/board.ts';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { MapRecord, Records } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import type { Sprite } from '../../src/engine/sprite.ts';
import { startGame } from '../startGame.ts';

/** Tests of the battle on its page. They run the whole game. */

interface Begin {
  stage?: number;
  bestStage?: number;
  pieces?: MapRecord[];
  userData?: Partial<Records['userData']>;
}

const GUARDS: MapRecord[] = [
  { type: 2, lv: 12, x: 2, y: 1 },
  { type: 1, lv: 12, x: 0, y: 2 },
];

function begin({ stage = 0, bestStage = stage, pieces = [], userData = {} }: Begin) {
  const world = startGame({
    save: {
      userData: { stage, bestStage, ...userData },
      boxData: { mapBox: pieces, haveBoxType1: [], haveBoxType2: [], haveBoxType3: [] },
    },
  });
  world.seconds(1.5);
  const { userData: user } = world.PlayerInfo;
  return Object.assign(world, {
    user,
    /** Runs fast until the stage changes. */
    untilNextStage() {
      const before = user.stage;
      world.game.doubleSpeed = 19;
      for (let i = 0; i < 3000 && user.stage === before; i++) world.frames(1);
      world.game.doubleSpeed = 0;
      expect(user.stage).not.toBe(before);
    },
  });
}

describe('stages', () => {
  it('a won wave leads to the next stage, kills give gold, and the next wave waits while a gift is shown', () => {
    const { Main, game, monsters, user, untilNextStage, seconds } = begin({ stage: 3, pieces: GUARDS });
    const queued = vi.spyOn(Main, 'open');
    untilNextStage();
    expect([user.stage, user.bestStage, decodeNum(user.stageM![1])]).toEqual([4, 4, 4]);
    expect(queued).not.toHaveBeenCalled();
    untilNextStage();
    expect(user.stage).toBe(5);
    expect(queued).toHaveBeenCalledWith('getBossGift');
    expect(monsters.pauseStage).toBe(true);
    seconds(1);
    game.getBossGift!.close();
    seconds(1);
    expect([monsters.pauseStage, monsters.monsterCount]).toEqual([false, 5]);
    seconds(4);
    expect(NumMath.numCompare(user.money, { value: 20, unit: 0 })).toBe(1);
  });

  it('a boss that was beaten before gives no second gift, and the best stage stays the same', () => {
    const { Main, user, untilNextStage } = begin({ stage: 4, bestStage: 5, pieces: GUARDS });
    const queued = vi.spyOn(Main, 'open');
    untilNextStage();
    expect([user.stage, user.bestStage]).toEqual([5, 5]);
    expect(queued).not.toHaveBeenCalled();
  });

  it('a lost wave leads back by one stage, but not below the first', () => {
    const { game, user, monsters, untilNextStage, seconds } = begin({ stage: 2 });
    untilNextStage();
    untilNextStage();
    expect([user.stage, user.bestStage]).toEqual([0, 2]);
    game.doubleSpeed = 19;
    seconds(10);
    expect([user.stage, user.bestStage]).toEqual([0, 2]);
    expect(monsters.monsterCount).toBe(5);
  });

  it('the player can return to the best stage, which restarts its wave', () => {
    const { stageAct, monsters, user, seconds } = begin({ stage: 8, bestStage: 9 });
    seconds(4);
    stageAct.goBestStage();
    expect([user.stage, decodeNum(user.stageM![0])]).toEqual([9, 9]);
    expect([monsters.monstersJs.length, monsters.monsterCount]).toEqual([0, 5]);
  });

  it('no new wave starts while the player is on another page', () => {
    const { bottom, monsters, untilNextStage, seconds } = begin({ pieces: GUARDS });
    bottom.btnEvent(undefined, 1);
    untilNextStage();
    seconds(10);
    expect(monsters.monstersJs).toEqual([]);
    bottom.btnEvent(undefined, 2);
    seconds(4);
    expect(monsters.monstersJs.length).toBeGreaterThan(0);
  });

  it.each([
    { from: 14, mapIndex: 1, stays: true },
    { from: 59, mapIndex: 2, stays: false },
  ])('map $mapIndex opens after stage $from', ({ from, mapIndex, stays }) => {
    const pieces: MapRecord[] = [{ type: 2, lv: 12, x: 2, y: 1 }];
    const { boxsMap, stageAct, game, seconds, PlayerInfo } = begin({ stage: from, pieces: structuredClone(pieces) });
    expect(boxsMap.mapIndex).toBe(mapIndex - 1);
    stageAct.stageUp();
    seconds(1);
    game.getBossGift!.close();
    seconds(1);
    expect(boxsMap.mapIndex).toBe(mapIndex);
    const { x, y } = PlayerInfo.boxData.mapBox[0]!;
    expect(x === 2 && y === 1).toBe(stays);
  });
});

it.each([
  { set: 7, bestStage: 2, luck: 0.5, found: 8 },
  { set: 7, bestStage: 2, luck: 0.3, found: 16 },
  { set: 7, bestStage: 3, luck: 0.5, found: 0 },
  { set: 6, bestStage: 2, luck: 0.5, found: 0 },
])('pet equipment set $set gives $found diamonds after stage 2 if the best stage is $bestStage', (row) => {
  const { stageAct, Global, user } = begin({ stage: 2, bestStage: row.bestStage });
  Global.tzSkill = row.set;
  useRandom(() => row.luck);
  const before = decodeNum(user.diamond);
  stageAct.stageUp();
  expect(decodeNum(user.diamond) - before).toBe(row.found);
});

describe('rewards for kills', () => {
  const at = { x: 0, y: 0 };

  it.each([
    { name: 'normally', userData: {}, set: 0, factor: 1 },
    { name: 'during double gold', userData: { doubleMoney: 60 }, set: 0, factor: 2 },
    {
      name: 'during double gold with the gold set of the pet equipment',
      userData: { doubleMoney: 60 },
      set: 4,
      factor: 16,
    },
  ])('gold is paid $name', ({ userData, set, factor }) => {
    const { game, Global, PlayerInfo, fights } = begin({ userData });
    const paid = vi.spyOn(game, 'addMoney');
    Global.tzSkill = set;
    const counted = PlayerInfo.questData.killNum![0];
    rewardKill(at);
    expect(paid).toHaveBeenCalledWith(NumMath.multi(Global.getKillMoney(), factor), at);
    const { initialPath: roads, ...layout } = mapList[0]!;
    fights.open({ kind: 'challenge', layout, roads, pieces: [], grid: () => ({}) });
    rewardKill(at);
    expect(paid.mock.calls.filter(([, , kind]) => kind !== 'sdtg')).toHaveLength(1);
    expect(PlayerInfo.questData.killNum![0]).toBe(counted + 2);
  });

  it('at most a hundred festival gifts drop per day', () => {
    const { Global, held, user } = begin({ userData: { sdtgNum: 'a98' } });
    const gifts = () => held(1030);
    Global.test = false;
    for (let i = 0; i < 200; i++) rewardKill(at);
    expect(gifts()).toBe(0);
    Global.gameConfig = { sdtg: 1 };
    for (let i = 0; i < 200; i++) rewardKill(at);
    expect([gifts(), user.sdtgNum]).toEqual([2, 'a100']);
  });
});

it('a special fight replaces the field and the merge grid, and leaving it restores them', () => {
  const world = begin({ stage: 3, pieces: structuredClone(GUARDS) });
  const { boxsMap, composeBoxs, fights, game, monsters, stage, user, seconds } = world;
  const own = structuredClone(world.PlayerInfo.boxData);
  const { initialPath: roads, ...layout } = mapList[1]!;
  const at = () => boxsMap.getPosByColRow(1, 1);
  const lift = () => {
    stage.touches.start(1, at().x, at().y);
    const { selectBox } = composeBoxs;
    stage.touches.end(1);
    return selectBox?.record.lv;
  };
  const pieces: MapRecord[] = [{ type: 1, lv: 12, x: 1, y: 1 }];
  fights.open({ kind: 'slt', layout, roads, pieces, grid: () => ({ 1: [{ lv: 13 }] }) });
  expect([boardMode(game, world.Global), lift()]).toEqual(['trial', 12]);
  seconds(0.5);

  // At this speed the fight ends within one tick. Its remaining steps must not run on the player's own field.
  game.doubleSpeed = 3599;
  const ended = vi.fn(() => fights.leave());
  fights.start({ stage: { look: '41', difficulty: 1, monsterNum: 3, timeLimit: 60 } }, ended);
  expect([fights.now?.running, lift()]).toEqual([true, undefined]);
  world.frames(1);
  expect(ended.mock.calls).toEqual([[{ won: true }]]);
  expect([monsters.time, user.stage, user.money.value]).toEqual([0, 3, 0]);

  game.doubleSpeed = 0;
  expect([boardMode(game, world.Global), game.mapBoxData, fights.now]).toEqual(['normal', undefined, undefined]);
  expect(world.PlayerInfo.boxData).toEqual(own);
  seconds(4);
  expect([monsters.monstersJs.length > 0, lift()]).toEqual([true, undefined]);
});

it('damage numbers depend on the settings and on the open page', () => {
  const { bottom, game, Global, PlayerInfo } = begin({});
  const { gameSet } = PlayerInfo;
  expect(isNumberShown(0.00001)).toBe(true);
  gameSet.b_damageHide = true;
  expect([isNumberShown(0.00005), isNumberShown(0.0001)]).toEqual([false, true]);
  gameSet.b_damageHide2 = true;
  expect(isNumberShown(1)).toBe(false);
  game.sltBoxs = {};
  expect(isNumberShown(0)).toBe(true);
  game.sltDamageHide = true;
  expect(isNumberShown(1)).toBe(false);
  Global.tiaozhanStart = true;
  expect(isNumberShown(0)).toBe(true);
  Global.tiaozhanStart = false;
  game.sltBoxs = undefined;
  gameSet.b_damageHide2 = false;
  bottom.nowPage = 1;
  expect(isNumberShown(1)).toBe(false);
});

it('a tap on a monster makes the cannons aim at it, and pieces can still be picked up', () => {
  const { boxsMap, composeBoxs, monsters, stage, frames, seconds } = begin({
    pieces: [{ type: 1, lv: 1, x: 2, y: 1 }],
  });
  seconds(4);
  const tap = ({ x, y }: { x: number; y: number }) => {
    stage.touches.start(1, x, y);
    frames(1);
    const held = composeBoxs.selectBox !== undefined;
    stage.touches.end(1);
    frames(1);
    return held;
  };
  const monster = monsters.monstersJs[0]!;
  const onScreen = () => monsters.node.toWorld({ x: monster.x, y: monster.y });
  expect([tap(onScreen()), monster.focused]).toEqual([false, true]);
  expect([tap(onScreen()), monster.focused]).toEqual([false, false]);
  expect(tap(boxsMap.getPosByColRow(2, 1))).toBe(true);
});

it('a cannon that is picked up while it flies back stays inactive until it has returned', () => {
  const { boxsMap, stage, frames } = begin({ pieces: [{ type: 1, lv: 1, x: 2, y: 1 }] });
  const home = boxsMap.getPosByColRow(2, 1);
  const cannon = boxsMap.getBoxByPos(home)!;
  const stone = boxsMap.getPosByColRow(2, 2);
  const carry = (id: number) => {
    stage.touches.start(id, home.x, home.y);
    stage.touches.move(id, stone.x, stone.y);
    frames(2);
  };
  carry(1);
  stage.touches.end(1);
  frames(3);
  carry(2);
  frames(30);
  expect(cannon.moving).toBe(true);
  stage.touches.end(2);
  frames(30);
  expect(cannon.moving).toBe(false);
});

it('damage numbers have at most five characters', () => {
  const { game, monsters, seconds } = begin({});
  seconds(4);
  const shown = vi.spyOn(game, 'showHitTip');
  const hits: [value: number, unit: number][] = [
    [7.9, 0],
    [99_999, 0],
    [123_456, 0],
    [63.456, 4],
    [192.7, 59],
    [1.927, 59],
  ];
  for (const [value, unit] of hits) {
    const monster = monsters.monstersJs[0]!;
    monster.hp = { value: 1, unit: 99 };
    monster.hit({ value, unit }, undefined, false, 0);
  }
  expect(shown.mock.calls.map(([text]) => text)).toEqual(['7', '99999', '0.12a', '63.4d', '192bg', '1.9bg']);
});

it('a boss appears with a sound, and the gate collapses when monsters get through', () => {
  const { game, GameAudio, Main, seconds, stage } = begin({ stage: 4 });
  const heard = vi.spyOn(GameAudio!, 'playEff');
  const walls = () => (Main.node.find('gate')!.children[0] as Sprite).picture;
  const until = (done: () => boolean) => {
    for (let i = 0; i < 3000 && !done(); i++) stage.tick();
  };
  until(() => game.gameOver);
  expect(heard).toHaveBeenCalledWith('bossCome');
  expect(walls()).toBe('gate');
  seconds(1);
  expect(walls()).toBe('ruin');
  seconds(4);
  expect(walls()).toBe('gate');
});
