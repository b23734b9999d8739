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

class SalaryPopup {
  readonly node;
  readonly #parts;
  readonly #hasVipBonus = hasVipFeature('doubleSalary');
  #shownState: keyof typeof TITLES | undefined;
  #gains: readonly FixedGain[] = [];

  constructor() {
    const { node, parts } = salaryLayout();
    this.node = node;
    this.#parts = parts;
    this.#chooseButtons();
    this.#wireClaiming();
    this.#wireWaiting();
    this.#refresh();
    eachTick(node, () => this.#refresh());
  }

  /** Shows the buttons of this edition. */
  #chooseButtons(): void {
    const parts = this.#parts;
    const { payGame } = Global;
    parts.adGameBtns.active = parts.halfTimeAd.active = !payGame;
    parts.payGameBtns.active = parts.halfTimePay.active = payGame;
    parts.getBtn.active = !this.#hasVipBonus;
    if (this.#hasVipBonus) parts.payGameBtns.x = 0;
  }

  #wireClaiming(): void {
    const { getBtn, adBtn, vipBtn } = this.#parts;
    getBtn.tapped = () => this.#claim(this.#gains, getBtn);
    adBtn.tapped = () => {
      if (this.#canClaim()) watchVideo(() => this.#claimDoubled(adBtn), { place: 'rankMoney' });
    };
    vipBtn.tapped = () =>
      this.#hasVipBonus ? this.#claimDoubled(vipBtn) : tip(`VIP等级${vipLevelFor('doubleSalary')}以上才可领取`);
  }

  #wireWaiting(): void {
    const { startCountBtn, halfTimeAd, halfBtn } = this.#parts;
    startCountBtn.tapped = () => {
      startSalary();
      if (Guide?.lesson === 'rank') this.node.close();
    };
    halfTimeAd.sellForVideo(() => tip(halveTimeLeft()), { unfinished: '看完视频才能生效' });
    halfBtn.tapped = () => {
      halfBtn.ignoreTapsFor(TAP_GUARD);
      tip(halveTimeLeft(() => spend(HALVING)));
    };
  }

  #refresh(): void {
    const state = salaryState();
    if (state !== this.#shownState) this.#show(state);
    const left = salaryLeft();
    if (!left) return;
    const { getMoneyDesc, halfTimeAd, halfBtn } = this.#parts;
    getMoneyDesc.text = timeText(left);
    halfTimeAd.enabled = left >= MIN_HALVED_TIME;
    halfBtn.enabled = left >= MIN_HALVED_TIME;
  }

  #show(state: keyof typeof TITLES): void {
    const parts = this.#parts;
    this.#shownState = state;
    this.node.title = TITLES[state];
    this.node.cross.active = state === 'wait';
    parts.startBtns.active = state === 'start';
    parts.waitBtns.active = state === 'wait';
    parts.takeBtns.active = state === 'claim';
    const { startCountBtn, getBtn, adBtn, vipBtn, halfTimeAd, halfBtn } = parts;
    for (const button of [startCountBtn, getBtn, adBtn, vipBtn, halfTimeAd, halfBtn]) button.ignoreTapsFor(TAP_GUARD);
    parts.giftNode.y = state === 'claim' ? 40 : -10;
    parts.getMoneyDesc.text = state === 'start' ? '等待8小时后可领取' : '';
    this.#gains = salaryOf(ownPlace());
    for (const [at, cell] of [parts.gold, parts.diamond, parts.gem].entries()) cell.show(lookOf(this.#gains[at]));
  }

  /** Returns whether the salary is due. Closes the popup if the player has reached the daily limit. */
  #canClaim(): boolean {
    if (salaryLeft() !== 0) return false;
    if (!hasAllSalaries()) return true;
    tip('今日不能再领取了');
    this.node.close();
    return false;
  }

  #claim(salary: readonly FixedGain[], from: Node): void {
    if (this.#canClaim() && claimSalary(salary)) game.getGiftAct(salary, { from: from.toWorld() });
  }

  #claimDoubled(from: Node): void {
    this.#claim(this.#gains.map(doubled), from);
  }
}

/** Popup for the salary: gold, diamonds and gems every eight hours. A better place in the ranking earns more. */
export const getRankMoney: WindowKind = {
  bundles: ['shared'],
  make: () => new SalaryPopup().node,
};
