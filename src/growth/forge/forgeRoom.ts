import type { ForgeApi, ForgeTab, ListedPiece } from '../../contracts/board.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownStage } from '../../core/features.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { flyFragments } from './forgeClip.ts';
import { arrangeForge, type ForgeParts, forgeLayout } from './forgeLayout.ts';
import { FurnacePage } from './furnacePage.ts';
import { listOf } from './listed.ts';
import { TowerPage } from './towerPage.ts';

const TABS: readonly ForgeTab[] = ['reforge', 'recycle', 'towers'];
/**
 * Displayed stage number that opens the recycle and tower tabs. They are also open for players with a tower in the
 * merge grid.
 */
const OPEN_FROM = 350;

const isShut = (tab: ForgeTab): boolean =>
  tab !== 'reforge' && !Global.test && shownStage() < OPEN_FROM && PlayerInfo.boxData.haveBoxType3.length === 0;

/**
 * The forge, where star cannons are reforged or recycled and towers are upgraded. A piece in the slot stays in its list
 * of the save.
 */
export class ForgeRoom implements ForgeApi {
  readonly node: Node;
  tab: ForgeTab = 'reforge';
  slot: ListedPiece | undefined;
  readonly #parts: ForgeParts;
  readonly #furnace: FurnacePage;
  readonly #towers: TowerPage;
  /** Number of fragments when last displayed. New fragments from recycling fly to the counter. */
  #fragments = Number.POSITIVE_INFINITY;

  /** Screen height, inset and grid position for which the parts were last arranged. */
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
    watchRecords(
      node,
      () => decodeNum(PlayerInfo.userData.suiPian),
      (amount) => {
        fragments.text = String(amount);
        if (this.tab === 'recycle' && amount > this.#fragments) flyFragments(furnace.toWorld(), fragments);
        this.#fragments = amount;
      },
    );
    watchRecords(
      node,
      () => isShut('towers'),
      (shut) => {
        for (const index of [1, 2]) tabs.lock(index, shut);
      },
    );
    // Empty the slot if something else, such as batch recycling, has removed the piece from its list. Wait until the
    // furnace has finished its animation.
    watchRecords(
      node,
      () => !this.#furnace.working && this.slot !== undefined && !listOf(this.slot).includes(this.slot.record),
      (gone) => {
        if (gone) this.empty();
      },
    );
    watchRecords(
      node,
      () => composeBoxs.isEmpty,
      () => this.#tellEmpty(),
    );
  }

  /** Rearranges the parts if the screen or the grid has changed, for example after a rotation. */
  #fit(): void {
    const { width, height } = Main.node;
    const { topDis } = Global;
    const { y } = composeBoxs.node;
    const fitted = this.#fitted;
    if (height === fitted.height && topDis === fitted.topDis && y === fitted.y) return;
    Object.assign(fitted, { height, topDis, y });
    arrangeForge(this.#parts, { width, height, top: topDis, bottom: 0 }, y);
  }

  /* Called by the battle page and the merge grid */

  get busy(): boolean {
    return this.#furnace.working || this.#page.slot.held;
  }

  /** No animation is running and the player isn't dragging a piece. */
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

  /** Shows a hint if the grid has no piece for this tab because all of them are on the battlefield. */
  #tellEmpty(): void {
    this.#parts.noPaoTip.active = !this.slot && composeBoxs.isEmpty;
  }
}

/** Opens the forge. It is part of the battle page, so there is no window to return. */
export function changePao(): GameWindow | undefined {
  game.openForge(() => new ForgeRoom());
  return undefined;
}
