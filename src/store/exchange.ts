import { cannonId } from '../core/cannonKinds.ts';
import { getStarPaoResult, randomCannonType } from '../core/cannonRules.ts';
import { random } from '../core/chance.ts';
import { checkConnect } from '../core/connection.ts';
import { type Cost, canPay, spend } from '../core/costs.ts';
import { decodeTagNum } from '../core/encoding.ts';
import { lockedReason } from '../core/features.ts';
import type { Gain } from '../core/gains.ts';
import { tip } from '../core/tip.ts';
import type { ExchangeOffer } from '../data/exchange.ts';
import { ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import { fragmentOf } from '../data/matchSkills.ts';
import { GameAudio, Main, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { CellContent } from '../ui/itemCell.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import type { ExchangeRow } from './exchangeRow.ts';
import { fragmentChoiceLayout } from './fragmentChoiceLayout.ts';
import { TOO_FEW_POINTS } from './refusals.ts';

const itemGain = (id: number): Gain => ({ kind: 'item', id, num: 1 });
const costOf = ({ cost }: ExchangeOffer): Cost => ({ kind: 'item', id: ITEM.points, num: cost });

/** Returns a random star cannon with up to `maxStars` stars. */
function starCannon(maxStars: number): Gain {
  const type = randomCannonType();
  const id = cannonId(type, getStarPaoResult(type));
  return { kind: 'cannon', id, num: 1, star: 1 + Math.floor(maxStars * random()) };
}

function gainsOf(gives: ExchangeOffer['gives'], chosen: number): readonly Gain[] {
  if ('goods' in gives) return gives.goods;
  return ['stars' in gives ? starCannon(gives.stars) : itemGain(chosen)];
}

/** Returns why an offer is still closed: the player couldn't use any of its goods. */
const offerLockedReason = ({ gives }: ExchangeOffer): string | undefined => {
  if ('stars' in gives) return undefined;
  return lockedReason('goods' in gives ? gives.goods : gives.choice.map(itemGain));
};

/** Pays with points and grants the goods. `chosen` is the fragment's id if the offer has several to choose from. */
export function exchange(offer: ExchangeOffer, chosen = 0): void {
  if (checkConnect(true)) return;
  const reason = offerLockedReason(offer) ?? (chosen ? fragmentUselessReason(chosen) : undefined);
  if (reason) {
    tip(reason);
    return;
  }
  if (!spend(costOf(offer))) {
    GameAudio?.playEff('refused');
    tip(TOO_FEW_POINTS);
    return;
  }
  const { gives, name } = offer;
  const { jifenXG } = PlayerInfo.userData;
  jifenXG[name] = (jifenXG[name] ?? 0) + 1;
  GameAudio?.playEff('buy');
  Main.doGiftItem(gainsOf(gives, chosen), { title: '兑换成功！' });
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
}

/* Match fragments */

const isSkill = (id: number): boolean => id < 9000;
const fragmentLook = (id: number): CellContent => ({
  picture: lookOf(itemGain(id)).picture,
  grade: isSkill(id) ? 1 : 0,
});

/** Returns how many pieces of a match fragment the player owns and needs, and whether they already own the whole. */
function fragmentState(id: number) {
  const { skillHave, skillSuip, bdHave, bdSuip } = PlayerInfo.userData.pvpData;
  const [have, owned] = isSkill(id) ? [skillHave, skillSuip] : [bdHave, bdSuip];
  const key = id % 1000;
  const { name, fragments: need = 0 } = fragmentOf(id)!;
  return { name, need, owned: decodeTagNum(owned[key]), isOwned: have.includes(key) };
}

/** Returns why the player doesn't need this fragment, or undefined if they do. */
function fragmentUselessReason(id: number): string | undefined {
  const { isOwned, owned, need } = fragmentState(id);
  if (isOwned) return '您已拥有该技能';
  return owned >= need ? '您的碎片已经足够合成' : undefined;
}

/** Creates the popup for choosing a fragment to exchange. It stays open, so that the player can exchange again. */
export function fragmentChoice(offer: ExchangeOffer, ids: readonly number[]): GameWindow | undefined {
  const { node, parts } = fragmentChoiceLayout(offer.title);
  const { candidates, okBtn, about } = parts;
  let chosen: number | undefined;
  const show = () => {
    okBtn.showPrice('point', `${offer.cost} 兑换`, !canPay(costOf(offer)));
    if (chosen === undefined) return;
    const { name, isOwned, owned, need } = fragmentState(chosen);
    about.text = isOwned ? `${name} · 已拥有` : `${name} · 碎片${owned}/${need}`;
  };
  candidates.show(
    ids.map((id) => ({ name: fragmentState(id).name, picture: fragmentLook(id).picture! })),
    isSkill(ids[0]) ? 1 : 0,
  );
  candidates.tapped = (index) => {
    if (chosen === ids[index]) return Main.open('itemDetailsNode', chosen);
    chosen = ids[index];
    candidates.chosen = index;
    show();
  };
  okBtn.tapped = () => {
    if (chosen === undefined) tip('请点击选择兑换目标');
    else exchange(offer, chosen);
  };
  watchRecords(node, () => PlayerInfo.revision, show);
  return node;
}

/* Rows of the welfare page */

const goodsLook = (gain: Gain): CellContent => ({ ...lookOf(gain), times: gain.kind !== 'gold' });

/** Shows an offer in a row. Call it again when something has changed that the offer depends on. */
export function fillRow(row: ExchangeRow, offer: ExchangeOffer): void {
  const { title, cost, gives } = offer;
  const lockedText = offerLockedReason(offer);
  if ('choice' in gives) {
    row.show(title, gives.choice.map(fragmentLook), '任选1个碎片');
    row.button.showPrice(lockedText ? 'unavailable' : 'choice', lockedText ?? '前往挑选');
    row.button.tapped = () => (lockedText ? tip(lockedText) : Main.open('fragmentChoice', offer, gives.choice));
    row.goodsTapped = (index) => Main.open('itemDetailsNode', gives.choice[index]);
    return;
  }
  if (lockedText) row.button.showPrice('unavailable', lockedText);
  else row.button.showPrice('point', String(cost), !canPay(costOf(offer)));
  row.button.tapped = () => exchange(offer);
  if ('stars' in gives) {
    row.show(title, [{ picture: 'ui/cannon-any', grade: 2 }], `随机星级炮，1~${gives.stars}星`);
    return;
  }
  row.show(title, gives.goods.map(goodsLook));
  row.goodsTapped = (index) => {
    const gain = gives.goods[index];
    if (gain.kind === 'item' && gain.id in itemConfig) Main.open('itemDetailsNode', gain.id);
  };
}
