import type { ForgeApi, ForgeTab, ListedPiece } from '../../contracts/board.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownStage } from '../../core/features.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { flyFragments } from './forgeClip.ts';
import { arrangeForge, type ForgeParts, forgeLayout } from './forgeLayout.ts';
import { FurnacePage } from './furnacePage.ts';
import { listOf } from './listed.ts';
import { TowerPage } from './towerPage.ts';

const TABS: readonly ForgeTab[] = ['reforge', 'recycle', 'towers'];
/** Shown stage that opens the other tabs; whoever has a tower needs no stage. */
const OPEN_FROM = 350;

const isShut = (tab: ForgeTab): boolean =>
  tab !== 'reforge' && !Global.test && shownStage() < OPEN_FROM && PlayerInfo.boxData.haveBoxType3.length === 0;

/** Cannons are forged anew or melted down here, and towers grow. What lies in the slot stays in its list. */
export class ForgeRoom implements ForgeApi {
  readonly node: Node;
  tab: ForgeTab = 'reforge';
  slot: ListedPiece | undefined;
  readonly #parts: ForgeParts;
  readonly #furnace: FurnacePage;
  readonly #towers: TowerPage;
  /** As last seen in the room: what comes on top flies to their counter. */
  #fragments = Number.POSITIVE_INFINITY;

  /** Screen and grid that the room was arranged for. */
  readonly #fitted = { height: 0, topDis: 0, y: 0 };

  constructor() {
    const { node, parts } = forgeLayout();
    this.node = node;
    this.#parts = parts;
    this.#furnace = new FurnacePage(parts, this);
    this.#towers = new TowerPage(parts, this);
    parts.tabs.onChoose = (index) => {
      this.#choose(TABS[index]);
      return false;
    };
    onTap(parts.closeBtn, () => game.closeForge());
    parts.foot.main.tapped = () => this.free && this.#page.work();
    parts.foot.second.tapped = () => this.free && Main.open('forgeBatch');
    this.#followRecords();
    eachTick(node, () => this.#fit());
  }

  #followRecords(): void {
    const { node } = this;
    const { fragments, furnace, tabs } = this.#parts;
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
      () => isShut('towers'),
      (shut) => {
        for (const index of [1, 2]) tabs.lock(index, shut);
      },
    );
    // A batch may take it, or a larger field; a furnace at work first shows what it has made.
    follow(
      node,
      () => !this.#furnace.working && this.slot !== undefined && !listOf(this.slot).includes(this.slot.record),
      (gone) => {
        if (gone) this.empty();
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
    return this.#furnace.working || this.#page.slot.held;
  }

  /** Nothing is going on, and no finger holds a piece. */
  get free(): boolean {
    return !this.busy && !composeBoxs.selectBox;
  }

  get #page(): FurnacePage | TowerPage {
    return this.tab === 'towers' ? this.#towers : this.#furnace;
  }

  isOver(at: Point): boolean {
    return this.#page.slot.isOver(at);
  }

  invite(on: boolean): void {
    this.#page.slot.invite(on);
  }

  put({ type, record }: ListedPiece): void {
    if (this.busy) return;
    const former = this.slot;
    this.slot = { type, record };
    GameAudio?.playEff('movePut');
    if (former) composeBoxs.welcomeBack(former.record, this.#parts.furnaceNode.toWorld());
    else composeBoxs.redraw();
    this.#page.slot.fill(true);
    this.#show();
  }

  takeOut(from: Point): void {
    const { slot } = this;
    this.empty();
    if (slot) composeBoxs.welcomeBack(slot.record, from);
    this.#show();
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
    this.empty();
  }

  /* Tabs */

  #choose(tab: ForgeTab): void {
    if (tab === this.tab || !this.free) return;
    if (isShut(tab)) {
      tip(`该功能在达到${OPEN_FROM}关后可用`);
      return;
    }
    GameAudio?.playEff('btn');
    this.#turn(tab);
  }

  #turn(tab: ForgeTab): void {
    this.empty();
    this.#page.leave();
    this.tab = tab;
    const { tabs, foot } = this.#parts;
    tabs.mark(TABS.indexOf(tab));
    foot.main.enabled = true;
    if (tab === 'towers') this.#towers.enter();
    else this.#furnace.enter(tab);
    const { node } = this.#page;
    node.opacity = 0;
    tween(node).to(0.15, { opacity: 255 }).start();
    composeBoxs.showLists();
    this.#show();
  }

  /* The slot */

  empty(): void {
    if (!this.slot) return;
    this.slot = undefined;
    this.#page.slot.fill(false);
    this.#show();
  }

  #show(): void {
    this.#tellEmpty();
    this.#page.show();
  }

  /** All that the tab could take stands on the field. */
  #tellEmpty(): void {
    this.#parts.noPaoTip.active = !this.slot && composeBoxs.isEmpty;
  }
}

/** The forge room takes the place of the field. */
export function changePao(): GameWindow | undefined {
  game.openForge(() => new ForgeRoom());
  return undefined;
}
