import { expect, test } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import type { UserData } from '../../src/core/records.ts';
import { claimReward } from '../../src/core/rewardList.ts';
import { pageEvents } from '../../src/events/currentEvents.ts';
import { entries } from '../../src/events/entries.ts';
import { canTakePart } from '../../src/events/pageEvents.ts';
import { startGame } from '../startGame.ts';

const DAYS = 92;
const MANY = encodeNum(1e6);
const LUNCH = [12, 30] as const;

const FREE =
  'dayGift costDiamond sign changPao huiShou killMonster ufo fenglu dayOnLine composeStar pvpWinNum pvpPlayNum useUP';
const PAID = 'xinshou lianchong lianchong30 dayPay pay dayFirstPay onePay chou pvpDrawNum topUP';

const COUNTED = ['costDiamond', 'sign', 'changPao', 'huiShou', 'killMonster', 'ufo', 'fenglu', 'composeStar'] as const;

/** Raises everything that events count far beyond their highest goals. */
function reachAll({ activity, pvpData, vip, ...user }: UserData): void {
  for (const name of COUNTED) {
    activity[name][1] = MANY;
  }
  activity.pvpDrawNum[1] = MANY;
  for (const record of [pvpData.activity.win, pvpData.activity.playNum]) record[1] = MANY;
  activity.dayOnLine[0] = MANY;
  activity.useUP[1] = MANY;
  activity.topUP[2] = 1e6;
  for (const record of [user.chou, user.lianchong, user.lianchong30, vip.activity, vip.todayPay]) {
    if (record) record.num = MANY;
  }
  if (vip.todayPay) activity.dayFirstPay[0] ||= 6;
  for (const yuan of [6, 45, 68, 118, 198, 348, 648]) activity.onePay[1][yuan] ??= 1;
}

test.each([
  [false, FREE],
  [true, `${FREE} ${PAID}`],
])('for three months, each reward is granted once per period (pay edition: %s)', (payGame, expected) => {
  const begin = new Date(2027, 0, 1, ...LUNCH);
  const world = startGame({
    save: { userData: { stage: 1500, bestStage: 1500 } },
    now: begin.getTime(),
    settings: { payGame, cantPay: !payGame },
  });
  const { Main, PlayerInfo, game, seconds } = world;
  seconds(2);
  const paid = new Map<string, number>();
  const seen = new Set<string>();
  for (let day = 0; day < DAYS; day++) {
    const date = new Date(2027, 0, 1 + day, ...LUNCH).getTime();
    useNow(() => date);
    seconds(1);
    game.sign?.close();
    seconds(1);
    reachAll(PlayerInfo.userData);
    for (const { id, open } of entries()) {
      if (seen.has(id)) continue;
      seen.add(id);
      open();
      seconds(1);
      expect(Main.covered, `${id} opens`).toBe(true);
      for (const name of ['activityPage', 'mrhlNode', 'xuyuan', 'pvpZS', 'fanbei', 'zhuanpan', 'noticeNode'] as const) {
        game[name]?.close();
      }
      seconds(1);
    }
    for (const { name, kind, start, rewards } of pageEvents.filter(canTakePart)) {
      const period = !kind || kind.daily ? date : start;
      for (let again = 0; again < 2; again++) {
        for (let index = 0; index < rewards.size; index++) {
          const key = `${name} ${new Date(period).toDateString()} ${index}`;
          if (claimReward(rewards, index).length > 0) paid.set(key, (paid.get(key) ?? 0) + 1);
        }
      }
    }
  }
  expect([...paid].filter(([, times]) => times !== 1)).toEqual([]);
  expect(new Set([...paid.keys()].map((key) => key.split(' ')[0]))).toEqual(new Set(expected.split(' ')));
});
