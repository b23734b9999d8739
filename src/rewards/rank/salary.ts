import type { WindowKind } from '../../contracts/windows.ts';
import { type Cost, spend } from '../../core/costs.ts';
import { changeTime } from '../../core/durations.ts';
import type { FixedGain } from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import { salaryLeft } from '../../core/salary.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature, vipLevelFor } from '../../core/vip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { Global, Guide, game } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { watchVideo } from '../../ui/video.ts';
import { ownPlace } from './ranks.ts';
import { salaryLayout } from './salaryLayout.ts';
import {
  claimSalary,
  halveTimeLeft,
  hasAllSalaries,
  MIN_HALVED_TIME,
  salaryOf,
  salaryState,
  startSalary,
} from './salaryRules.ts';

/** Price for halving the remaining time. */
const HALVING: Cost = { kind: 'diamond', num: 100 };

function timeText(ms: number): string {
  const { h, m, s } = changeTime(ms / 1000);
  return `剩余${h > 0 ? `${h}小时` : ''}${m > 0 ? `${m}分` : ''}${String(s).padStart(2, '0')}秒`;
}

const doubled = (gain: FixedGain): FixedGain =>
  gain.kind === 'gold' ? { ...gain, num: NumMath.multi(gain.num, 2) } : { ...gain, num: 2 * gain.num };

/** Time for which new buttons ignore taps, in seconds: they may be meant for the buttons that were there before. */
const TAP_GUARD = 0.5;

const TITLES = { start: '赚取排名俸禄', wait: '等待中...', claim: '领取排名俸禄' };

/** Popup for the salary: gold, diamonds and crystals every eight hours. A better place in the ranking earns more. */
export const getRankMoney: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = salaryLayout();
    const { payGame } = Global;
    const hasVipBonus = hasVipFeature('doubleSalary');
    let shownState = '';
    let gains: readonly FixedGain[] = [];
    const buttons = [parts.startCountBtn, parts.getBtn, parts.adBtn, parts.vipBtn, parts.halfTimeAd, parts.halfBtn];

    const show = (state: keyof typeof TITLES) => {
      shownState = state;
      node.title = TITLES[state];
      node.cross.active = state === 'wait';
      parts.startBtns.active = state === 'start';
      parts.waitBtns.active = state === 'wait';
      parts.takeBtns.active = state === 'claim';
      for (const button of buttons) button.ignoreTapsFor(TAP_GUARD);
      parts.giftNode.y = state === 'claim' ? 40 : -10;
      parts.getMoneyDesc.text = state === 'start' ? '等待8小时后可领取' : '';
      gains = salaryOf(ownPlace());
      for (const [at, cell] of [parts.gold, parts.diamond, parts.gem].entries()) cell.show(lookOf(gains[at]));
    };
    const refresh = () => {
      const state = salaryState();
      if (state !== shownState) show(state);
      const left = salaryLeft();
      if (!left) return;
      parts.getMoneyDesc.text = timeText(left);
      parts.halfTimeAd.enabled = left >= MIN_HALVED_TIME;
      parts.halfBtn.enabled = left >= MIN_HALVED_TIME;
    };
    refresh();
    eachTick(node, refresh);

    /** Returns whether the salary is due. Closes the popup if the player has reached the daily limit. */
    const canClaim = (): boolean => {
      if (salaryLeft() !== 0) return false;
      if (!hasAllSalaries()) return true;
      tip('今日不能再领取了');
      node.close();
      return false;
    };
    const claim = (salary: readonly FixedGain[], from: Node) => {
      if (canClaim() && claimSalary(salary)) game.getGiftAct(salary, { from: from.toWorld() });
    };
    const claimDoubled = (from: Node) => claim(gains.map(doubled), from);
    parts.startCountBtn.tapped = () => {
      startSalary();
      if (Guide?.lesson === 'rank') node.close();
    };
    parts.getBtn.tapped = () => claim(gains, parts.getBtn);
    parts.adBtn.tapped = () => {
      if (canClaim()) watchVideo(() => claimDoubled(parts.adBtn), { place: 'rankMoney' });
    };
    parts.vipBtn.tapped = () =>
      hasVipBonus ? claimDoubled(parts.vipBtn) : tip(`VIP等级${vipLevelFor('doubleSalary')}以上才可领取`);
    parts.halfTimeAd.sellForVideo(() => tip(halveTimeLeft()), { unfinished: '看完视频才能生效' });
    parts.halfBtn.tapped = () => {
      parts.halfBtn.ignoreTapsFor(TAP_GUARD);
      tip(halveTimeLeft(() => spend(HALVING)));
    };

    parts.adGameBtns.active = parts.halfTimeAd.active = !payGame;
    parts.payGameBtns.active = parts.halfTimePay.active = payGame;
    parts.getBtn.active = !hasVipBonus;
    if (hasVipBonus) parts.payGameBtns.x = 0;
    return node;
  },
};
