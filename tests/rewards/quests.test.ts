import { expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { QuestData } from '../../src/core/records.ts';
import type { Button } from '../../src/ui/button.ts';
import { type StartOptions, startGame } from '../startGame.ts';

const DONE = { addBoxNum: [60, 0], onLine: [3000, 0], lvUpPao: [100, 0], pvpPlay: [3, 0] } as unknown as QuestData;

/** Starts the game and opens the popup with its button on the battle page. */
function begin(options: StartOptions = {}) {
  const save = { userData: { bestStage: 60, stage: 60 }, questData: DONE };
  const world = startGame({ save, ...options });
  world.seconds(2);
  const node = (name: string) => world.stage.root.find(name)!;
  const tapAt = (name: string) => {
    world.tap(node(name));
    world.seconds(0.5);
  };
  tapAt('questBtn');
  const { userData, questData } = world.PlayerInfo;
  const bonus = () => decodeNum(userData.questBuff);
  return Object.assign(world, { node, tapAt, userData, questData, bonus });
}

it('rewards a quest once, even after a double tap, and keeps the red dot while others can be claimed', () => {
  const { Main, game, node, tap, seconds, userData, questData } = begin();
  expect(game.questNode?.live).toBe(true);
  const row = node('questNode').find('list')!.find('content')!.children[0];
  const { button } = row as unknown as { button: Button };
  tap(button);
  tap(button);
  const paid = game.inFlight('gold');
  expect(paid).toEqual(userData.money);
  seconds(2);
  expect([userData.toadyQuestTimes, questData.addBoxNum, questData.onLine[1]]).toEqual([1, [60, 1], 0]);
  expect(Main.node.find('questBtn')!.find('redPoint')!.active).toBe(true);
});

it('grants all rewards at once, but the counters show them only when they have arrived', () => {
  const { game, tapAt, seconds, userData, bonus } = begin();
  tapAt('getAllBtn');
  expect([userData.toadyQuestTimes, decodeNum(userData.diamond), bonus()]).toEqual([3, 20, 0.01]);
  expect(game.inFlight('diamond')).toEqual({ value: 20, unit: 0 });
  // The rewards appear one by one before they can be claimed.
  seconds(1);
  tapAt('getBtn');
  expect(game.inFlight('diamond')).toEqual({ value: 20, unit: 0 });
  seconds(3);
  expect(game.inFlight('diamond')).toBeUndefined();
});

it('grants the valid rewards that a damaged save still owes to the player', () => {
  const owed = [[{ kind: 'diamond' }, { kind: 'diamond', num: 7 }], [null], 'gold'] as never;
  const { PlayerInfo, seconds } = startGame({ save: { userData: { owed } } });
  seconds(4);
  expect([decodeNum(PlayerInfo.userData.diamond), PlayerInfo.userData.owed]).toEqual([7, []]);
});

it('a complete day of quests permanently increases the damage', () => {
  const all = Object.keys(DONE).concat(
    'composeNum',
    'killNum',
    'rankGetMoneyNum',
    'costDiamond',
    'costGem',
    'buyMoney',
  );
  const more = ['doubleDamage', 'fastAdd', 'changPao', 'composeStarPao'];
  const questData = Object.fromEntries([...all, ...more].map((key) => [key, [9999, 0]])) as unknown as QuestData;
  const userData = { bestStage: 60, stage: 60, questBuff: encodeNum(0.2) };
  const { tapAt, bonus } = begin({ save: { userData, questData } });
  tapAt('getAllBtn');
  expect(bonus()).toBe(0.3);
});
