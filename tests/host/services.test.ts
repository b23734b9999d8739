import { afterEach, expect, it, test } from 'vitest';
import { privacyPolicy } from '../../src/data/legal.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { findChannel } from '../../src/host/channel.ts';
import { defaultServices, privacyNote, type Services, useServices } from '../../src/host/services.ts';
import { startGame } from '../startGame.ts';

const page = globalThis as Record<string, unknown>;
const MARKS = ['lostConnect', '4399', 'XYOUXI_SDK'];

afterEach(() => {
  useServices();
  onFailure((error) => {
    throw error;
  });
  for (const mark of MARKS) delete page[mark];
});

/** Records everything that the game sends to services. Returns a function that returns the calls of one service. */
function recordCalls() {
  const calls: [service: string, ...args: unknown[]][] = [];
  const record =
    (name: string) =>
    (...args: unknown[]) =>
      void calls.push([name, ...args.filter((arg) => typeof arg !== 'function')]);
  useServices(
    Object.fromEntries(Object.keys(defaultServices).map((name) => [name, record(name)])) as unknown as Services,
  );
  return (name: keyof Services) => calls.filter(([service]) => service === name).map(([, ...args]) => args);
}

it.each([
  ['on a normal page', undefined, 1, 1],
  ['without statistics', '4399', 0, 1],
  ['without an early copy of the save', 'XYOUXI_SDK', 1, 0],
])('reports the first stage that the player passes: %s', async (_, mark, points, copies) => {
  if (mark) page[mark] = true;
  const callsOf = recordCalls();
  const { host, seconds, stageAct } = startGame({ save: { userData: { stage: 0, bestStage: 0 } } });
  findChannel(host);
  seconds(2);
  stageAct.stageUp();
  seconds(0.1);
  await Promise.resolve();
  expect(callsOf('aldReport')).toEqual([['stageStart', { stage: 2 }]]);
  expect(callsOf('updatePoint')).toHaveLength(points);
  if (points)
    expect(callsOf('updatePoint')[0]).toMatchObject([{ type: 'stageUp', stage: 2, openTimes: 1, complete: 0 }]);
  expect(callsOf('netSaveData')).toHaveLength(copies);
});

test('payments in the same moment lead to one copy of the save, and leaving the page leads to another', async () => {
  const callsOf = recordCalls();
  const copies = async () => {
    await Promise.resolve();
    return callsOf('netSaveData') as [Record<string, string>][];
  };
  const { host, seconds, storage, Store } = startGame({ settings: { cantPay: false, payGame: true } });
  seconds(2);
  Store!.order('diamonds', 6);
  seconds(2);
  Store!.order('diamonds', 30);
  seconds(0.1);
  const [first, ...more] = await copies();
  expect([first[0].userData, more]).toEqual([storage.get('userData'), []]);
  seconds(12);
  host.hide();
  const last = (await copies()).at(-1)!;
  expect([last[0].userData, last[0].userData === first[0].userData]).toEqual([storage.get('userData'), false]);
});

test('the first copy after a start contains all records, and a copy that failed is sent again with the next one', async () => {
  const first = startGame();
  first.seconds(2);
  const copies: Record<string, string>[] = [];
  useServices({
    ...defaultServices,
    async netSaveData(texts) {
      copies.push(texts);
      if (copies.length === 1) throw new Error('503');
    },
  });
  const { Main, PlayerInfo, seconds } = startGame({ storage: first.storage });
  seconds(2);
  onFailure(() => {});
  for (let sent = 1; sent <= 3; sent++) {
    Main.netSaveData(true);
    PlayerInfo.saveUserData('userData');
    PlayerInfo.saveNow();
    await new Promise((done) => setTimeout(done));
    expect(copies).toHaveLength(sent);
  }
  expect(copies.map((copy) => 'researchData' in copy)).toEqual([true, true, false]);
});

test('the privacy text promises nothing that a connected service breaks', () => {
  const policy = () => {
    const { sections } = privacyPolicy({ matches: false, services: privacyNote(), advertising: false });
    return sections.map(([, text]) => text).join('');
  };
  const promises = /不上传|没有统计|不收集任何人/;
  expect(policy()).toMatch(promises);
  useServices({ ...defaultServices });
  expect(policy()).not.toMatch(promises);
  expect(policy()).toContain('运营方的服务器');
  useServices({ ...defaultServices, privacy: '账号会发给甲。' });
  expect(policy()).toContain('账号会发给甲。除此以外，什么也不发送。');
});

test('while the connection is marked as lost, it is checked every two seconds', () => {
  const callsOf = recordCalls();
  const { seconds } = startGame();
  seconds(5);
  expect(callsOf('checkConnectResponse')).toEqual([]);
  page.lostConnect = true;
  seconds(6);
  expect(callsOf('checkConnectResponse')).toHaveLength(3);
});

test('failing services do not disturb the game', async () => {
  const failures: unknown[] = [];
  onFailure((error) => failures.push(error));
  const fail = (name: string) => () => {
    throw new Error(name);
  };
  useServices(
    Object.fromEntries(Object.keys(defaultServices).map((name) => [name, fail(name)])) as unknown as Services,
  );
  const { seconds, stageAct, PlayerInfo, Main, Net } = startGame({ save: { userData: { stage: 0, bestStage: 0 } } });
  page.lostConnect = true;
  seconds(3);
  stageAct.stageUp();
  Main.wxReport('share', 1);
  Net.errorReport('pvpError', '');
  Net.getResponse('pvp_getLastGetDate');
  seconds(3);
  await Promise.resolve();
  expect([PlayerInfo.userData.stage, failures.length > 4]).toEqual([1, true]);
});
