import { eachTick } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';
import { custom, sprite, type Tree } from '../engine/tree.ts';
import { tween } from '../engine/tween.ts';
import { host } from '../host/index.ts';
import { Global, Main } from '../singletons.ts';
import { Button, type ButtonColour, MAIN } from './button.ts';
import { GameWindow } from './gameWindow.ts';
import { Purse } from './purse.ts';
import { onColour } from './style.ts';

/** How far a window slides when it opens or closes. */
const SLIDE_DISTANCE = 60;

/** Size of the screen, and the height of the safe area insets at its top and bottom. */
export interface ScreenArea {
  width: number;
  height: number;
  top: number;
  bottom: number;
}

/** Returns the size and the safe area insets of the screen. */
export function screenAreaOf({ root: { width, height } }: Stage): ScreenArea {
  return { width, height, top: host.system.topInset(height), bottom: host.system.bottomInset(height) };
}

/** The parts of a full-screen window that depend on the size of the screen. */
export interface FullScreenParts {
  sky: Node;
  /** Its origin is the middle of the upper edge. */
  topNode: Node;
  /** Its origin is the middle of the lower edge. */
  footNode?: Node;
}

/** Makes the sky cover the whole screen, and keeps the top and bottom parts of the window inside the safe area. */
export function fitToScreen(
  { sky, topNode, footNode }: FullScreenParts,
  { width, height, top, bottom }: ScreenArea,
): void {
  sky.width = width + 4;
  sky.height = height + 4;
  topNode.y = height / 2 - top;
  if (footNode) footNode.y = bottom - height / 2;
}

/** A full-screen window that slides in and out. It calls `arrange` when the size of the screen has changed. */
export class FullScreenWindow extends GameWindow {
  readonly #content: Node;

  constructor(content: Node, arrange: (area: ScreenArea) => void) {
    super(content.name);
    this.#content = this.add(content);
    // Blocks touches to the page beneath, even where the window has gaps.
    this.touch = {};
    this.touchPad = Number.POSITIVE_INFINITY;
    let lastShape = '';
    eachTick(this, () => {
      const { height } = Main.node;
      const width = Main.node.width + Global.widthOffset;
      const shape = `${width} ${height} ${Global.topDis}`;
      if (shape === lastShape) return;
      lastShape = shape;
      arrange({ width, height, top: Global.topDis, bottom: Global.bottomDis });
    });
  }

  protected override enter(done: () => void): void {
    this.#content.y = -SLIDE_DISTANCE;
    this.#content.opacity = 0;
    tween(this.#content).to(0.2, { y: 0, opacity: 255 }, 'quadOut').call(done).start();
  }

  protected override leave(done: () => void): void {
    tween(this.#content).to(0.12, { y: -SLIDE_DISTANCE, opacity: 0 }, 'quadIn').call(done).start();
  }
}

/** Position of the close button, relative to the middle of the upper edge. */
export const CLOSE_POSITION = { x: 322, y: -58 } as const;

/** Creates the gold and diamond counters for the upper left of a page. The parameters name them in the layout. */
export const currencyCounters = <Gold extends string, Diamond extends string>(gold: Gold, diamond: Diamond) =>
  [
    custom(gold, new Purse('gold'), { x: -265, y: -42 }),
    custom(diamond, new Purse('diamond'), { x: -65, y: -42 }),
  ] as const;

/** Width of the contents of a full-screen window's panel. */
export const CONTENT_WIDTH = 702;

/** Creates a paper card on the panel of a full-screen window. */
export const card = <const Children extends readonly Tree[]>(y: number, height: number, ...children: Children) =>
  sprite('', 'ui/card', { y, width: CONTENT_WIDTH, height }, ...children);

const SECOND_WIDTH = 236;
const GAP = 18;

/** The main button of a full-screen window, within reach of the thumb, and an optional second button beside it. */
export class FooterButtons extends Node {
  readonly main: Button;
  readonly second: Button;

  constructor(main: string, second = '', colour: ButtonColour = 'blue') {
    super();
    const { width, height } = MAIN;
    this.width = width + GAP + SECOND_WIDTH;
    this.height = height;
    this.second = this.add(new Button(second || '·', { width: SECOND_WIDTH, height, colour, style: onColour(36) }));
    this.main = this.add(new Button(main, MAIN));
    this.second.name = 'second';
    this.main.name = 'main';
    this.hasSecond = second !== '';
  }

  /** Whether the second button is visible. Without it, the main button is in the middle. */
  set hasSecond(hasSecond: boolean) {
    this.second.active = hasSecond;
    this.second.x = -(MAIN.width + GAP) / 2;
    this.main.x = hasSecond ? (SECOND_WIDTH + GAP) / 2 : 0;
  }
}
