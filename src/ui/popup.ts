import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { Global } from '../singletons.ts';
import { TEXT } from './style.ts';
import { Tabs } from './tabs.ts';
import { onTap } from './tap.ts';

export interface PopupOptions {
  width: number;
  height: number;
  title?: string;
  /** Captions of tabs that stand on the panel, below the title. */
  tabs?: readonly string[];
  /** Closes by its cross; some popups close only by their choices. */
  cross?: boolean;
  /** Darkness of the page beneath, 0 to 255. */
  dim?: number;
}

let open = 0;

/** Popups on the screen; what may wait its turn waits for none. */
export const openPopups = (): number => open;

/** The page beneath shows through its dimming; nothing of it can be touched. */
export function dimming(darkness = 170): Sprite {
  const dim = new Sprite('ui/pixel', 'dim');
  dim.width = 3000;
  dim.height = 3000;
  dim.tint = 0x0b1030;
  dim.opacity = darkness;
  dim.touch = {};
  return dim;
}

/**
 * A window over the page: warm paper in an orange frame below its title. While it opens, closes or waits for an
 * answer, its buttons take no taps.
 */
export class Popup extends Node {
  /** What grows and shrinks; the contents go on it. */
  readonly bg = new Node('bg');
  readonly tabs: Tabs | undefined;
  readonly #shield = dimming(0);
  #busy = false;
  /** Runs once it has closed. */
  closed: (() => void) | undefined;

  /** Also when the scene ends beneath an open popup. */
  protected override awakened(live: boolean): void {
    open += live ? 1 : -1;
  }

  constructor({ width, height, title, tabs, cross = true, dim }: PopupOptions) {
    super();
    this.active = false;
    this.order = 10;
    this.add(dimming(dim));
    this.add(this.bg);
    this.bg.width = width;
    this.bg.height = height;
    const paper = this.bg.add(new Sprite('ui/panel'));
    paper.width = width;
    paper.height = height;
    if (tabs) {
      this.tabs = this.bg.add(new Tabs(tabs, { width: 146, height: 74, step: 156 }));
      this.tabs.place(-width / 2 + 72 + (tabs.length * 156) / 2, height / 2 + 32);
      this.tabs.order = -1;
    }
    if (title) {
      const above = tabs ? 126 : 20;
      const ribbon = this.bg.add(new Sprite('ui/ribbon'));
      ribbon.width = Math.min(width - 120, 560);
      ribbon.y = height / 2 + above;
      ribbon.order = 2;
      const text = this.bg.add(new Label(title, TEXT.title, { fit: ribbon.width - 130 }));
      text.y = height / 2 + above + 6;
      text.order = 2;
    }
    if (cross) {
      const close = this.bg.add(new Sprite('ui/close', 'close'));
      close.place(width / 2 - 22, height / 2 - 14);
      close.order = 3;
      onTap(close, () => this.close());
    }
    this.add(this.#shield);
    this.#shield.order = 9;
    this.#shield.active = false;
  }

  /** At rest it takes taps. */
  get busy(): boolean {
    return this.#busy;
  }
  set busy(busy: boolean) {
    this.#busy = busy;
    this.#shield.active = busy;
  }

  open(opened?: () => void): void {
    if (this.active) return;
    this.active = true;
    this.busy = true;
    Global.showAct(this.bg, () => {
      this.busy = false;
      opened?.();
    });
  }

  close(): void {
    if (!this.active || this.busy) return;
    this.busy = true;
    Global.hideAct(this.bg, () => {
      this.busy = false;
      this.active = false;
      this.closed?.();
    });
  }
}
