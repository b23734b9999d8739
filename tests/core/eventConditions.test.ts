import { beforeEach, describe, expect, it } from 'vitest';
import type { BottomApi } from '../../src/contracts/battlePage.ts';
import type { ActivityCondition } from '../../src/contracts/global.ts';
import { Global, PlayerInfo, publish } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

const DAY = 24 * 3600 * 1000;

let world: ReturnType<typeof newWorld>;
beforeEach(() => {
  world = newWorld();
});

describe('an event is offered', () => {
  const yes: ActivityCondition = { name: 'stage', condition: '>=', count: '10' };
  const no: ActivityCondition = { name: 'vip', condition: '!=', count: 0 };
  const or = (entry: ActivityCondition): ActivityCondition => ({ ...entry, mergetCondition: 'or' });

  it.each([
    ['without conditions', undefined, true],
    ['by an empty entry', [{ id: 1 }], true],
    ['by an unknown comparison', [{ ...no, condition: '>' }], true],
    ['when all pass', [yes, yes], true],
    ['not when one fails', [yes, no], false],
    ['when an "or" passes first', [or(yes), no], true],
    ['not when only the "or" fails', [or(no), yes], false],
  ])('%s', (_, conditions, offered) => {
    PlayerInfo.userData.bestStage = 9;
    expect(Global.checkActivityOn(conditions)).toBe(offered);
  });

  it('depending on the days since the newcomer ranking began', () => {
    const eighthDay = [{ name: 'serverStartDay', condition: '>=', count: '8' }];
    expect(Global.checkActivityOn(eighthDay)).toBe(true);
    Global.disDay = undefined;
    PlayerInfo.userData.rankActivity = {
      startTime: new Date(world.now - 8 * DAY + 1000).toISOString(),
      giftTime: '',
      endTime: '',
    };
    expect(Global.checkActivityOn(eighthDay)).toBe(false);
  });
});

it('a month card ends exactly after 30 days', () => {
  publish('bottom', { nowPage: 2 } as BottomApi);
  const { yk, bag } = PlayerInfo.userData;
  Object.assign(yk, { have: [1, 1], start: [world.now - 30 * DAY + 1000, world.now] });
  Global.addBagItemById('items', 1014, 2);
  Global.checkYueka();
  expect([Global.yk0, Global.yk1]).toEqual([true, true]);
  expect(Global.yuekaLastTime(0)).toEqual({ d: 0, h: 0, m: 0, s: 1 });

  world.now += 1000;
  Global.checkYueka();
  Global.checkYueka();
  expect([Global.yk0, Global.yk1]).toEqual([false, true]);
  expect(yk.have).toEqual([0, 1]);
  expect(bag.items).toEqual([]);
  expect(world.tips).toEqual(['您的月卡已过期']);
  expect(Global.yuekaLastTime(0)).toBe(0);
});

it.each([
  [0, '00秒'],
  [65, '1分05秒'],
  [86400, '24小时'],
  [108300, '30小时5分'],
  [172800, '2天00秒'],
  [172803, '2天03秒'],
  [262800, '3天1小时'],
])('%i seconds are formatted as %s', (seconds, text) => expect(Global.getLastTimeStr(seconds)).toBe(text));
