import type { StoreApi, StoreTab } from '../contracts/store.ts';
import { itemCount } from '../core/bag.ts';
import { isOpen, shownBestStage } from '../core/features.ts';
import { playerName } from '../core/playerName.ts';
import { resManager } from '../core/resManager.ts';
import { isVipShown } from '../core/vip.ts';
import { ITEM } from '../data/itemIds.ts';
import { PAGE } from '../data/pages.ts';
import { Component } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { ScrollList } from '../engine/scroll.ts';
import type { Stage } from '../engine/stage.ts';
import { tween } from '../engine/tween.ts';
import { channel } from '../host/channel.ts';
import { openCustomerService } from '../host/pageCalls.ts';
import { bottom, Main, PlayerInfo, publish } from '../singletons.ts';
import { screenAreaOf } from '../ui/fullScreenWindow.ts';
import { loadingIndicator } from '../ui/loadingIndicator.ts';
import { lockedPage } from '../ui/lockedPage.ts';
import { Sections } from '../ui/sections.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { order } from './orders/order.ts';
import { takesMoney } from './orders/payments.ts';
import { pageSpace, STORE_TABS, storeLayout, TOP } from './storeLayout.ts';
import { hasStoreRedDot, TABS } from './storeTabs.ts';
import { updateVipStrip } from './vip.ts';
import { raiseVip } from './vipRules.ts';

const BUNDLES = ['shared', 'store', 'matchSigns'];
const NAMES = Object.keys(TABS) as StoreTab[];
/** Stage from which the store opens with the mystery shop instead of the market. */
const MYSTERY_STAGE = 100;

/** Returns the page that the player most likely wants to see. */
function firstTab(): StoreTab {
  if (Main.checkHcslb()) return 'welfare';
  return shownBestStage() >= MYSTERY_STAGE ? 'mystery' : 'market';
}

/** The content of the store. Each of its four pages is created when the player first opens it. */
class Shop {
  readonly #stage: Stage;
  readonly #layout = storeLayout();
  readonly node = this.#layout.node;
  #pages: Partial<Record<StoreTab, Node>> = {};
  tab: StoreTab = 'market';
  readonly #hasVip = isVipShown();

  constructor(stage: Stage) {
    this.#stage = stage;
    const { points, tabs, serviceBtn } = this.#layout.parts;
    serviceBtn.tapped = () => openCustomerService({ id: PlayerInfo.userData.id, name: playerName() });
    watchRecords(
      points,
      () => itemCount(ITEM.points),
      (count) => {
        points.text = String(count);
      },
    );
    NAMES.forEach((name, index) => {
      const hasRedDot = () => TABS[name].hasRedDot?.() ?? false;
      watchRecords(tabs, hasRedDot, (shown) => tabs.showRedDot(index, shown));
    });
    tabs.onChoose = (index) => NAMES[index] !== this.tab && this.showTab(NAMES[index]);
    updateVipStrip(this.#layout.parts);
    this.#arrange();
    stage.onResize(this.node, () => {
      this.#arrange();
      this.showTab(this.tab);
    });
  }

  #arrange(): void {
    const { topNode, pagesNode, panel, vipPlace, pageNode } = this.#layout.parts;
    const space = screenAreaOf(this.#stage);
    const upper = space.height / 2 - space.top;
    topNode.y = upper - TOP.counters;
    pagesNode.y = upper - TOP.pages;
    panel.height = space.height;
    vipPlace.active = this.#hasVip;
    pageNode.y = pageSpace(space, this.#hasVip).y;
    for (const page of Object.values(this.#pages)) page.destroy();
    this.#pages = {};
  }

  /** Shows a page, from its top or from the section with this name. */
  showTab(tab: StoreTab, sectionName = ''): void {
    const { title, tabs, pageNode, serviceBtn } = this.#layout.parts;
    this.tab = tab;
    serviceBtn.active = tab === 'market' && channel.hasCustomerService;
    title.text = STORE_TABS[NAMES.indexOf(tab)];
    tabs.mark(NAMES.indexOf(tab));
    for (const page of Object.values(this.#pages)) page.active = false;
    this.#pages[tab] ??= pageNode.add(TABS[tab].make(pageSpace(screenAreaOf(this.#stage), this.#hasVip).height));
    const page = this.#pages[tab];
    page.active = true;
    for (const part of page.children) {
      if (part instanceof ScrollList) part.offset = 0;
      const section = sectionName && part.find(sectionName);
      if (section && part instanceof Sections) part.showSection(section);
    }
    page.opacity = 0;
    tween(page).to(0.15, { opacity: 255 }).start();
  }
}

/** Loads the pictures of the store when it is first opened, and then shows the shop. */
class StorePage extends Component {
  readonly #stage: Stage;
  /** The current content: a lock, a loading animation or the shop. */
  #content: Node | undefined;
  #shop: Shop | undefined;
  /** Whether all pictures were there when the shop was created. */
  #isComplete = false;
  #loading = false;
  /** The page, and perhaps its section, that `show` has asked for. */
  #requested: Parameters<StoreApi['show']> | undefined;

  constructor(stage: Stage) {
    super();
    this.#stage = stage;
  }

  show(...request: Parameters<StoreApi['show']>): void {
    this.#requested = request;
    if (bottom.nowPage === PAGE.store) this.#open();
    else bottom.btnEvent(undefined, PAGE.store);
    // If the player couldn't go to the store now, the next visit has nothing to do with this request.
    if (bottom.nowPage !== PAGE.store) this.#requested = undefined;
  }

  protected override enable(): void {
    if (this.#isComplete) this.#open();
    else if (isOpen('store')) this.#load();
    else {
      this.#requested = undefined;
      this.#showContent(lockedPage('商店', 'icon/store', 'store'));
    }
  }

  #showContent(content: Node): void {
    this.#content?.destroy();
    this.#content = this.node.add(content);
  }

  #load(): void {
    if (this.#loading) return;
    this.#loading = true;
    this.#shop = undefined;
    this.#showContent(loadingIndicator());
    let loading = BUNDLES.length;
    for (const name of BUNDLES) {
      resManager.loadRes(name, () => {
        if (--loading > 0) return;
        this.#loading = false;
        this.#createShop();
      });
    }
  }

  /**
   * Opens the shop even if pictures are missing. It is created again when they arrive. If they can't be loaded, the
   * next visit tries again.
   */
  #createShop(): void {
    const missing = BUNDLES.filter((name) => !resManager.bundles[name]);
    this.#isComplete = missing.length === 0;
    const shop = new Shop(this.#stage);
    this.#shop = shop;
    this.#showContent(shop.node);
    this.#open();
    if (this.#isComplete) return;
    void Promise.all(missing.map((name) => resManager.bundle(name))).then((found) => {
      if (!found.every(Boolean) || !this.awake || this.#shop !== shop) return;
      this.#requested = [shop.tab];
      this.#createShop();
    });
  }

  #open(): void {
    if (!this.#shop) return;
    raiseVip();
    this.#shop.showTab(...(this.#requested ?? [firstTab()]));
    this.#requested = undefined;
  }
}

/** Creates the store page, where players buy things with diamonds, points, videos or money. */
export function storePage(stage: Stage): Node {
  const node = new Node('storePage');
  node.active = false;
  const page = node.addComponent(new StorePage(stage));
  publish('Store', { show: (...request) => page.show(...request), hasRedDot: hasStoreRedDot, order, takesMoney });
  return node;
}
