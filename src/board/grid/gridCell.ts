import { getPaoBgSpf, getPaoTypeIndex, getZhanLi } from '../../core/cannonRules.ts';
import { idOf } from '../../core/kinds.ts';
import { Digits } from '../../engine/digits.ts';
import { Node, type Point } from '../../engine/node.ts';
import { type Look, Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Global } from '../../singletons.ts';
import type { MergeLights } from '../../ui/mergeLights.ts';
import { BACK, PieceView } from '../../ui/piece.ts';
import { MergePlace } from '../../ui/placeLight.ts';
import { onColour } from '../../ui/style.ts';
import type { Piece } from '../rules/board.ts';
import { starsOf, strengthOf } from '../rules/merging.ts';
import type { PageLayout } from '../rules/pages.ts';
import { flyTo, type Goal } from './flight.ts';

/** The pieces' pictures are drawn for the cells of the field, which are larger. */
const PICTURE = 0.78;
/** Stars, level and score are as large on nearly every card: one reads them at arm's length. */
const SIGN = { size: 1.1, score: 0.84, card: 80, corner: 20 };
const SLIDE = 0.2;
const HOP = 0.1;
const FLIGHT = 0.2;
const LEAP = 0.14;
const STRENGTH = onColour(18);

interface Act {
  stop(): void;
}

/** A piece on the merge grid: a card with a picture, which can leave it and come back. */
export class GridCell extends Sprite {
  piece!: Piece;
  /** Its place in the order of the screen; -1 before it has one. */
  slot = -1;
  /** Takes part in an automatic merge: nobody picks it up or drops a piece on it. */
  autoing = false;
  #partner: GridCell | undefined;
  readonly figure = new PieceView();
  /** Where the picture rests, as large as the page wants it. */
  readonly #seat = this.add(new Node('seat'));
  readonly #badge = this.add(new Sprite());
  readonly #strength = this.add(new Digits('', STRENGTH, 1));
  #light: MergePlace | undefined;
  #size = 1;
  #goal = { x: 0, y: 0, width: 0 };
  #slide: Act | undefined;
  #act: Act | undefined;

  constructor() {
    super();
    this.#seat.add(this.figure);
  }

  show(piece: Piece): void {
    this.piece = piece;
    const { type, record } = piece;
    const { lv, d } = record;
    const star = starsOf(piece);
    const power = Global.tiaozhaning ? getZhanLi(idOf(type, lv)) : undefined;
    this.figure.show({ type, lv, star, d, power });
    this.picture = `ui/cell-${getPaoBgSpf(type, star)}`;
    this.#badge.picture = `ui/type-${getPaoTypeIndex(type, lv)}`;
    this.#strength.text = star > 0 && power === undefined ? `lv:${strengthOf(record)}` : '';
  }

  /** Scale of what is on the card. */
  get size(): number {
    return this.#size;
  }
  set size(size: number) {
    this.#size = size;
    const unit = PICTURE * size;
    this.#seat.scale = unit;
    const { badge, score } = this.figure;
    const fit = Math.min(1, this.width / SIGN.card);
    const sign = SIGN.size * fit;
    const corner = SIGN.corner * sign;
    badge.scale = sign / unit;
    score.scale = (SIGN.score * fit) / unit;
    // On a high card the picture stands above them.
    const raised = (this.height - 1.1 * this.width) / 2;
    this.#seat.y = raised;
    badge.place((this.width / 2 - corner) / unit, (corner - this.height / 2 - raised) / unit);
    // Small signs would crowd a small card.
    const roomy = size > 0.95;
    this.#badge.active = roomy;
    this.#strength.active = roomy;
    this.#badge.place(15 - this.width / 2, this.height / 2 - 15);
    this.#strength.place(this.width / 2 - 8, this.height / 2 - 15);
  }

  /** Takes its place on a page. A cell that was there before slides; far across it hops. */
  settle({ width, height, scale, stepX }: PageLayout, { x, y }: Point, slides: boolean): void {
    const goal = { x, y, width, height, size: scale, scale: 1 };
    const moves = x !== this.#goal.x || y !== this.#goal.y || width !== this.#goal.width;
    if (slides && !moves) return;
    this.#goal = goal;
    this.#slide?.stop();
    if (!slides) {
      Object.assign(this, goal);
      return;
    }
    const slide = tween<GridCell>(this);
    if (y !== this.y && Math.abs(x - this.x) > 3 * stepX) {
      slide
        .to(HOP, { scale: 0 }, 'quadIn')
        .set({ ...goal, scale: 0 })
        .to(HOP, { scale: 1 }, 'quadOut');
    } else {
      slide.to(SLIDE, goal, 'quadOut');
    }
    this.#slide = slide.start();
  }

  /** The picture is off its card: in a hand or in the air. */
  get lifted(): boolean {
    return this.figure.parent !== this.#seat;
  }

  /** Takes the picture into a layer, where it stands on the screen. */
  lift(layer: Node): PieceView {
    const { figure } = this;
    this.#act?.stop();
    const { x, y } = layer.fromWorld(figure.toWorld());
    const scale = this.lifted ? figure.scale : this.#seat.scale;
    layer.add(figure).place(x, y);
    figure.scale = scale;
    this.opacity = 130;
    this.#badge.opacity = 0;
    return figure;
  }

  /** Where the picture would rest, seen from the layer that it flies in. */
  #homeIn(layer: Node): Goal {
    const { x, y } = layer.fromWorld(this.#seat.toWorld());
    return { x, y, scale: this.#seat.scale };
  }

  /** The lifted picture flies home. */
  flyHome(): void {
    const layer = this.figure.parent!;
    this.#play(
      flyTo(
        this.figure,
        () => this.#homeIn(layer),
        FLIGHT,
        () => this.rest(),
      ),
    );
  }

  /** An automatic merge: the picture flies onto another cell, unless something comes between. */
  flyOnto(target: GridCell, layer: Node, landed: () => void): void {
    this.lift(layer);
    this.#pairUp(target);
    this.#play(
      flyTo(
        this.figure,
        () => target.#homeIn(layer),
        FLIGHT,
        () => {
          this.#pairUp(undefined);
          landed();
        },
        // It arrives at speed, so that the two don't hide each other.
        'quadIn',
      ),
    );
  }

  #pairUp(partner: GridCell | undefined): void {
    if (this.#partner) this.#partner.autoing = false;
    this.#partner = partner;
    this.autoing = partner !== undefined;
    if (partner) partner.autoing = true;
  }

  /** A piece that was elsewhere flies onto this card. */
  comeFrom(layer: Node, at: Point): void {
    const { x, y } = layer.fromWorld(at);
    this.lift(layer).place(x, y);
    this.figure.active = true;
    this.flyHome();
  }

  /** The picture has gone elsewhere; the card follows. */
  hide(): void {
    this.figure.active = false;
  }

  /** Back onto its card at once; whatever the picture did ends. */
  rest(): void {
    this.#pairUp(undefined);
    this.#act?.stop();
    this.#seat.add(this.figure).place(0, 0);
    this.figure.scale = 1;
    this.figure.active = true;
    this.opacity = 255;
    this.#badge.opacity = 255;
  }

  /** A new picture pops up. */
  pop(from = 0.5): void {
    if (this.lifted) return;
    this.figure.scale = from;
    this.#play(tween(this.figure).to(0.2, { scale: 1.1 }, 'quadOut').to(0.1, { scale: 1 }).start());
  }

  /**
   * A new piece jumps out of the build button, a point of the screen, and pops when it lands. It belongs to its card all
   * the while: a finger can take it on the way.
   */
  leap(from: Point): void {
    if (this.lifted) return;
    const { figure } = this;
    const { x, y } = this.#seat.fromWorld(from);
    figure.place(x, y);
    figure.scale = 0.55;
    this.#play(
      tween(figure)
        .to(LEAP, { x: 0, y: 0, scale: 1 }, 'quadOut')
        .to(0.05, { scaleX: 1.22, scaleY: 0.84 }, 'quadOut')
        .to(0.07, { scaleX: 0.94, scaleY: 1.12 })
        .to(0.07, { scaleX: 1, scaleY: 1 })
        .start(),
    );
  }

  /** A merge has landed here: the grown piece shows itself above its neighbours. */
  grow(lights: MergeLights): void {
    this.rest();
    this.show(this.piece);
    this.parent?.add(this);
    this.#play(lights.present(this.figure));
  }

  /** It grows a little towards a piece that would merge with it. */
  invite(on: boolean): void {
    if (this.lifted) return;
    this.figure.place(0, 0);
    this.#play(
      tween(this.figure)
        .to(0.1, { scale: on ? 1.2 : 1 }, 'quadOut')
        .start(),
    );
  }

  /** The card shrinks away, and so does its picture; from the hand it falls onto what lies beneath. */
  leave(gone: () => void): void {
    this.#pairUp(undefined);
    this.#slide?.stop();
    this.#slide = tween<GridCell>(this).to(0.12, { scale: 0 }, 'quadIn').call(gone).start();
    const { figure } = this;
    this.#play(
      tween(figure)
        .by(0.1, { scale: -figure.scale, y: this.lifted ? -46 : 0 }, 'quadIn')
        .start(),
    );
  }

  #play(act: Act): void {
    this.#act?.stop();
    this.#act = act;
  }

  /** Lit where the held piece could merge, dark where not. */
  mark(look: Look): void {
    const tint = look === 'dark' ? BACK : 0xffffff;
    this.tint = tint;
    this.#badge.tint = tint;
    this.figure.mark = look === 'lit' ? 'normal' : look;
    this.#light?.destroy();
    this.#light = look === 'lit' ? this.add(new MergePlace(this.width, this.height), 0) : undefined;
  }

  /** The player holds a piece that would merge with this one. */
  get isWanted(): boolean {
    return this.#light !== undefined;
  }
}
