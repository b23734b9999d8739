import type { ForgeApi, ForgeTab, ListedPiece } from '../../contracts/board.ts';
import { held } from '../../core/bag.ts';
import { canPay } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownStage } from '../../core/features.ts';
import { offerPack } from '../../core/giftPacks.ts';
import { isGod, starDetail } from '../../core/kinds.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { godTalentDesc } from '../../data/skillTexts.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { keepPackButton } from '../../ui/packButton.ts';
import { onTap } from '../../ui/tap.ts';
import { breathe, flyFragments, playRecycle, playReforge } from './forgeClip.ts';
import { arrangeForge, type ForgeParts, forgeLayout } from './forgeLayout.ts';
import { ForgeSlot } from './forgeSlot.ts';
import { listOf, starsOf } from './listed.ts';
import { fragmentsFor, isGrown, recycle } from './recycling.ts';
import { reforge, reforgePrice } from './reforging.ts';
import { TowerPage } from './towerPage.ts';

const TABS: readonly ForgeTab[] = ['reforge', 'recycle', 'towers'];
/** Shown stage that opens the other tabs; whoever has a tower needs no stage. */
const OPEN_FROM = 350;

/** The furnace at its two works. */
const WORKS = {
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

const isShut = (tab: ForgeTab): boolean =>
  tab !== 'reforge' && !Global.test && shownStage() < OPEN_FROM && PlayerInfo.boxData.haveBoxType3.length === 0;

/** Whoever has no tower, and far too few fragments for one, finds a pack of them. */
function offerTower(): void {
  const { userData, boxData } = PlayerInfo;
  const without = boxData.haveBoxType3.length === 0 && boxData.mapBox.every(({ type }) => type !== 3);
  if (without && shownStage() < 500 && decodeNum(userData.suiPian) < 300) offerPack('towerPack');
}

const talentText = (piece: ListedPiece): string =>
  `天赋需要在强化页面镶嵌宝石碎片才能升级\n当前天赋：${godTalentDesc(decodeNum(starDetail(piece.record.d)!.tf) || 0.1)}`;

/** Cannons are forged anew or melted down here, and towers grow. What lies in the slot stays in its list. */
export class ForgeRoom implements ForgeApi {
  readonly node: Node;
  tab: ForgeTab = 'reforge';
  slot: ListedPiece | undefined;
  readonly #parts: ForgeParts;
  readonly #furnace: ForgeSlot;
  readonly #towers: TowerPage;
  /** The furnace shows what it does. */
  #working = false;
  /** As last seen in the room: what comes on top flies to their counter. */
  #fragments = Number.POSITIVE_INFINITY;

  /** Screen and grid that the room was arranged for. */
  readonly #fitted = { height: 0, topDis: 0, y: 0 };

  constructor() {
    const { node, parts } = forgeLayout();
    this.node = node;
    this.#parts = parts;
    this.#furnace = new ForgeSlot(parts.paoNode, parts.emptyHint, this);
    this.#towers = new TowerPage(parts, this);
    keepPackButton(parts.reforgePack, 'reforgePack');
    keepPackButton(parts.towerPack, 'towerPack');
    parts.tabs.onChoose = (index) => {
      this.#choose(TABS[index]);
      return false;
    };
    onTap(parts.closeBtn, () => game.closeForge());
    parts.foot.main.tapped = () => this.#work();
    parts.foot.second.tapped = () => this.#free && Main.open('forgeBatch');
    parts.oddsBtn.tapped = () => Main.open('forgeOdds');
    parts.helpBtn.tapped = () => Main.open('towerHelp');
    parts.overviewBtn.tapped = () => Main.open('towerOverview');
    this.#followRecords();
    eachTick(node, () => this.#fit());
    breathe(parts.fire);
  }

  #followRecords(): void {
    const { node } = this;
    const { fragments, furnace, timesLeft, hammers, tabs } = this.#parts;
    follow(
      node,
      () => decodeNum(PlayerInfo.userData.suiPian),
      (amount) => {
        fragments.text = String(amount);
        if (this.tab === 'recycle' && amount > this.#fragments) flyFragments(furnace.toWorld(), fragments);
        this.#fragments = amount;
      },
    );
    follow(
      node,
      () => `${PlayerInfo.userData.xiPaoTime}/${Global.xiPaoMaxTimes}`,
      (times) => {
        timesLeft.text = `今日剩余次数：${times}`;
      },
    );
    follow(
      node,
      () => held(ITEM.hammer),
      (count) => {
        hammers.text = `剩余${count}个`;
        this.#showPrice();
      },
    );
    follow(
      node,
      () => isShut('towers'),
      (shut) => {
        for (const index of [1, 2]) tabs.lock(index, shut);
      },
    );
    // A batch may take it, or a larger field; a furnace at work first shows what it has made.
    follow(
      node,
      () => !this.#working && this.slot !== undefined && !listOf(this.slot).includes(this.slot.record),
      (gone) => {
        if (gone) this.#empty();
      },
    );
    follow(
      node,
      () => composeBoxs.isEmpty,
      () => this.#tellEmpty(),
    );
  }

  /** The screen may turn. */
  #fit(): void {
    const { width, height } = Main.node;
    const { topDis } = Global;
    const { y } = composeBoxs.node;
    const fitted = this.#fitted;
    if (height === fitted.height && topDis === fitted.topDis && y === fitted.y) return;
    Object.assign(fitted, { height, topDis, y });
    arrangeForge(this.#parts, { width, height, top: topDis, bottom: 0 }, y);
  }

  /* For page and grid */

  get busy(): boolean {
    return this.#working || this.#slot.held;
  }

  /** Nothing is going on, and no finger holds a piece. */
  get #free(): boolean {
    return !this.busy && !composeBoxs.selectBox;
  }

  get #slot(): ForgeSlot {
    return this.tab === 'towers' ? this.#towers.slot : this.#furnace;
  }

  isOver(at: Point): boolean {
    return this.#slot.isOver(at);
  }

  invite(on: boolean): void {
    this.#slot.invite(on);
  }

  put({ type, record }: ListedPiece): void {
    if (this.busy) return;
    const former = this.slot;
    this.slot = { type, record };
    GameAudio?.playEff('movePut');
    if (former) composeBoxs.welcomeBack(former.record, this.#parts.furnaceNode.toWorld());
    else composeBoxs.redraw();
    this.#slot.fill(true);
    this.show();
  }

  takeOut(from: Point): void {
    const { slot } = this;
    this.#empty();
    if (slot) composeBoxs.welcomeBack(slot.record, from);
    this.show();
  }

  enter(): void {
    this.#fragments = decodeNum(PlayerInfo.userData.suiPian);
    this.#turn(this.tab);
    const { room, footNode } = this.#parts;
    for (const part of [room, footNode]) {
      part.opacity = 0;
      tween(part).to(0.2, { opacity: 255 }, 'quadOut').start();
    }
  }

  leave(): void {
    this.#empty();
  }

  /* Tabs */

  #choose(tab: ForgeTab): void {
    if (tab === this.tab || !this.#free) return;
    if (isShut(tab)) {
      tip(`该功能在达到${OPEN_FROM}关后可用`);
      return;
    }
    GameAudio?.playEff('btn');
    this.#turn(tab);
  }

  #turn(tab: ForgeTab): void {
    this.#empty();
    this.tab = tab;
    const parts = this.#parts;
    const towers = tab === 'towers';
    parts.tabs.mark(TABS.indexOf(tab));
    parts.furnaceNode.active = !towers;
    parts.towerNode.active = towers;
    parts.oddsBtn.active = tab === 'reforge';
    parts.reforgeOffer.active = tab === 'reforge';
    parts.towerOffer.active = towers;
    if (towers) offerTower();
    parts.helpBtn.active = towers;
    parts.overviewBtn.active = towers;
    parts.counts.active = tab === 'reforge';
    parts.progressNode.active = towers;
    parts.foot.paired = tab === 'recycle';
    parts.foot.main.enabled = true;
    if (tab !== 'towers') this.#light(tab);
    const page = towers ? parts.towerNode : parts.furnaceNode;
    page.opacity = 0;
    tween(page).to(0.15, { opacity: 255 }).start();
    composeBoxs.showLists();
    this.show();
  }

  #light(tab: keyof typeof WORKS): void {
    const { title, fire, icon, word, action } = WORKS[tab];
    const parts = this.#parts;
    parts.title.text = title;
    parts.fire.picture = `forge/fire-${fire}`;
    parts.licks.picture = `forge/licks-${fire}`;
    parts.sign.picture = icon;
    parts.cost.icon = icon;
    parts.cost.word = word;
    parts.foot.main.text = action;
  }

  /* The slot */

  #empty(): void {
    if (!this.slot) return;
    this.slot = undefined;
    this.#slot.fill(false);
    this.show();
  }

  /** Shows the piece of the slot, and what its work costs or brings. */
  show(): void {
    const { slot, tab } = this;
    const parts = this.#parts;
    this.#tellEmpty();
    parts.cost.active = slot !== undefined && tab !== 'towers';
    parts.talentNode.active = tab === 'reforge' && slot !== undefined && isGod(slot.record.lv);
    if (tab === 'towers') this.#towers.show();
    else if (slot) this.#showCannon(slot);
  }

  /** All that the tab could take stands on the field. */
  #tellEmpty(): void {
    this.#parts.noPaoTip.active = !this.slot && composeBoxs.isEmpty;
  }

  #showCannon(slot: ListedPiece): void {
    const { type, record } = slot;
    const { paoNode, talent } = this.#parts;
    const d = starDetail(record.d)!;
    paoNode.show({ type, lv: record.lv, star: starsOf(record), strength: decodeNum(d.l), d });
    if (isGod(record.lv)) talent.text = talentText(slot);
    this.#showPrice();
  }

  /** What the work costs, red when there are too few hammers, or what it brings. */
  #showPrice(): void {
    const { slot, tab } = this;
    if (!slot || tab === 'towers') return;
    const { cost } = this.#parts;
    const num = tab === 'reforge' ? reforgePrice(slot.record) : fragmentsFor(slot.record);
    cost.text = `x${num}`;
    cost.short = tab === 'reforge' && !canPay({ kind: 'item', id: ITEM.hammer, num });
  }

  /* Works */

  #work(): void {
    if (!this.#free) return;
    const { slot, tab } = this;
    if (tab === 'towers') this.#towers.work();
    else if (!slot) tip('请拖入星级炮');
    else if (tab === 'reforge') this.#reforge(slot);
    else this.#askToRecycle(slot);
  }

  #reforge(slot: ListedPiece): void {
    if (!reforge(slot)) return;
    GameAudio?.playEff('buy');
    this.#working = true;
    this.#furnace.rest();
    const changed = () => {
      GameAudio?.playEff('compose');
      this.show();
    };
    playReforge(this.#parts, changed, () => {
      this.#working = false;
    });
  }

  #askToRecycle(slot: ListedPiece): void {
    const go = () => this.slot === slot && this.#free && this.#recycle(slot);
    if (isGrown(slot.record))
      Main.open('yesOrNo', { title: '提示', text: '该炮台曾被强化过\n确认回收吗？', yes: '回收', onYes: go });
    else go();
  }

  #recycle(slot: ListedPiece): void {
    this.slot = undefined;
    const { crystals } = recycle([slot]);
    this.#working = true;
    this.#furnace.rest();
    playRecycle(this.#parts, () => {
      this.#working = false;
      this.#furnace.fill(false);
      this.show();
    });
    if (crystals) tip('该炮台的装备已返还');
  }
}

/** The forge room takes the place of the field. */
export function changePao(): GameWindow | undefined {
  game.openForge(() => new ForgeRoom());
  return undefined;
}
