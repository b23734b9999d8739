import { decodeNum } from '../core/encoding.ts';
import { type FixedGain, withFixedGold } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { pageTip } from '../core/tip.ts';
import { hasVipGift } from '../core/vip.ts';
import { channel } from '../host/channel.ts';
import { settings } from '../settings.ts';
import { Global, Main, PlayerInfo, Store } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { CellContent } from '../ui/itemCell.ts';
import { setUpStoreButton } from '../ui/storeButton.ts';
import { hex } from '../ui/style.ts';
import { bindRedDot, watchRecords } from '../ui/watchRecords.ts';
import { VipBadge } from './vipBadge.ts';
import { vipLayout } from './vipLayout.ts';
import { paymentForNextLevel, vipTable } from './vipRules.ts';
import type { vipStripLayout } from './vipStripLayout.ts';

const MAX_LEVEL = 10;
const AMOUNT_COLOUR = hex(0xc4610a);

/** Returns the payments in yuan since the last level. */
const paid = (): number => decodeNum(PlayerInfo.userData.vip.exp);

/** Keeps the VIP strip of the store up to date. */
export function updateVipStrip(parts: ReturnType<typeof vipStripLayout>['parts']): void {
  const { vipNode, vipBadge, vipLevel, vipNeed, vipBtn } = parts;
  watchRecords(
    vipNode,
    () => `${PlayerInfo.userData.vip.lv} ${paid()}`,
    () => {
      const { lv } = PlayerInfo.userData.vip;
      vipBadge.level = lv;
      vipLevel.text = `VIP${lv}`;
      vipNeed.text = lv < MAX_LEVEL && !Global.cantPay ? `再充${paymentForNextLevel() - paid()}元就升级` : '';
    },
  );
  bindRedDot(vipBtn, () => hasVipGift());
  vipBtn.tapped = () => Main.open('vipDetails');
}

const giftOf = (level: number) => withFixedGold(vipTable()[level - 1].gift);

/** Formats an amount. From 10,000 on it is given in units of ten thousand (万). */
function amountOf({ num }: FixedGain): string {
  if (typeof num !== 'number') return NumMath.numToString(num);
  return num >= 10000 ? `${Math.floor(num / 10000)}万` : String(num);
}

const giftLook = (gain: FixedGain): CellContent => ({ ...lookOf(gain), count: amountOf(gain), times: true });

function claim(level: number): void {
  if (!hasVipGift(level)) return;
  PlayerInfo.userData.vip.giftGeted.push(level);
  PlayerInfo.saveUserData('userData');
  const crest = new VipBadge(230);
  crest.level = level;
  Main.doGiftItem(giftOf(level), { title: `VIP${level}特权礼包`, prize: crest });
}

/** Returns what is missing for the next level, but doesn't mention money where nothing can be bought. */
function needText(level: number): string {
  const highlight = (text: string) => `<color=${AMOUNT_COLOUR}>${text}</color>`;
  if (level >= MAX_LEVEL) return 'VIP等级已达到上限';
  if (Global.cantPay) return `当前等级${highlight(`VIP${level}`)}`;
  return `再充值${highlight(`${paymentForNextLevel() - paid()}元`)}升级到${highlight(`VIP${level + 1}`)}`;
}

/** Creates the window with the privileges and gifts of each VIP level, and the progress to the next level. */
export function vipDetails(): GameWindow | undefined {
  const { node, parts } = vipLayout(!Global.cantPay, (channel.showsSupportContact && settings.support) || undefined);
  const { vip } = PlayerInfo.userData;
  const gifts = [parts.gift0, parts.gift1, parts.gift2, parts.gift3];
  let selected = 0;

  const showClaimable = () => {
    parts.levels.show(selected, vip.lv);
    for (let level = 1; level <= MAX_LEVEL; level++) parts.levels.showRedDot(level, hasVipGift(level));
    parts.claimBtn.enabled = hasVipGift(selected);
    parts.claimBtn.text = vip.giftGeted.includes(selected) ? '已领取' : '领取';
  };
  const selectLevel = (level: number) => {
    selected = level;
    const lines = vipTable()[level - 1].privileges.map((privilege) => `·${privilege}`);
    if (level > vip.lv) lines.push(`·开通VIP${level}立即获得VIP${level}专属礼包`);
    parts.privileges.text = lines.join('\n');
    parts.privilegeTitle.text = `VIP${level}专属特权`;
    parts.giftTitle.text = `VIP${level}特权礼包`;
    parts.crest.level = level;
    for (const [at, gain] of giftOf(level).entries()) gifts[at].show(giftLook(gain));
    showClaimable();
  };
  const showProgress = () => {
    const paidBefore = vipTable()
      .slice(0, vip.lv)
      .reduce((sum, { need }) => sum + need, 0);
    const total = paidBefore + paid();
    const goal = paidBefore + paymentForNextLevel();
    parts.badge.level = vip.lv;
    parts.progress.share = vip.lv < MAX_LEVEL ? total / goal : 1;
    parts.progress.text = vip.lv < MAX_LEVEL ? `${total}/${goal}` : String(total);
    parts.need.text = needText(vip.lv);
  };

  selectLevel(Math.max(1, vip.lv));
  watchRecords(
    node,
    () => `${vip.lv} ${vip.exp} ${vip.giftGeted}`,
    () => {
      showProgress();
      showClaimable();
    },
  );
  parts.levels.tapped = (level) => level !== selected && selectLevel(level);
  parts.claimBtn.tapped = () => claim(selected);
  parts.code.accepts = (text) => /^[A-Za-z0-9]*$/.test(text);
  parts.codeBtn.tapped = () => pageTip('礼包码错误');
  setUpStoreButton(parts.payBtn, () => node.close(() => Store?.show('market')));
  return node;
}
