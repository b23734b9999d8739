import { afterEach, expect, it, test } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { findChannel } from '../../src/host/channel.ts';
import { ownServices, type Services, useServices } from '../../src/host/services.ts';
import { startGame } from '../startGame.ts';

const page = globalThis as Record<string, unknown>;
const MARKS = ['lostConnect', '4399', 'XYOUXI_SDK'];

afterEach(() => {
  useServices();
  for (const mark of MARKS) delete page[mark];
});

/** Everything that leaves the game, in its order. */
function listen() {
  const heard: [service: string, ...said: unknown[]][] = [];
  const note =
    (name: string) =>
    (...said: unknown[]) =>
      void heard.push([name, ...said.filter((it) => typeof it !== 'function')]);
  useServices(Object.fromEntries(Object.keys(ownServices).map((name) => [name, note(name)])) as unknown as Services);
  return (name: keyof Services) => heard.filter(([service]) => service === name).map(([, ...said]) => said);
}

it.each([
  ['usual', undefined, 1, 1],
  ['without points', '4399', 0, 1],
  ['without a first copy', 'XYOUXI_SDK', 1, 0],
])('tells of the first stage that is passed: %s', (_, mark, points, copies) => {
  if (mark) page[mark] = true;
  const heard = listen();
  const { host, seconds, stageAct, PlayerInfo } = startGame({ save: { userData: { stage: 0, bestStage: 0 } } });
  findChannel(host);
  seconds(2);
  stageAct.stageUp();
  PlayerInfo.saveUserData('userData');
  seconds(0.1);
  expect(heard('aldReport')).toEqual([['stageStart', { stage: 2 }]]);
  expect(heard('updatePoint')).toHaveLength(points);
  if (points) expect(heard('updatePoint')[0]).toMatchObject([{ type: 'stageUp', stage: 2, openTimes: 1, complete: 0 }]);
  expect(heard('netSaveData')).toHaveLength(copies);
});

test('a copy of the save leaves once for all that was paid in a moment, as it was written', () => {
  const heard = listen();
  const { seconds, storage, Main, PlayerInfo, Store } = startGame({
    save: { userData: { diamond: encodeNum(500) } },
    settings: { cantPay: false, payGame: true },
  });
  seconds(2);
  const before = heard('netSaveData').length;
  Store!.order('diamonds', 6);
  Main.netSaveData(true);
  seconds(0.1);
  const copies = heard('netSaveData').slice(before) as [Record<string, string>][];
  expect(copies).toHaveLength(1);
  expect(copies[0][0].userData).toBe(storage.get('userData'));
  expect(PlayerInfo.userData.parRecord).toHaveLength(1);
});

test('while the connection is marked as lost, somebody looks every two seconds whether it is back', () => {
  const heard = listen();
  const { seconds } = startGame();
  seconds(5);
  expect(heard('checkConnectResponse')).toEqual([]);
  page.lostConnect = true;
  seconds(6);
  expect(heard('checkConnectResponse')).toHaveLength(3);
});

test('services that fail cost nobody anything', async () => {
  const failures: unknown[] = [];
  onFailure((error) => failures.push(error));
  const fail = (name: string) => () => {
    throw new Error(name);
  };
  useServices(Object.fromEntries(Object.keys(ownServices).map((name) => [name, fail(name)])) as unknown as Services);
  const { seconds, stageAct, PlayerInfo, Main, Net } = startGame({ save: { userData: { stage: 0, bestStage: 0 } } });
  page.lostConnect = true;
  seconds(3);
  stageAct.stageUp();
  Main.wxReport('share', 1);
  Net.errorReport('pvpError', '');
  Net.getResponse('pvp_getLastGetDate');
  seconds(3);
  expect([PlayerInfo.userData.stage, failures.length > 4]).toEqual([1, true]);
  onFailure((error) => {
    throw error;
  });
});
