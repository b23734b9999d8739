import type { WindowKind, WindowName } from '../../contracts/windows.ts';
import { resManager } from '../../core/resManager.ts';
import { tip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { PicNative } from '../ads/native.ts';
import { Patience } from './patience.ts';

/** Whoever opens one passes what it asks for; the table's types see to it. */
export type AnyArgs = readonly unknown[];
export interface AnyKind extends Omit<WindowKind<readonly never[]>, 'again'> {
  again?: 'drop' | ((waiting: never, more: never) => AnyArgs);
}

/** Shown stage from which advertising may show below windows. */
const BANNERS_FROM = 6;

interface Shown {
  kind: AnyKind;
  /** Runs when it has closed, or when there was nothing to show. */
  gone: (() => void) | undefined;
  /** None while its pictures are on their way. */
  node?: GameWindow;
  /** Opened again meanwhile, with something new to say. */
  next: AnyArgs[];
}

/** The windows over the pages: fetched, made, laid on top, and forgotten when they have closed themselves. */
export class OpenWindows {
  readonly #table: Readonly<Record<WindowName, AnyKind>>;
  readonly #layer: Node;
  readonly #patience: Patience;
  readonly #shown = new Map<WindowName, Shown>();
  /** One lies over the pages. */
  any = false;
  /** One covers the whole screen. */
  fills = false;
  /** Something has opened or closed. */
  changed: () => void = () => {};

  constructor(table: Readonly<Record<WindowName, AnyKind>>, layer: Node) {
    this.#table = table;
    this.#layer = layer;
    this.#patience = new Patience(layer);
  }

  get(name: WindowName): GameWindow | undefined {
    return this.#shown.get(name)?.node;
  }

  has(name: WindowName): boolean {
    return this.#shown.has(name);
  }

  #change(): void {
    const there = [...this.#shown.values()].filter(({ node }) => node);
    this.any = there.length > 0;
    this.fills = there.some(({ kind }) => kind.fills);
    this.changed();
  }

  /** With `gone` it comes by itself, and then also without its pictures: something may wait for it. */
  open(name: WindowName, args: AnyArgs, gone?: () => void): void {
    const there = this.#shown.get(name);
    if (there) {
      // A hasty second tap has nothing new to say; all else follows when it has closed.
      if (args.length > 0) there.next.push(args);
      gone?.();
      return;
    }
    const kind = this.#table[name];
    const shown: Shown = { kind, gone, next: [] };
    this.#shown.set(name, shown);
    const missing = (kind.bundles ?? []).filter((bundle) => !resManager.bundles[bundle]);
    this.#fetch(missing, !gone, (all) => {
      if (all || gone) {
        this.#show(name, shown, args);
        return;
      }
      tip('加载失败，请检查网络后重试');
      this.#forget(name, shown);
    });
  }

  #fetch(bundles: readonly string[], awaited: boolean, done: (all: boolean) => void): void {
    if (bundles.length === 0) {
      done(true);
      return;
    }
    if (awaited) this.#patience.begin();
    let left = bundles.length;
    for (const bundle of bundles) {
      resManager.loadRes(bundle, () => {
        if (--left > 0) return;
        if (awaited) this.#patience.end();
        done(bundles.every((one) => resManager.bundles[one]));
      });
    }
  }

  #show(name: WindowName, shown: Shown, args: AnyArgs): void {
    const node = shown.kind.make(...(args as readonly never[]));
    if (!node) {
      this.#forget(name, shown);
      return;
    }
    shown.node = node;
    const { closed } = node;
    node.closed = () => {
      node.destroy();
      closed?.();
      this.#forget(name, shown);
    };
    game.hidePaoDetails();
    if (shown.kind.native) node.addComponent(new PicNative(shown.kind.native, node.find('close')));
    this.#layer.add(node);
    node.open();
    if (PlayerInfo.userData.bestStage + 1 >= BANNERS_FROM) AD.showBanner();
    this.#change();
  }

  #forget(name: WindowName, { next, gone }: Shown): void {
    this.#shown.delete(name);
    this.#change();
    if (!this.any) AD.hideBanner();
    gone?.();
    const [first, ...more] = next;
    if (!first) return;
    this.open(name, first);
    for (const args of more) this.open(name, args);
  }

  newDay(): void {
    for (const { node } of [...this.#shown.values()]) node?.newDay?.();
  }
}
