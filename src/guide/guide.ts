import type { GuideApi, Lesson } from '../contracts/guide.ts';
import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import { PAGE } from '../data/pages.ts';
import { Component } from '../engine/component.ts';
import { Node, type Point } from '../engine/node.ts';
import { cancelTouches, type Touch } from '../engine/touch.ts';
import { bottom, boxsMap, composeBoxs, game, Main, monsters, Net, PlayerInfo, publish } from '../singletons.ts';
import { isTappable } from '../ui/isTappable.ts';
import { type Area, areaOf, contains } from './areas.ts';
import { findNode } from './findNode.ts';
import { LESSONS, type Step } from './lessons.ts';
import { canBeginWith, type Move } from './moves.ts';
import { Overlay } from './overlay.ts';
import { watchStarFeatures } from './starFeatures.ts';

/** Display order: above the windows and below messages. */
const ORDER = 100;

/** Seconds between two checks of whether the lesson can go on. */
const CHECK_INTERVAL = 0.1;
/**
 * Number of checks to wait for something that is missing. The first time is long, because pictures may still be
 * loading.
 */
const MAX_MISSING_CHECKS = { first: 80, again: 5 };
/** Number of these checks during which the player can't touch anything else. */
const BLOCKED_CHECKS = 15;
/** Number of checks before a tap closes the king's speech, so that the player can read it. */
const READING_CHECKS = 8;
/** Battle steps to skip when the player is ready, so that the monsters come sooner. */
const WAVE_LEAD = 160;

const positionOf = (piece: Cell | GridRecord): Point | undefined =>
  'x' in piece ? boxsMap.getPosByColRow(piece.x, piece.y) : composeBoxs.placeOf(piece);

/** What the player sees of a step at the moment. It is drawn again when `key` has changed. */
type View = { key: string } & (
  | { kind: 'speech' }
  | { kind: 'card'; card: Node }
  | { kind: 'buttons'; buttons: readonly Node[]; area: Area; dragTo?: Point }
  | { kind: 'move'; move: Move; ways: readonly (readonly [from: Point, to: Point])[] }
);

/**
 * Runs one lesson at a time, step by step, and points at new features. If it has nothing to show for some time, it lets
 * the player go on.
 */
export class Guide extends Component implements GuideApi {
  lesson: Lesson | undefined;
  readonly #overlay = new Overlay();
  #steps: readonly Step[] | undefined;
  #stepIndex = 0;
  /** The lesson that starts when the player has tapped what is pointed at. */
  #nextLesson: Lesson | undefined;
  /** Called when everything is learnt. */
  #onLearnt: (() => void) | undefined;
  /** Whether `begin` of the current step has been called. */
  #hasBegun = false;
  /** What the step shows, or undefined while it can't be shown. */
  #view: View | undefined;
  /** Number of checks for which the step has been shown, and for which something has been missing. */
  #shownChecks = 0;
  #missingChecks = 0;
  #maxMissingChecks = MAX_MISSING_CHECKS.first;
  /** Whether the next step is about to be shown. Touches are blocked meanwhile. */
  #isComing = false;

  constructor() {
    super();
    publish('Guide', this);
  }

  protected override load(): void {
    this.node.add(this.#overlay);
    this.node.touchPad = Number.POSITIVE_INFINITY;
    this.node.touch = { start: (touch) => this.#blocksTouch(touch), end: () => this.#dismiss() };
    this.every(CHECK_INTERVAL, () => this.#check());
  }

  get holdsWave(): boolean {
    const { firstGame, stage } = PlayerInfo.userData;
    const step = this.#steps?.[this.#stepIndex];
    if (!firstGame) return this.node.active && !step?.wavesContinue;
    if (!step || Main.popTarget) return true;
    return step.wavesContinue ? stage > step.stage! : stage >= step.stage!;
  }

  get allowsTouches(): boolean {
    return this.#steps?.[this.#stepIndex]?.allowsTouches === true;
  }

  get allowsPopups(): boolean {
    return this.#steps?.[this.#stepIndex]?.allowsPopups === true;
  }

  teach(lesson: Lesson): void {
    this.#onLearnt = undefined;
    this.#begin(lesson);
  }

  point(button: Node, lesson?: Lesson): void {
    this.#onLearnt = undefined;
    this.#begin(undefined, [{ line: '', tap: button }], lesson);
  }

  onLearnt(action: () => void): void {
    this.#onLearnt = action;
  }

  /** Begins a lesson. Without `steps`, they are created later, when the first one can be shown. */
  #begin(lesson?: Lesson, steps?: readonly Step[], nextLesson?: Lesson): void {
    this.lesson = lesson;
    this.#steps = steps;
    this.#nextLesson = nextLesson;
    this.#stepIndex = -1;
    this.#maxMissingChecks = MAX_MISSING_CHECKS.first;
    this.#toNextStep();
    this.node.active = true;
  }

  /** Moves on to the next step. */
  #toNextStep(): void {
    this.#stepIndex++;
    this.#isComing = true;
    this.#hasBegun = false;
    this.#shownChecks = 0;
    this.#missingChecks = 0;
  }

  #clear(): void {
    if (this.#view) this.#overlay.clear();
    this.#view = undefined;
  }

  /* Player input */

  tapped(button: Node): void {
    const view = this.#view;
    if (view?.kind === 'buttons' && view.buttons.some((wanted) => button.isIn(wanted))) this.#finishStep();
  }

  allowsMove(piece: GridRecord | MapRecord, to: Cell | GridRecord | undefined): boolean {
    if (this.#view?.kind === 'move') return to !== undefined && this.#view.move.accepts(piece, to);
    // In the first game cannons stay on the field, because no lesson shows how to put them back.
    return this.lesson !== 'firstGame' || !('x' in piece) || (to !== undefined && 'x' in to);
  }

  moved(): void {
    if (this.#view?.kind === 'move') this.#finishStep();
  }

  /** Returns true to block a touch. Touches on what the step asks for are let through. */
  #blocksTouch(touch: Touch): boolean {
    const view = this.#view;
    if (this.allowsTouches) return false;
    // In the first game, the player can touch everything while nothing is shown.
    if (!view) return this.#isComing && this.lesson !== 'firstGame';
    if (view.kind === 'speech' || view.kind === 'card') return true;
    const isWanted =
      view.kind === 'buttons'
        ? view.buttons.some((button) => contains(areaOf(button), touch, button.touchPad))
        : canBeginWith(view.move, composeBoxs.pieceAt(touch));
    if (!isWanted) this.#overlay.emphasise();
    return !isWanted;
  }

  /** Closes the king's speech or a card after a tap. */
  #dismiss(): void {
    const view = this.#view;
    if (!view || this.#shownChecks < READING_CHECKS) return;
    if (view.kind === 'card') view.card.active = false;
    if (view.kind === 'card' || view.kind === 'speech') this.#finishStep();
  }

  /* Progress of the lesson */

  protected override update(): void {
    // The details of a tapped piece would cover what the hand points at.
    if (this.#view?.kind === 'move') game.hidePaoDetails();
  }

  #finishStep(): void {
    const heldWave = this.holdsWave;
    const { tap: button } = this.#steps![this.#stepIndex];
    this.#toNextStep();
    const isOver = this.#stepIndex === this.#steps!.length;
    // Clear immediately, so that a quick second tap doesn't count for the next step, unless that needs the same button.
    if (button && this.#steps![this.#stepIndex]?.tap !== button) this.#clear();
    if (this.lesson === 'firstGame') {
      // A player who quits from here on knows enough to continue without the lessons.
      PlayerInfo.userData.firstGameGuideStep = this.#stepIndex;
      PlayerInfo.saveUserData('userData');
      if (isOver) endFirstGame();
      if (heldWave && !this.holdsWave) monsters.time += WAVE_LEAD;
    }
    if (!isOver) return;
    this.#clear();
    this.lesson = undefined;
    this.node.active = false;
    if (this.#nextLesson) this.#begin(this.#nextLesson);
    else this.#onLearnt?.();
  }

  #check(): void {
    if (!this.node.active) return;
    this.#steps ??= LESSONS[this.lesson!]();
    const step = this.#steps[this.#stepIndex];
    const isFirstGame = this.lesson === 'firstGame';
    const isTooEarly = isFirstGame && PlayerInfo.userData.stage < step.stage!;
    const needsBattlePage = isFirstGame || step.move || step.waitUntil;
    const isAway = needsBattlePage && (Main.nowIndex !== PAGE.battle || Main.covered);
    // Popups that open by themselves come first.
    if (isTooEarly || isAway || Main.popTarget || Main.acting || game.gameOver || game.gifting) {
      this.#clear();
      this.#isComing = Main.acting;
      return;
    }
    if (!this.#hasBegun) step.begin?.();
    this.#hasBegun = true;
    if (step.when?.() === false || step.waitUntil?.()) this.#finishStep();
    else if (!step.waitUntil) this.#show(step, viewOf(step));
  }

  #show(step: Step, view: View | undefined): void {
    this.#shownChecks++;
    if (view?.key === this.#view?.key) {
      // The buttons may be new nodes at the same places.
      if (view) this.#view = view;
      else this.#handleMissing(step);
      return;
    }
    this.#clear();
    this.#view = view;
    this.#shownChecks = 0;
    if (!view) return;
    this.#missingChecks = 0;
    this.#maxMissingChecks = step.allowsPopups ? MAX_MISSING_CHECKS.again : MAX_MISSING_CHECKS.first;
    if (view.kind === 'speech') {
      cancelTouches(Main.node);
      this.#overlay.speak(step.line);
    } else if (view.kind === 'move') this.#overlay.showDrags(step.line, view.ways);
    else if (view.kind === 'buttons') {
      const { area, dragTo } = view;
      if (dragTo) this.#overlay.showDrags(step.line, [[area, dragTo]]);
      else this.#overlay.pointAt(step.line, area);
    }
  }

  /**
   * Handles a step whose nodes are missing. Buttons may still be loading, so it waits longer for them than for pieces.
   */
  #handleMissing({ move, allowsPopups, tap: button }: Step): void {
    this.#missingChecks++;
    this.#isComing = this.#missingChecks < BLOCKED_CHECKS;
    if (this.#missingChecks < (move ? MAX_MISSING_CHECKS.again : this.#maxMissingChecks)) return;
    this.#maxMissingChecks = MAX_MISSING_CHECKS.again;
    if (button instanceof Node && !button.parent) {
      const { stage } = PlayerInfo.userData;
      Net.errorReport('guideError', {
        type: 'covertPos',
        name: button.name,
        text: 'parent不见了',
        stage,
        step: this.#stepIndex,
      });
    }
    // If the first step can't be shown, skip the whole lesson without counting it as learnt. Steps that allow
    // popups are optional: they count as learnt even if the player has left them.
    if (this.#stepIndex === 0 && !allowsPopups) {
      this.#stepIndex = this.#steps!.length - 1;
      this.#onLearnt = undefined;
    }
    this.#finishStep();
  }
}

function endFirstGame(): void {
  PlayerInfo.userData.firstGame = false;
  PlayerInfo.saveUserData('userData');
  bottom.startFrameProgress();
}

function dropPoint([path, x, y]: NonNullable<Step['dragTo']>): Point | undefined {
  const node = findNode(path);
  return node?.toWorld({ x: x * node.width, y: y * node.height });
}

const keyOf = (line: string, ...points: readonly Point[]): string =>
  [line, ...points.flatMap(({ x, y }) => [Math.round(x), Math.round(y)])].join(' ');

/** Returns what can be shown of a step at the moment. */
function viewOf({ line, tap: button, dragTo, move, card, waitFor }: Step): View | undefined {
  if (waitFor && !findNode(waitFor)?.live) return undefined;
  if (card) {
    const node = findNode(card);
    return node?.live ? { kind: 'card', key: 'card', card: node } : undefined;
  }
  if (button) {
    const found = [button].flat().map((place) => (place instanceof Node ? place : findNode(place)));
    const buttons = found.filter((node) => node !== undefined && isTappable(node)) as Node[];
    if (buttons.length === 0) return undefined;
    const area = areaOf(buttons[0]);
    return { kind: 'buttons', key: keyOf(line, area), buttons, area, dragTo: dragTo && dropPoint(dragTo) };
  }
  if (move) {
    const ways = move.ways().flatMap((way) => {
      const [from, to] = [positionOf(way.piece), positionOf(way.to)];
      return from && to ? [[from, to] as const] : [];
    });
    return ways.length > 0 ? { kind: 'move', key: keyOf(line, ...ways.flat()), ways, move } : undefined;
  }
  return { kind: 'speech', key: line };
}

/** Creates the layer of the tutorial, above all pages and windows and below messages. */
export function createGuide(): Node {
  const node = new Node('guideNode');
  node.order = ORDER;
  node.active = false;
  node.addComponent(new Guide());
  watchStarFeatures();
  return node;
}
