import { decodeNum } from '../core/encoding.ts';
import { type FixedGain, withFixedGold } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { pageTip } from '../core/tip.ts';
import { vipGiftWaits } from '../core/vip.ts';
import { channel } from '../host/channel.ts';
import { settings } from '../settings.ts';
import { Global, Main, PlayerInfo, Store } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { Reward } from '../ui/itemCell.ts';
import { leadToStore } from '../ui/storeDoor.ts';
import { hex } from '../ui/style.ts';
import { showRedDot, watchRecords } from '../ui/watchRecords.ts';
import { VipBadge } from './vipBadge.ts';
import { nextNeed, vipTable } from './vipRules.ts';
import type { vipStrip } from './vipStrip.ts';
import { vipWindow } from './vipWindow.ts';

const TOP = 10;
const AMOUNT = hex(0xc4610a);

const paid = (): number => decodeNum(PlayerInfo.userData.vip.exp);

/** Keeps the VIP strip of the store up to date. */
export function keepVipStrip(parts: ReturnType<typeof vipStrip>['parts']): void {
  const { vipNode, vipBadge, vipLevel, vipNeed, vipBtn } = parts;
  watchRecords(
    vipNode,
    () => `${PlayerInfo.userData.vip.lv} ${paid()}`,
    () => {
      const { lv } = PlayerInfo.userData.vip;
      vipBadge.level = lv;
      vipLevel.text = `VIP${lv}`;
      vipNeed.text = lv < TOP && !Global.cantPay ? `再充${nextNeed() - paid()}元就升级` : '';
    },
  );
  showRedDot(vipBtn, () => vipGiftWaits());
  vipBtn.tapped = () => Main.open('vipDetails');
}

const giftOf = (level: number) => withFixedGold(vipTable()[level - 1].gift);

/** Formats an amount. From 10,000 on it is given in units of ten thousand (万). */
function amountOf({ num }: FixedGain): string {
  if (typeof num !== 'number') return NumMath.numToString(num);
  return num >= 10000 ? `${Math.floor(num / 10000)}万` : String(num);
}

const looked = (gain: FixedGain): Reward => ({ ...lookOf(gain), count: amountOf(gain), times: true });

function claim(level: number): void {
  if (!vipGiftWaits(level)) return;
  PlayerInfo.userData.vip.giftGeted.push(level);
  PlayerInfo.saveUserData('userData');
  const crest = new VipBadge(230);
  crest.level = level;
  Main.doGiftItem(giftOf(level), { title: `VIP${level}特权礼包`, prize: crest });
}

/** Returns what is missing for the next level, but doesn't mention money where nothing can be bought. */
function needText(level: number): string {
  const bright = (text: string) => `<color=${AMOUNT}>${text}</color>`;
  if (level >= TOP) return 'VIP等级已达到上限';
  if (Global.cantPay) return `当前等级${bright(`VIP${level}`)}`;
  return `再充值${bright(`${nextNeed() - paid()}元`)}升级到${bright(`VIP${level + 1}`)}`;
}

/** Creates the window with the privileges and gifts of each VIP level, and the progress to the next level. */
export function vipDetails(): GameWindow | undefined {
  const { node, parts } = vipWindow(!Global.cantPay, (channel.support && settings.support) || undefined);
  const { vip } = PlayerInfo.userData;
  const gifts = [parts.gift0, parts.gift1, parts.gift2, parts.gift3];
  let now = 0;

  const mark = () => {
    parts.levels.show(now, vip.lv);
    for (let level = 1; level <= TOP; level++) parts.levels.point(level, vipGiftWaits(level));
    parts.claimBtn.enabled = vipGiftWaits(now);
    parts.claimBtn.text = vip.giftGeted.includes(now) ? '已领取' : '领取';
  };
  const show = (level: number) => {
    now = level;
    const lines = vipTable()[level - 1].privileges.map((privilege) => `·${privilege}`);
    if (level > vip.lv) lines.push(`·开通VIP${level}立即获得VIP${level}专属礼包`);
    parts.privileges.text = lines.join('\n');
    parts.privilegeTitle.text = `VIP${level}专属特权`;
    parts.giftTitle.text = `VIP${level}特权礼包`;
    parts.crest.level = level;
    for (const [at, gain] of giftOf(level).entries()) gifts[at].show(looked(gain));
    mark();
  };
  const showProgress = () => {
    const before = vipTable()
      .slice(0, vip.lv)
      .reduce((sum, { need }) => sum + need, 0);
    const whole = before + paid();
    const goal = before + nextNeed();
    parts.badge.level = vip.lv;
    parts.progress.share = vip.lv < TOP ? whole / goal : 1;
    parts.progress.text = vip.lv < TOP ? `${whole}/${goal}` : String(whole);
    parts.need.text = needText(vip.lv);
  };

  show(Math.max(1, vip.lv));
  watchRecords(
    node,
    () => `${vip.lv} ${vip.exp} ${vip.giftGeted}`,
    () => {
      showProgress();
      mark();
    },
  );
  parts.levels.tapped = (level) => level !== now && show(level);
  parts.claimBtn.tapped = () => claim(now);
  parts.code.accepts = (text) => /^[A-Za-z0-9]*$/.test(text);
  parts.codeBtn.tapped = () => pageTip('礼包码错误');
  leadToStore(parts.payBtn, () => node.close(() => Store?.show('market')));
  return node;
}
