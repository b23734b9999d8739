import type { ForgeApi, ForgeTab, ListedPiece } from '../../contracts/battlePage.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownBestStage } from '../../core/features.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { flyFragments } from './forgeAnimations.ts';
import { arrangeForge, type ForgeParts, forgeLayout } from './forgeLayout.ts';
import { listOf } from './forgePieces.ts';
import { FurnacePage } from './furnacePage.ts';
import { TowerPage } from './towerPage.ts';

const TABS: readonly ForgeTab[] = ['reforge', 'recycle', 'towers'];
/**
 * Displayed stage number that opens the recycle and tower tabs. They are also open for players with a tower in the
 * merge grid.
 */
const UNLOCK_STAGE = 350;

const isLocked = (tab: ForgeTab): boolean =>
  tab !== 'reforge' && !Global.test && shownBestStage() < UNLOCK_STAGE && PlayerInfo.boxData.haveBoxType3.length === 0;

/**
 * The forge, where star cannons are reforged or recycled and towers are upgraded. A piece in the slot stays in its list
 * of the save.
 */
export class Forge implements ForgeApi {
  readonly node: Node;
  tab: ForgeTab = 'reforge';
  slot: ListedPiece | undefined;
  readonly #parts: ForgeParts;
  readonly #furnace: FurnacePage;
  readonly #towers: TowerPage;
  /** Number of fragments when last displayed. New fragments from recycling fly to the counter. */
  #fragments = Number.POSITIVE_INFINITY;
  /** Screen height, inset and grid position for which the parts were last arranged. */
  readonly #arrangedFor = { height: 0, topDis: 0, y: 0 };

  constructor() {
    const { node, parts } = forgeLayout();
    this.node = node;
    this.#parts = parts;
    this.#furnace = new FurnacePage(parts, this);
    this.#towers = new TowerPage(parts, this);
    parts.tabs.onChoose = (index) => {
      this.#chooseTab(TABS[index]);
      return false;
    };
    onTap(parts.closeBtn, () => game.closeForge());
    parts.foot.main.tapped = () => this.free && this.#page.runAction();
    parts.foot.second.tapped = () => this.free && Main.open('forgeBatch');
    this.#watchRecords();
    eachTick(node, () => this.#arrange());
  }

  #watchRecords(): void {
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
      () => isLocked('towers'),
      (locked) => {
        for (const index of [1, 2]) tabs.lock(index, locked);
      },
    );
    // Empty the slot if something else, such as batch recycling, has removed the piece from its list. Wait until the
    // furnace has finished its animation.
    watchRecords(
      node,
      () => !this.#furnace.animating && this.slot !== undefined && !listOf(this.slot).includes(this.slot.record),
      (gone) => {
        if (gone) this.empty();
      },
    );
    watchRecords(
      node,
      () => composeBoxs.isEmpty,
      () => this.#updateEmptyHint(),
    );
  }

  /** Rearranges the parts if the screen or the grid has changed, for example after a rotation. */
  #arrange(): void {
    const { width, height } = Main.node;
    const { topDis } = Global;
    const { y } = composeBoxs.node;
    const last = this.#arrangedFor;
    if (height === last.height && topDis === last.topDis && y === last.y) return;
    Object.assign(last, { height, topDis, y });
    arrangeForge(this.#parts, { width, height, top: topDis, bottom: 0 }, y);
  }

  /* Called by the battle page and the merge grid */

  get busy(): boolean {
    return this.#furnace.animating || this.#page.slotView.held;
  }

  /** No animation is running and the player isn't dragging a piece. */
  get free(): boolean {
    return !this.busy && !composeBoxs.selectBox;
  }

  get #page(): FurnacePage | TowerPage {
    return this.tab === 'towers' ? this.#towers : this.#furnace;
  }

  isOver(point: Point): boolean {
    return this.#page.slotView.isOver(point);
  }

  highlight(on: boolean): void {
    this.#page.slotView.highlight(on);
  }

  put({ type, record }: ListedPiece): void {
    if (this.busy) return;
    const previous = this.slot;
    this.slot = { type, record };
    GameAudio?.playEff('movePut');
    if (previous) composeBoxs.flyPieceBack(previous.record, this.#parts.furnaceNode.toWorld());
    else composeBoxs.redraw();
    this.#page.slotView.showPiece(true);
    this.#update();
  }

  takeOut(from: Point): void {
    const { slot } = this;
    this.empty();
    if (slot) composeBoxs.flyPieceBack(slot.record, from);
    this.#update();
  }

  enter(): void {
    this.#fragments = decodeNum(PlayerInfo.userData.suiPian);
    this.#openTab(this.tab);
    const { mainNode, footNode } = this.#parts;
    for (const part of [mainNode, footNode]) {
      part.opacity = 0;
      tween(part).to(0.2, { opacity: 255 }, 'quadOut').start();
    }
  }

  leave(): void {
    this.empty();
  }

  /* Tabs */

  #chooseTab(tab: ForgeTab): void {
    if (tab === this.tab || !this.free) return;
    if (isLocked(tab)) {
      tip(`该功能在达到${UNLOCK_STAGE}关后可用`);
      return;
    }
    GameAudio?.playEff('btn');
    this.#openTab(tab);
  }

  #openTab(tab: ForgeTab): void {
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
    this.#update();
  }

  /* The slot */

  empty(): void {
    if (!this.slot) return;
    this.slot = undefined;
    this.#page.slotView.showPiece(false);
    this.#update();
  }

  #update(): void {
    this.#updateEmptyHint();
    this.#page.update();
  }

  /** Shows a hint if the grid has no piece for this tab because all of them are on the battlefield. */
  #updateEmptyHint(): void {
    this.#parts.noPaoTip.active = !this.slot && composeBoxs.isEmpty;
  }
}

/** Opens the forge. It is part of the battle page, so there is no window to return. */
export function changePao(): GameWindow | undefined {
  game.openForge(() => new Forge());
  return undefined;
}
