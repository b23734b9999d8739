import type { WindowKind } from '../contracts/windows.ts';
import type { Gain } from '../core/gains.ts';
import { tip } from '../core/tip.ts';
import { after } from '../engine/clock.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import type { Day } from '../ui/dayCell.ts';
import { lookOf } from '../ui/gainLook.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { monthLayout, weekLayout } from './signInLayout.ts';
import { claimSign, signGains } from './signInRules.ts';

/** Time to see the seal on the signed day before the reward covers it, in seconds. */
const SEAL_TIME = 0.6;

function dayOf(gain: Gain, index: number, { length }: readonly Gain[]): Day {
  const { signDay, todySigned } = PlayerInfo.userData;
  const { picture = 'talou/base/1', count = 1 } = lookOf(gain);
  const today = index === signDay && !todySigned;
  return {
    title: `第${index + 1}天`,
    picture,
    // Past days show no amount: gold amounts depend on the current stage.
    count: index < signDay ? '' : count,
    state: index < signDay ? 'done' : today ? 'today' : 'later',
    grand: index === length - 1,
  };
}

function weekCalendar() {
  const { node, parts } = weekLayout();
  const cells = [parts.day0, parts.day1, parts.day2, parts.day3, parts.day4, parts.day5, parts.day6];
  function show(days: readonly Day[]): void {
    for (const [i, cell] of cells.entries()) cell.show(days[i]);
  }
  return { node, signBtn: parts.signBtn, show };
}

function monthCalendar() {
  const { node, parts } = monthLayout();
  const { list, signBtn } = parts;
  let shownDay = Number.POSITIVE_INFINITY;
  function show(days: readonly Day[]): void {
    list.items = days;
    const { signDay } = PlayerInfo.userData;
    const isNewCalendar = signDay < shownDay;
    shownDay = signDay;
    // Scroll to the current day only when the window opens or a new calendar begins.
    if (!isNewCalendar) return;
    if (signDay <= 10) list.offset = 0;
    else if (signDay >= 20) list.offset = list.maxOffset;
    else list.offset = (list.maxOffset * signDay) / 30;
  }
  return { node, signBtn, show };
}

/** Popup with the sign-in calendar: a reward for every day on which the player comes back. */
export const sign: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  single: true,
  make() {
    const { userData } = PlayerInfo;
    const isFirstWeek = userData.signFirstRound;
    const { node, signBtn, show } = isFirstWeek ? weekCalendar() : monthCalendar();
    watchRecords(
      node,
      () => [userData.signDay, userData.todySigned, userData.stage].join(),
      () => {
        // The next calendar has another layout, so `newDay` opens a new window for it.
        if (userData.signFirstRound !== isFirstWeek) return;
        show(signGains().map(dayOf));
        signBtn.enabled = !userData.todySigned;
        signBtn.text = userData.todySigned ? '已签到' : '签到';
      },
    );
    signBtn.tapped = () => {
      const gains = claimSign();
      if (gains.length === 0) return tip('系统错误，请尝试重启');
      node.busy = true;
      after(SEAL_TIME, () => {
        node.busy = false;
        node.close(() => Main.open('getGiftItem', gains, {}));
      });
    };
    node.newDay = () => {
      if (userData.signFirstRound !== isFirstWeek) node.close(() => Main.open({ name: 'sign', turn: 'next' }));
    };
    return node;
  },
};
