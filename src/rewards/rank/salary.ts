import type { WindowKind } from '../../contracts/windows.ts';
import { spend } from '../../core/costs.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { now } from '../../core/now.ts';
import { NumMath } from '../../core/numMath.ts';
import { SALARY_WORK, salaryLeft } from '../../core/salary.ts';
import { changeTime } from '../../core/time.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { Global, Guide, game, PlayerInfo } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { watchVideo } from '../../ui/video.ts';
import { placeOf } from './ranks.ts';
import { salaryLayout } from './salaryLayout.ts';

const CLAIMS_A_DAY = 12;
const DOUBLE_VIP = 5;
/** What can be halved, in ms, and for how many diamonds. */
const HALVING = { least: 3 * 60 * 60 * 1000, price: 100 };

/** Everybody from place 51 on earns the same; the first twice as much. */
const shareOf = (place: number): number => Math.max(50, 101 - place);

/** A bonus of 15 % on 20 is 3, whatever floating point makes of it. */
const whole = (value: number): number => Math.floor(value + 1e-6);

export function salaryOf(place: number): [gold: Gain, diamond: Gain, gem: Gain] {
  const { searchGold, searchDiamond, searchCrystal } = Global.stoneBuff;
  const base = Global.xjygame ? 12 : 20;
  const share = shareOf(place);
  return [
    { kind: 'gold', num: NumMath.multi(getStoreMoneyBaseNum(), share * (1 + searchGold)) },
    { kind: 'diamond', num: whole(base * (1 + searchDiamond)) },
    { kind: 'gem', num: whole(base * share * (1 + searchCrystal)) },
  ];
}

/** `left` ms from now it is ready. */
function work(left = SALARY_WORK): void {
  PlayerInfo.userData.rankMoneyTime = now() - SALARY_WORK + left;
  PlayerInfo.saveUserData('userData');
}

/** False when the day has brought enough. */
function mayClaim(): boolean {
  const may = decodeNum(PlayerInfo.userData.rkmn) < CLAIMS_A_DAY;
  if (!may) tip('今日不能再领取了');
  return may;
}

function claim(gains: readonly Gain[], from: Node): void {
  const { userData } = PlayerInfo;
  userData.rkmn = encodeNum(decodeNum(userData.rkmn) + 1);
  grant(gains);
  Global.addQuestNum('rankGetMoneyNum');
  game.getGiftAct(gains, { from: from.toWorld() });
  work();
}

/** Pays first: a wait that can't be shortened costs nothing. */
function halve(pay = () => true): void {
  const left = salaryLeft() ?? 0;
  if (left < HALVING.least) tip('减半失败，请尝试重新登录');
  else if (!pay()) tip('钻石不足！');
  else {
    work(Math.floor(left / 2));
    tip('时间减半成功！');
  }
}

function timeText(ms: number): string {
  const { h, m, s } = changeTime(ms / 1000);
  return `剩余${h > 0 ? `${h}小时` : ''}${m > 0 ? `${m}分` : ''}${String(s).padStart(2, '0')}秒`;
}

const double = (gain: Gain): Gain =>
  gain.kind === 'gold' ? { ...gain, num: NumMath.multi(gain.num, 2) } : { ...gain, num: 2 * gain.num };

/** What has just appeared under a finger isn't meant by a second tap, in seconds. */
const HASTE = 0.5;

const TITLES = { start: '赚取排名俸禄', wait: '等待中...', take: '领取排名俸禄' };

/** Gold, diamonds and crystals every eight hours: the more, the better the player's place in the ranking. */
export const getRankMoney: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = salaryLayout();
    const { vip, bestStage } = PlayerInfo.userData;
    const { payGame } = Global;
    const grand = payGame && vip.lv >= DOUBLE_VIP;
    let shown = '';
    let gains: readonly Gain[] = [];
    const buttons = [parts.startCountBtn, parts.getBtn, parts.adBtn, parts.vipBtn, parts.halfTimeAd, parts.halfBtn];

    const show = (state: keyof typeof TITLES) => {
      shown = state;
      node.title = TITLES[state];
      node.cross.active = state === 'wait';
      parts.startBtns.active = state === 'start';
      parts.waitBtns.active = state === 'wait';
      parts.takeBtns.active = state === 'take';
      for (const button of buttons) button.rest(HASTE);
      parts.giftNode.y = state === 'take' ? 40 : -10;
      parts.getMoneyDesc.text = state === 'start' ? '等待8小时后可领取' : '';
      gains = salaryOf(placeOf(bestStage + 1));
      for (const [at, cell] of [parts.gold, parts.diamond, parts.gem].entries()) cell.show(lookOf(gains[at]));
    };
    const refresh = () => {
      const left = salaryLeft();
      const state = left === undefined ? 'start' : left > 0 ? 'wait' : 'take';
      if (state !== shown) show(state);
      if (!left) return;
      parts.getMoneyDesc.text = timeText(left);
      parts.halfTimeAd.enabled = left >= HALVING.least;
      parts.halfBtn.enabled = left >= HALVING.least;
    };
    refresh();
    eachTick(node, refresh);

    const ready = (): boolean => {
      if (salaryLeft() !== 0) return false;
      const may = mayClaim();
      if (!may) node.close();
      return may;
    };
    const take = (from: Node, times = gains) => {
      if (ready()) claim(times, from);
    };
    parts.startCountBtn.tapped = () => {
      work();
      if (Guide?.lesson === 'rank') node.close();
    };
    parts.getBtn.tapped = () => take(parts.getBtn);
    const twice = (from: Node) => take(from, gains.map(double));
    parts.adBtn.tapped = () => {
      if (ready()) watchVideo(() => twice(parts.adBtn));
    };
    parts.vipBtn.tapped = () => (grand ? twice(parts.vipBtn) : tip(`VIP等级${DOUBLE_VIP}以上才可领取`));
    parts.halfTimeAd.sellForVideo(() => halve(), { unfinished: '看完视频才能生效' });
    parts.halfBtn.tapped = () => {
      parts.halfBtn.rest(HASTE);
      halve(() => spend({ kind: 'diamond', num: HALVING.price }));
    };

    parts.adGameBtns.active = parts.halfTimeAd.active = !payGame;
    parts.payGameBtns.active = parts.halfTimePay.active = payGame;
    parts.getBtn.active = !grand;
    if (grand) parts.payGameBtns.x = 0;
    return node;
  },
};
