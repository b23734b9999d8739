import type { Placement } from '../../contracts/windows.ts';
import { Component } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { CrossInterface, QXNativeAdMgr } from '../../host/kit.ts';
import { Main } from '../../singletons.ts';

const { NATIVE_PLACE_TYPE: PLACE, NATIVE_BANNER_STYLE: STYLE } = QXNativeAdMgr;

const unheard = { success() {}, cancel() {}, fail() {} };
const empty = (count: number) => Array.from({ length: count }, () => undefined);

/** Asks the kit whenever its screen opens, and clears away when it closes. */
export class PicNative extends Component {
  readonly #placement: Placement;
  readonly #close: Node | undefined;
  /** Holder of the banner; the button on it and the area that catches its clicks stand beside it. */
  readonly #banner = ['adNode', 'adChakan', 'adWuchu'].map((name) => new Node(name));

  /** The kit's interstitial uses the close button of the screen. */
  constructor(placement: Placement = {}, close?: Node) {
    super();
    this.#placement = placement;
    this.#close = close;
  }

  protected override load(): void {
    if (this.#placement.style === 'PICBANNER') return;
    for (const part of this.#banner) this.node.add(part).y = -Main.node.height / 2;
  }

  protected override enable(): void {
    const { place = 'BASE', style = 'ONE', refreshes } = this.#placement;
    CrossInterface.clearBanner();
    if (style === 'PICBANNER') {
      CrossInterface.showNativeInsert(PLACE[place], ...empty(10), this.#close);
      return;
    }
    if (style === 'TWO') CrossInterface.showRfBanner();
    for (const old of [...this.#banner[0].children]) old.destroy();
    const more = refreshes ? [true] : [];
    CrossInterface.showNativeBanner(PLACE[place], STYLE[style], ...this.#banner, this.node, false, ...more);
    const between = refreshes ? empty(10) : [undefined, unheard, ...empty(7), 1];
    CrossInterface.showNativeInsert(PLACE[place], ...between, this.#close);
  }

  protected override disable(): void {
    CrossInterface.hideRfBanner();
    CrossInterface.clearBanner();
  }
}

/** A banner that one can see through, for builds that the kit knows as Oppo's. */
export class AlphaNode extends Component {
  #banner: Node | undefined;

  protected override enable(): void {
    if (!CrossInterface.isApkOppo()) return;
    this.#banner ??= this.node.add(new Node('alphaNode'));
    CrossInterface.showNativeBanner(PLACE.BASE, STYLE.ALPHA, this.#banner, ...empty(2), this.node, false, true);
  }

  protected override disable(): void {
    CrossInterface.hideAdMask();
  }
}
