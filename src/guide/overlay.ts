import { PAGE } from '../data/pages.ts';
import { Label } from '../engine/label.ts';
import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { group, label, own, sprite } from '../engine/tree.ts';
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
const highlightWords = (line: string, colour: string): string =>
  line.replace(/\*(.+?)\*/g, `<color=${colour}><b>$1</b></color>`);

const BUBBLE = { width: 656, height: 276 };

const speechLayout = () =>
  group(
    'speech',
    {},
    own('dim', dimming(180)),
    sprite('king', 'ui/king', { x: -204, y: 206, scale: 1.12 }),
    group(
      'bubble',
      { ...BUBBLE, y: -12 },
      sprite('', 'ui/bubble', BUBBLE),
      own('', new Capsule('炮火国王', { width: 214, height: 56, tint: TINT.red }), { x: -204, y: 70 }),
      label(
        'words',
        '',
        { ...onPaper(38, '#65655A'), line: 1.45 },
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
/** Margin around what is pointed at. */
const MARGIN = 15;
/** Distance between the instruction and the button, which leaves room for the hand. */
const HAND_SPACE = 150;
const BOX = { height: 84, minWidth: 300, padding: 90 };
/**
 * Heights above the lower edge of the screen: the top of the merge board, and places above and below for instructions,
 * where they don't cover the way of a dragged piece.
 */
const BOARD = { top: 480, above: 560, below: 190 };
/** Minimum distance from the edges of the screen. */
const EDGE_DISTANCE = 70;

/** Additional distance from the lower edge, to keep the page buttons free. */
const PAGE_BAR = 110;
/** Maximum distance between an instruction and what it is about. */
const MAX_DISTANCE = 330;

/**
 * Finds a place where a box covers no text and none of the `kept` areas: its own place, or else the one nearest to the
 * first kept area, in the middle of the screen or `aside` of it. On a page full of texts, it covers as few as possible.
 */
function findFreePlace(box: Area, edge: number, aside: number, kept: readonly Area[]): Point {
  const texts = textsInFront();
  const { width, height } = box;
  const hidden = ({ x, y }: Point, areas: readonly Area[]) =>
    areas.filter((area) => overlap({ x, y, width, height }, area)).length;
  if (hidden(box, [...texts, ...kept]) === 0) return box;
  const places = [...texts, ...kept].flatMap((area) => {
    const away = (area.height + height) / 2 + 1;
    return [0, aside].flatMap((x) => [area.y + away, area.y - away].map((y) => ({ x, y })));
  });
  const far = ({ x, y }: Point) => Math.hypot(x, y - kept[0].y);
  const free = places.filter(
    (at) => at.y <= edge && at.y >= PAGE_BAR - edge && far(at) <= MAX_DISTANCE && hidden(at, kept) === 0,
  );
  return free.toSorted((a, b) => hidden(a, texts) - hidden(b, texts) || far(a) - far(b))[0] ?? box;
}

/** What the tutorial shows: the king and his words, or a hand, a highlighted area and an instruction. */
export class Overlay extends Node {
  readonly #speech = speechLayout();
  readonly #box = new Sprite('ui/instruction');
  readonly #instruction = new Label('', onColour(34), { marked: true, fit: 660 });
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
    const edge = Main.node.height / 2 - EDGE_DISTANCE;
    this.#box.place(0, Math.max(-edge, Math.min(edge, y)));
    if (!line || kept.length === 0) return;
    const aside = (this.#box.width - Main.node.width) / 2 + FRAME_HALF_WIDTH;
    const free = findFreePlace(this.#box, edge, aside * (Math.sign(kept[0].x) || 1), kept);
    this.#box.place(free.x, free.y);
  }

  /** Points at an area. The hand and the instruction are placed where there is room. */
  pointAt(line: string, area: Area): void {
    this.clear();
    const { x, y, width, height } = area;
    this.#showFrame(area);
    const away = height / 2 + HAND_SPACE;
    const floor = -Main.node.height / 2;
    const above = y - away < floor + EDGE_DISTANCE;
    const tip = (size: number) => Math.max(0, Math.min(70, size / 2 - 12));
    if ((Math.abs(x) > SIDE_DISTANCE || width < ROUND_BUTTON_WIDTH) && !above) {
      const way = Math.sign(x) || 1;
      this.#hand.tap({ x: x - way * tip(width), y }, -80 * way);
    } else this.#hand.tap({ x, y: y + (above ? tip(height) : -tip(height)) }, above ? 180 : undefined);
    // Keep the merge board free, because new cannons appear there.
    const builds = above && Main.nowIndex === PAGE.battle && !Main.covered;
    if (builds) this.#showInstruction(line, floor + BOARD.above);
    else this.#showInstruction(line, above ? y + away : y - away, [area, this.#hand.area]);
  }

  /**
   * Highlights an area. Texts close above or below it, such as a price, are included, because the frame would cross
   * them.
   */
  #showFrame({ x, y, width, height }: Area): void {
    const side = (Main.node.width + Global.widthOffset) / 2 - FRAME_HALF_WIDTH;
    const left = Math.max(-side, x - width / 2 - MARGIN);
    const right = Math.min(side, x + width / 2 + MARGIN);
    const lit = { x: (left + right) / 2, y, width: right - left, height: height + 2 * MARGIN };
    const crossed = textsInFront().filter(
      (text) => overlap(text, lit) && Math.abs(text.x - lit.x) <= (lit.width - text.width) / 2,
    );
    const top = Math.max(y + lit.height / 2, ...crossed.map((text) => text.y + text.height / 2));
    const bottom = Math.min(y - lit.height / 2, ...crossed.map((text) => text.y - text.height / 2));
    this.#frame.active = true;
    this.#frame.place(lit.x, (top + bottom) / 2);
    // The frame is drawn outside of the area.
    this.#frame.width = lit.width + 60;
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
    const inGrid = ways.every(([, to]) => to.y < floor + BOARD.top);
    this.#showInstruction(line, floor + (inGrid ? BOARD.above : BOARD.below));
  }
}
