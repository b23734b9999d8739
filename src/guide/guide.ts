import type { GuideApi, Lesson } from '../contracts/guide.ts';
import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import { PAGE } from '../data/pages.ts';
import { Component } from '../engine/component.ts';
import { Node, type Point } from '../engine/node.ts';
import { dropTouches, type Touch } from '../engine/touch.ts';
import { bottom, boxsMap, composeBoxs, game, Main, monsters, Net, PlayerInfo, publish } from '../singletons.ts';
import { isTappable } from '../ui/reach.ts';
import { type Area, areaOf, isOn } from './areas.ts';
import { find } from './find.ts';
import { LESSONS, type Step } from './lessons.ts';
import { begins, type Move } from './moves.ts';
import { Overlay } from './overlay.ts';
import { watchStarRooms } from './starRooms.ts';

/** Above the windows and below messages. */
const ORDER = 100;

/** Seconds between two checks of whether the lesson can go on. */
const LOOK = 0.1;
/**
 * Number of checks to wait for something that is missing. The first time is long, because pictures may still be
 * loading.
 */
const PATIENCE = { first: 80, again: 5 };
/** Number of these checks during which the player can't touch anything else. */
const HANDS_OFF = 15;
/** Number of checks before a tap closes the king's words, because nobody reads faster. */
const READING = 8;
/** Battle steps to skip when the player is ready, so that the monsters come sooner. */
const LEAD = 160;

const placeOf = (piece: Cell | GridRecord): Point | undefined =>
  'x' in piece ? boxsMap.getPosByColRow(piece.x, piece.y) : composeBoxs.placeOf(piece);

/** What the player sees of the lesson at the moment. If `mark` has changed, it must be drawn again. */
type Shown = { mark: string } & (
  | { word: true }
  | { card: Node }
  | { buttons: readonly Node[]; area: Area; onto?: Point }
  | { ways: readonly (readonly [from: Point, to: Point])[]; move: Move }
);

/**
 * Runs one lesson at a time, step by step, and points at new features. If it has nothing to show for some time, it lets
 * the player go on.
 */
export class Guide extends Component implements GuideApi {
  lesson: Lesson | undefined;
  readonly #overlay = new Overlay();
  #steps: readonly Step[] | undefined;
  #at = 0;
  /** The lesson that starts when the player has tapped what is pointed at. */
  #then: Lesson | undefined;
  /** Called when everything is learnt. */
  #learnt: (() => void) | undefined;
  #begun = false;
  #shown: Shown | undefined;
  /** Number of checks for which the step has been shown, and for which something has been missing. */
  #seen = 0;
  #missed = 0;
  #patience = PATIENCE.first;
  /** The next step is about to be shown. */
  #comes = false;

  constructor() {
    super();
    publish('Guide', this);
  }

  protected override load(): void {
    this.node.add(this.#overlay);
    this.node.touchPad = Number.POSITIVE_INFINITY;
    this.node.touch = { start: (touch) => this.#catches(touch), end: () => this.#heard() };
    this.every(LOOK, () => this.#look());
  }

  get holdsWave(): boolean {
    const { firstGame, stage } = PlayerInfo.userData;
    const step = this.#steps?.[this.#at];
    if (!firstGame) return this.node.active && !step?.runs;
    if (!step || Main.popTarget) return true;
    return step.runs ? stage > step.stage! : stage >= step.stage!;
  }

  get free(): boolean {
    return this.#steps?.[this.#at]?.free === true;
  }

  get aside(): boolean {
    return this.#steps?.[this.#at]?.aside === true;
  }

  teach(lesson: Lesson): void {
    this.#learnt = undefined;
    this.#begin(lesson);
  }

  point(button: Node, lesson?: Lesson): void {
    this.#learnt = undefined;
    this.#begin(undefined, [{ line: '', tap: button }], lesson);
  }

  onLearnt(action: () => void): void {
    this.#learnt = action;
  }

  /** Begins a lesson. Its steps are created later, when the first one can be shown. */
  #begin(lesson?: Lesson, steps?: readonly Step[], then?: Lesson): void {
    this.lesson = lesson;
    this.#steps = steps;
    this.#then = then;
    this.#at = -1;
    this.#patience = PATIENCE.first;
    this.#turn();
    this.node.active = true;
  }

  /** Moves on to the next step. */
  #turn(): void {
    this.#at++;
    this.#comes = true;
    this.#begun = false;
    this.#seen = 0;
    this.#missed = 0;
  }

  #clear(): void {
    if (this.#shown) this.#overlay.clear();
    this.#shown = undefined;
  }

  /* Player input */

  tapped(button: Node): void {
    if (this.#shown && 'buttons' in this.#shown && this.#shown.buttons.some((asked) => button.isIn(asked)))
      this.#next();
  }

  takes(piece: GridRecord | MapRecord, to: Cell | GridRecord | undefined): boolean {
    if (this.#shown && 'ways' in this.#shown) {
      return to !== undefined && this.#shown.move.takes(piece, to);
    }
    // In the first game cannons stay on the field, because no lesson shows how to put them back.
    return this.lesson !== 'firstGame' || !('x' in piece) || (to !== undefined && 'x' in to);
  }

  moved(): void {
    if (this.#shown && 'ways' in this.#shown) this.#next();
  }

  /** Returns true to block a touch. Touches on what the step asks for are let through. */
  #catches(touch: Touch): boolean {
    const shown = this.#shown;
    if (this.free) return false;
    // In the first game, the player can touch everything while nothing is shown.
    if (!shown) return this.#comes && this.lesson !== 'firstGame';
    if ('word' in shown || 'card' in shown) return true;
    const asked =
      'buttons' in shown
        ? shown.buttons.some((button) => isOn(areaOf(button), touch, button.touchPad))
        : begins(shown.move, composeBoxs.pieceAt(touch));
    if (!asked) this.#overlay.nudge();
    return !asked;
  }

  #heard(): void {
    if (!this.#shown || this.#seen < READING) return;
    if ('card' in this.#shown) this.#shown.card.active = false;
    if ('card' in this.#shown || 'word' in this.#shown) this.#next();
  }

  /* Progress of the lesson */

  protected override update(): void {
    // The details of a tapped piece would cover what the hand points at.
    if (this.#shown && 'ways' in this.#shown) game.hidePaoDetails();
  }

  #next(): void {
    const held = this.holdsWave;
    const { tap: button } = this.#steps![this.#at];
    this.#turn();
    const over = this.#at === this.#steps!.length;
    // Clear immediately, so that a quick second tap doesn't count for the next step, unless that needs the same button.
    if (button && this.#steps![this.#at]?.tap !== button) this.#clear();
    if (this.lesson === 'firstGame') {
      // A player who quits from here on knows enough to continue without the lessons.
      PlayerInfo.userData.firstGameGuideStep = this.#at;
      PlayerInfo.saveUserData('userData');
      if (over) endFirstGame();
      if (held && !this.holdsWave) monsters.time += LEAD;
    }
    if (!over) return;
    this.#clear();
    this.lesson = undefined;
    this.node.active = false;
    if (this.#then) this.#begin(this.#then);
    else this.#learnt?.();
  }

  #look(): void {
    if (!this.node.active) return;
    this.#steps ??= LESSONS[this.lesson!]();
    const step = this.#steps[this.#at];
    const first = this.lesson === 'firstGame';
    const early = first && PlayerInfo.userData.stage < step.stage!;
    const away = (first || step.move || step.until) && (Main.nowIndex !== PAGE.battle || Main.covered);
    // Popups that open by themselves come first.
    if (early || away || Main.popTarget || Main.acting || game.gameOver || game.gifting) {
      this.#clear();
      this.#comes = Main.acting;
      return;
    }
    if (!this.#begun) step.begin?.();
    this.#begun = true;
    if (step.when?.() === false || step.until?.()) this.#next();
    else if (!step.until) this.#show(step, viewOf(step));
  }

  #show(step: Step, view: Shown | undefined): void {
    this.#seen++;
    if (view?.mark === this.#shown?.mark) {
      // The buttons may be new nodes at the same places.
      if (view) this.#shown = view;
      else this.#miss(step);
      return;
    }
    this.#clear();
    this.#shown = view;
    this.#seen = 0;
    if (!view) return;
    this.#missed = 0;
    this.#patience = step.aside ? PATIENCE.again : PATIENCE.first;
    if ('buttons' in view) {
      const { area, onto } = view;
      if (onto) this.#overlay.showWays(step.line, [[area, onto]]);
      else this.#overlay.pointAt(step.line, area);
    } else if ('ways' in view) this.#overlay.showWays(step.line, view.ways);
    else if ('word' in view) {
      dropTouches(Main.node);
      this.#overlay.speak(step.line);
    }
  }

  /**
   * Handles a step whose nodes are missing. Buttons may still be loading, so it waits longer for them than for pieces.
   */
  #miss({ move, aside, tap: button }: Step): void {
    this.#missed++;
    this.#comes = this.#missed < HANDS_OFF;
    if (this.#missed < (move ? PATIENCE.again : this.#patience)) return;
    this.#patience = PATIENCE.again;
    if (button instanceof Node && !button.parent) {
      const { stage } = PlayerInfo.userData;
      Net.errorReport('guideError', {
        type: 'covertPos',
        name: button.name,
        text: 'parent不见了',
        stage,
        step: this.#at,
      });
    }
    // If the first step can't be shown, skip the whole lesson without counting it as learnt. Steps with `aside` are
    // optional: they count as learnt even if the player has left them.
    if (this.#at === 0 && !aside) {
      this.#at = this.#steps!.length - 1;
      this.#learnt = undefined;
    }
    this.#next();
  }
}

function endFirstGame(): void {
  PlayerInfo.userData.firstGame = false;
  PlayerInfo.saveUserData('userData');
  bottom.startFrameProgress();
}

function placeOn([path, x, y]: NonNullable<Step['onto']>): Point | undefined {
  const node = find(path);
  return node?.toWorld({ x: x * node.width, y: y * node.height });
}

const markOf = (line: string, ...points: readonly Point[]): string =>
  [line, ...points.flatMap(({ x, y }) => [Math.round(x), Math.round(y)])].join(' ');

/** Returns what can be shown of a step at the moment. */
function viewOf({ line, tap: button, onto, move, card, at }: Step): Shown | undefined {
  if (at && !find(at)?.live) return undefined;
  if (card) {
    const node = find(card);
    return node?.live ? { mark: 'card', card: node } : undefined;
  }
  if (button) {
    const all = [button].flat().map((one) => (one instanceof Node ? one : find(one)));
    const buttons = all.filter((node) => node !== undefined && isTappable(node)) as Node[];
    if (buttons.length === 0) return undefined;
    const area = areaOf(buttons[0]);
    const place = onto && placeOn(onto);
    return { mark: markOf(line, area), buttons, area, ...(place && { onto: place }) };
  }
  if (move) {
    const ways = move.ways().flatMap(({ piece, to }) => {
      const [from, there] = [placeOf(piece), placeOf(to)];
      return from && there ? [[from, there] as const] : [];
    });
    return ways.length > 0 ? { mark: markOf(line, ...ways.flat()), ways, move } : undefined;
  }
  return { mark: line, word: true };
}

/** Creates the layer of the tutorial, above all pages and windows and below messages. */
export function createGuide(): Node {
  const node = new Node('guideNode');
  node.order = ORDER;
  node.active = false;
  node.addComponent(new Guide());
  watchStarRooms();
  return node;
}
