import { PAGE } from '../data/pages.ts';
import { Label } from '../engine/label.ts';
import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { custom, group, label, sprite } from '../engine/tree.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { Global, Main } from '../singletons.ts';
import { Capsule, TINT } from '../ui/capsule.ts';
import { dimming } from '../ui/dimming.ts';
import { Hand } from '../ui/hand.ts';
import { onColour, onPaper } from '../ui/style.ts';
import { keepClear } from '../ui/toasts.ts';
import { type Area, overlap, textsInFront } from './areas.ts';

/** Colours of highlighted words, on paper and on the dark box. */
const HIGHLIGHT = { paper: '#0B7A0E', dark: '#7CF06A' };
/** Converts the words between asterisks into markup. */
const highlightWords = (line: string, colour: string): string =>
  line.replace(/\*(.+?)\*/g, `<color=${colour}><b>$1</b></color>`);

const BUBBLE = { width: 656, height: 276 };

const speechLayout = () =>
  group(
    'speech',
    {},
    custom('dim', dimming(180)),
    sprite('king', 'ui/king', { x: -204, y: 206, scale: 1.12 }),
    group(
      'bubble',
      { ...BUBBLE, y: -12 },
      sprite('', 'ui/bubble', BUBBLE),
      custom('', new Capsule('炮火国王', { width: 214, height: 56, tint: TINT.red }), { x: -204, y: 70 }),
      label(
        'words',
        '',
        { ...onPaper(38, '#65655A'), lineHeight: 1.45 },
        { x: -284, y: -18 },
        {
          align: 'left',
          maxWidth: 570,
          marked: true,
        },
      ),
      label('', '点击继续', onColour(28), { x: 190, y: -86 }),
      sprite('next', 'ui/next', { x: 274, y: -86, angle: -90, scale: 0.8 }),
    ),
  );

/** Half the line width of the frame. */
const FRAME_HALF_WIDTH = 16;
/** Distance from the middle of the screen from which a button counts as being at the side. */
const SIDE_DISTANCE = 250;
/** Narrower buttons are round and have their names below, so the hand points at them from the side. */
const ROUND_BUTTON_WIDTH = 130;
/** Distance between the frame and what is inside. */
const MARGIN = 15;
/** Distance between the instruction and the button, which leaves room for the hand. */
const HAND_SPACE = 150;
/** Size of the instruction. It grows with its text. */
const BOX = { height: 84, minWidth: 300, padding: 90 };
/**
 * Heights above the lower edge of the screen: the top of the merge grid, and places above and below for instructions,
 * where they don't cover the way of a dragged piece.
 */
const GRID = { top: 480, above: 560, below: 190 };
/** Minimum distance from the edges of the screen. */
const EDGE_DISTANCE = 70;

/** Additional distance from the lower edge, to keep the page buttons free. */
const PAGE_BAR = 110;
/** Maximum distance between an instruction and what it is about. */
const MAX_DISTANCE = 330;

/**
 * Returns where to place a box so that it covers no text and none of the `kept` areas: its own place, or the nearest
 * one to the first kept area, either in the middle of the screen or at `sideX`. On a page full of texts, it covers as
 * few as possible.
 */
function findFreePlace(box: Area, maxY: number, sideX: number, kept: readonly Area[]): Point {
  const texts = textsInFront();
  const { width, height } = box;
  const countCovered = ({ x, y }: Point, areas: readonly Area[]) =>
    areas.filter((area) => overlap({ x, y, width, height }, area)).length;
  if (countCovered(box, [...texts, ...kept]) === 0) return box;
  // Try the places directly above and below each area.
  const places = [...texts, ...kept].flatMap((area) => {
    const distance = (area.height + height) / 2 + 1;
    return [0, sideX].flatMap((x) => [area.y + distance, area.y - distance].map((y) => ({ x, y })));
  });
  const distanceOf = ({ x, y }: Point) => Math.hypot(x, y - kept[0].y);
  const allowed = places.filter(
    (place) =>
      place.y <= maxY &&
      place.y >= PAGE_BAR - maxY &&
      distanceOf(place) <= MAX_DISTANCE &&
      countCovered(place, kept) === 0,
  );
  const [best = box] = allowed.toSorted(
    (a, b) => countCovered(a, texts) - countCovered(b, texts) || distanceOf(a) - distanceOf(b),
  );
  return best;
}

/** What the tutorial shows: the king with a speech bubble, or a hand, a highlighted area and an instruction. */
export class Overlay extends Node {
  readonly #speech = speechLayout();
  readonly #box = new Sprite('ui/instruction');
  readonly #instruction = new Label('', onColour(34), { marked: true, fitWidth: 660 });
  readonly #frame = new Sprite('ui/spotlight');
  readonly #hand = new Hand();

  constructor() {
    super('overlay');
    this.add(this.#speech.node);
    this.add(this.#frame);
    this.add(this.#box).add(this.#instruction);
    this.#box.height = BOX.height;
    this.#instruction.name = 'line';
    this.add(this.#hand);
    const { next, dim, bubble } = this.#speech.parts;
    keepClear(bubble);
    // The guide handles these taps.
    dim.touch = undefined;
    tween(next)
      .to(0.4, { y: next.y - 6 }, 'sineInOut')
      .to(0.4, { y: next.y }, 'sineInOut')
      .repeat()
      .start();
    tween(this.#frame).to(0.5, { opacity: 150 }, 'sineInOut').to(0.5, { opacity: 255 }, 'sineInOut').repeat().start();
    this.clear();
  }

  clear(): void {
    for (const part of [this.#speech.node, this.#box, this.#frame]) part.active = false;
    this.#hand.hide();
  }

  /** Shows the king, who says a line. */
  speak(line: string): void {
    this.clear();
    const { node, parts } = this.#speech;
    parts.words.text = highlightWords(line, HIGHLIGHT.paper);
    node.active = true;
    for (const part of [parts.king, parts.bubble]) stopTweens(part);
    parts.bubble.scale = 0.9;
    parts.bubble.opacity = 0;
    tween(parts.bubble).to(0.18, { scale: 1, opacity: 255 }, 'backOut').start();
    parts.king.y = 176;
    tween(parts.king).to(0.22, { y: 206 }, 'backOut').start();
  }

  /** Shows an instruction at this height, or nearby if it would cover texts or `kept` areas. */
  #showInstruction(line: string, y: number, kept: readonly Area[] = []): void {
    this.#box.active = line !== '';
    this.#instruction.text = highlightWords(line, HIGHLIGHT.dark);
    this.#box.width = Math.max(BOX.minWidth, this.#instruction.width + BOX.padding);
    const maxY = Main.node.height / 2 - EDGE_DISTANCE;
    this.#box.place(0, Math.max(-maxY, Math.min(maxY, y)));
    if (!line || kept.length === 0) return;
    // At the edge of the screen that is opposite to what the hand points at.
    const sideX = ((this.#box.width - Main.node.width) / 2 + FRAME_HALF_WIDTH) * (Math.sign(kept[0].x) || 1);
    const place = findFreePlace(this.#box, maxY, sideX, kept);
    this.#box.place(place.x, place.y);
  }

  /** Points at an area. The hand and the instruction are placed where there is room. */
  pointAt(line: string, area: Area): void {
    this.clear();
    this.#showFrame(area);
    const distance = area.height / 2 + HAND_SPACE;
    const floor = -Main.node.height / 2;
    // Below a button at the lower edge of the screen, there is no room for the hand and the instruction.
    const isAtFloor = area.y - distance < floor + EDGE_DISTANCE;
    this.#showHand(area, isAtFloor);
    // Keep the merge grid free, because new cannons appear there.
    const isAboveGrid = isAtFloor && Main.nowIndex === PAGE.battle && !Main.covered;
    if (isAboveGrid) this.#showInstruction(line, floor + GRID.above);
    else this.#showInstruction(line, area.y + (isAtFloor ? distance : -distance), [area, this.#hand.area]);
  }

  /** Points at an area from above, from the middle of the screen if it is round or at the side, or else from below. */
  #showHand({ x, y, width, height }: Area, fromAbove: boolean): void {
    /** Returns the distance of the fingertip from the middle of the area. */
    const reach = (size: number) => Math.max(0, Math.min(70, size / 2 - 12));
    if (fromAbove) this.#hand.tap({ x, y: y + reach(height) }, 180);
    else if (Math.abs(x) > SIDE_DISTANCE || width < ROUND_BUTTON_WIDTH) {
      const side = Math.sign(x) || 1;
      this.#hand.tap({ x: x - side * reach(width), y }, -80 * side);
    } else this.#hand.tap({ x, y: y - reach(height) });
  }

  /** Frames an area. Texts that the frame would cross, such as a price above or below a button, are included. */
  #showFrame({ x, y, width, height }: Area): void {
    const maxX = (Main.node.width + Global.widthOffset) / 2 - FRAME_HALF_WIDTH;
    const left = Math.max(-maxX, x - width / 2 - MARGIN);
    const right = Math.min(maxX, x + width / 2 + MARGIN);
    const framed = { x: (left + right) / 2, y, width: right - left, height: height + 2 * MARGIN };
    const crossedTexts = textsInFront().filter(
      (text) => overlap(text, framed) && Math.abs(text.x - framed.x) <= (framed.width - text.width) / 2,
    );
    const top = Math.max(y + framed.height / 2, ...crossedTexts.map((text) => text.y + text.height / 2));
    const bottom = Math.min(y - framed.height / 2, ...crossedTexts.map((text) => text.y - text.height / 2));
    this.#frame.active = true;
    this.#frame.place(framed.x, (top + bottom) / 2);
    // The picture of the frame has margins.
    this.#frame.width = framed.width + 60;
    this.#frame.height = top - bottom + 60;
  }

  /** Emphasises the instruction after the player has touched something else. */
  emphasise(): void {
    for (const part of [this.#box, this.#frame]) {
      tween<Node>(part).to(0.08, { scale: 1.1 }).to(0.16, { scale: 1 }, 'backOut').start();
    }
  }

  /** Shows how the hand drags something, one way after the other. */
  showDrags(line: string, ways: readonly (readonly [from: Point, to: Point])[]): void {
    this.clear();
    this.#hand.drag(...ways);
    const floor = -Main.node.height / 2;
    const isInGrid = ways.every(([, to]) => to.y < floor + GRID.top);
    this.#showInstruction(line, floor + (isInGrid ? GRID.above : GRID.below));
  }
}
