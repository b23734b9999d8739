/*
 * Runs the furnace page for two modes, reforging and recycling, which share one slot, one cost
 * label and one main button. The mode chosen in enter() decides which texts, pictures and extra
 * controls appear, and what runAction() does. The piece itself belongs to the forge object: the
 * page reads it afresh whenever it draws or acts, so update() has to be called after the slot
 * changes. Both actions change the records first and then play an animation, with `animating` set
 * until its final callback.
 */
import type { ListedPiece } from '../../contracts/battlePage.ts';
import { itemCount } from '../../core/bag.ts';
import { isGod, starDetail } from '../../core/cannonKinds.ts';
import { canPay } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { godTalentDesc } from '../../data/skillTexts.ts';
import type { Node } from '../../engine/node.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import type { Forge } from './forge.ts';
import { playRecycle, playReforge, startFireAnimation } from './forgeAnimations.ts';
import type { ForgeParts } from './forgeLayout.ts';
import { starsOf } from './forgePieces.ts';
import { ForgeSlot } from './forgeSlot.ts';
import { fragmentsFor, isUpgraded, recycle } from './recycling.ts';
import { reforge, reforgePrice } from './reforging.ts';

/** Texts and pictures of the two tabs that use the furnace. */
const MODES = {
  reforge: {
    title: '重铸后可随机重置星级炮种类',
    fire: 'orange',
    icon: 'item/1002',
    word: '需消耗',
    action: '开始重铸',
  },
  recycle: {
    title: '回收后可获得一定的炮台碎片',
    fire: 'green',
    icon: 'icon/fragment',
    word: '回收后可获得：',
    action: '立即回收',
  },
} as const;

/**
 * A talent value that decodes to 0 is described as 0.1, because `||` replaces the zero.
 */
const talentText = (piece: ListedPiece): string =>
  `天赋需要在强化页面镶嵌宝石碎片才能升级\n当前天赋：${godTalentDesc(decodeNum(starDetail(piece.record.d)!.tf) || 0.1)}`;

/** The furnace of the forge, which reforges or recycles a star cannon, depending on the tab. */
export class FurnacePage {
  readonly node: Node;
  readonly slotView: ForgeSlot;
  /** An animation is running; the piece must not be changed. */
  animating = false;
  readonly #parts: ForgeParts;
  readonly #forge: Forge;
  #mode: keyof typeof MODES = 'reforge';

  constructor(parts: ForgeParts, forge: Forge) {
    this.node = parts.furnaceNode;
    // The slot view moves and scales the same node that update() fills with the cannon's picture,
    // so both work on `paoNode`.
    this.slotView = new ForgeSlot(parts.paoNode, parts.emptyHint, forge);
    this.#parts = parts;
    this.#forge = forge;
    setUpPackButton(parts.reforgePack, 'reforgePack');
    parts.oddsBtn.tapped = () => Main.open('forgeOdds');
    watchRecords(
      this.node,
      () => `${PlayerInfo.userData.xiPaoTime}/${Global.xiPaoMaxTimes}`,
      (times) => {
        parts.timesLeft.text = `今日剩余次数：${times}`;
      },
    );
    // A change in the hammer count can make the price affordable or not while a cannon lies in the
    // slot, so the price is redrawn too.
    watchRecords(
      this.node,
      () => itemCount(ITEM.hammer),
      (count) => {
        parts.hammers.text = `剩余${count}个`;
        this.#showPrice();
      },
    );
    startFireAnimation(parts.fire);
  }

  enter(mode: keyof typeof MODES): void {
    // Must be set before #setActive(), which reads the mode to choose the visible controls.
    this.#mode = mode;
    this.#setActive(true);
    const { title, fire, icon, word, action } = MODES[mode];
    const parts = this.#parts;
    parts.title.text = title;
    parts.fire.picture = `forge/fire-${fire}`;
    parts.licks.picture = `forge/licks-${fire}`;
    parts.sign.picture = icon;
    parts.cost.icon = icon;
    parts.cost.prefix = word;
    parts.foot.main.text = action;
  }

  leave(): void {
    this.#setActive(false);
  }

  /**
   * The mode outlasts leave(), so visibility depends on `on` as well: entering with 'recycle'
   * hides the three reforging parts and shows the second foot button, while leaving hides all
   * four.
   */
  #setActive(on: boolean): void {
    const { oddsBtn, reforgeOffer, counts, foot } = this.#parts;
    this.node.active = on;
    for (const part of [oddsBtn, reforgeOffer, counts]) part.active = on && this.#mode === 'reforge';
    foot.hasSecond = on && this.#mode === 'recycle';
  }

  /** Shows the cannon in the slot and its price or yield. */
  update(): void {
    const { slot } = this.#forge;
    const { cost, paoNode, talent, talentNode } = this.#parts;
    cost.active = slot !== undefined;
    talentNode.active = slot !== undefined && isGod(slot.record.lv);
    // With an empty slot the cost and talent are already hidden, and there is no record to read
    // below.
    if (!slot) return;
    const { type, record } = slot;
    const d = starDetail(record.d)!;
    paoNode.show({ type, lv: record.lv, star: starsOf(record), strength: decodeNum(d.l), d });
    if (talentNode.active) talent.text = talentText(slot);
    this.#showPrice();
  }

  /** Shows the price of reforging, red if the player has too few hammers, or the yield of recycling. */
  #showPrice(): void {
    const { slot } = this.#forge;
    if (!slot) return;
    const { cost } = this.#parts;
    const reforges = this.#mode === 'reforge';
    const num = reforges ? reforgePrice(slot.record) : fragmentsFor(slot.record);
    cost.text = `x${num}`;
    // Recycling costs nothing, so its yield is never marked as unaffordable.
    cost.unaffordable = reforges && !canPay({ kind: 'item', id: ITEM.hammer, num });
  }

  /** Reforges or recycles the cannon in the slot. */
  runAction(): void {
    const { slot } = this.#forge;
    if (!slot) tip('请拖入星级炮');
    else if (this.#mode === 'reforge') this.#reforge(slot);
    else this.#confirmRecycling(slot);
  }

  #reforge(slot: ListedPiece): void {
    // On false, nothing here has changed yet: no sound, no lock, no animation.
    if (!reforge(slot)) return;
    GameAudio?.playEff('buy');
    this.animating = true;
    // Ends any drop or return movement still running on the piece, which would otherwise compete
    // with the animation.
    this.slotView.reset();
    // Drawing waits for this callback, so the old cannon stays visible during the first part of
    // the animation although the reforging is already done.
    const showResult = () => {
      GameAudio?.playEff('compose');
      this.update();
    };
    playReforge(this.#parts, showResult, () => {
      this.animating = false;
    });
  }

  /** Recycles the cannon, after a confirmation if the player has upgraded it. */
  #confirmRecycling(slot: ListedPiece): void {
    if (!isUpgraded(slot.record)) {
      this.#recycle(slot);
      return;
    }
    Main.open('yesOrNo', {
      title: '提示',
      text: '该炮台曾被强化过\n确认回收吗？',
      yes: '回收',
      // The slot may have changed while the popup was open.
      onYes: () => this.#forge.slot === slot && this.#forge.free && this.#recycle(slot),
    });
  }

  #recycle(slot: ListedPiece): void {
    const { crystals } = recycle([slot]);
    this.animating = true;
    this.slotView.reset();
    // The records are already changed at this point; the slot is emptied only at the end so that
    // the cannon remains visible while the animation plays.
    playRecycle(this.#parts, () => {
      this.animating = false;
      this.#forge.empty();
    });
    if (crystals) tip('该炮台的装备已返还');
  }
}
