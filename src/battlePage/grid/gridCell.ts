import { cannonId } from '../../core/cannonKinds.ts';
import { getPaoBgSpf, getPaoTypeIndex, getZhanLi } from '../../core/cannonRules.ts';
import { Digits } from '../../engine/digits.ts';
import { Node, type Point } from '../../engine/node.ts';
import { type Look, Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Global } from '../../singletons.ts';
import type { MergeLights } from '../../ui/mergeLights.ts';
import { DIMMED_TINT, PieceView } from '../../ui/pieceView.ts';
import { MergePlaceLight } from '../../ui/placeLight.ts';
import { onColour } from '../../ui/style.ts';
import type { Piece } from '../rules/board.ts';
import { starsOf, strengthOf } from '../rules/merging.ts';
import type { PageLayout } from '../rules/pages.ts';
import { flyTo, type Goal } from './flight.ts';

/** Scale of the pictures in the grid. They are drawn for the larger cells of the field. */
export const GRID_PICTURE_SCALE = 0.78;
/**
 * Scales of the badge with stars and level, and of a tower's score. They stay readable, because only cards narrower
 * than `cardWidth` have smaller ones. `corner` is the distance between the badge and the edges of its card.
 */
const BADGE = { scale: 1.1, scoreScale: 0.84, cardWidth: 80, corner: 20 };
/** Durations of the animations, in seconds. */
const SLIDE = 0.2;
const HOP = 0.1;
const FLIGHT = 0.2;
const LEAP = 0.14;
const STRENGTH = onColour(18);

interface Stoppable {
  stop(): void;
}

/** A piece in the merge grid: a card with a picture that can be lifted off and returns. */
export class GridCell extends Sprite {
  piece!: Piece;
  /** Position in the grid in reading order; -1 before it has one. */
  slot = -1;
  /** Part of an automatic merge. The player can't pick this piece up or drop another one on it. */
  inAutoMerge = false;
  /** The cell onto which this picture flies to merge. */
  #partner: GridCell | undefined;
  readonly figure = new PieceView();
  /** Holds the picture while it is on the card, and scales it for the page. */
  readonly #holder = this.add(new Node('holder'));
  readonly #typeBadge = this.add(new Sprite());
  readonly #strength = this.add(new Digits('', STRENGTH, 1));
  #mergeLight: MergePlaceLight | undefined;
  #size = 1;
  #goal = { x: 0, y: 0, width: 0 };
  #cardAnimation: Stoppable | undefined;
  #pictureAnimation: Stoppable | undefined;

  constructor() {
    super();
    this.#holder.add(this.figure);
  }

  show(piece: Piece): void {
    this.piece = piece;
    const { type, record } = piece;
    const { lv, d } = record;
    const star = starsOf(piece);
    const power = Global.tiaozhaning ? getZhanLi(cannonId(type, lv)) : undefined;
    this.figure.show({ type, lv, star, d, power });
    this.picture = `ui/cell-${getPaoBgSpf(type, star)}`;
    this.#typeBadge.picture = `ui/type-${getPaoTypeIndex(type, lv)}`;
    this.#strength.text = star > 0 && power === undefined ? `lv:${strengthOf(record)}` : '';
  }

  /** Scale of everything on the card. */
  get size(): number {
    return this.#size;
  }
  set size(size: number) {
    this.#size = size;
    const unit = GRID_PICTURE_SCALE * size;
    this.#holder.scale = unit;
    const { badge, score } = this.figure;
    const fit = Math.min(1, this.width / BADGE.cardWidth);
    const badgeScale = BADGE.scale * fit;
    const corner = BADGE.corner * badgeScale;
    badge.scale = badgeScale / unit;
    score.scale = (BADGE.scoreScale * fit) / unit;
    // On a tall card the picture is above the stars and the level.
    const raised = (this.height - 1.1 * this.width) / 2;
    this.#holder.y = raised;
    badge.place((this.width / 2 - corner) / unit, (corner - this.height / 2 - raised) / unit);
    // A small card has no space for the type and the strengthening level.
    const roomy = size > 0.95;
    this.#typeBadge.active = roomy;
    this.#strength.active = roomy;
    this.#typeBadge.place(15 - this.width / 2, this.height / 2 - 15);
    this.#strength.place(this.width / 2 - 8, this.height / 2 - 15);
  }

  /**
   * Moves the cell to its place on a page. If it `slides`, it moves there visibly; over a long distance it shrinks and
   * reappears instead.
   */
  moveTo({ width, height, scale, stepX }: PageLayout, { x, y }: Point, slides: boolean): void {
    // `size` has to come after width and height, because its setter uses them.
    const goal = { x, y, width, height, size: scale, scale: 1 };
    const moves = x !== this.#goal.x || y !== this.#goal.y || width !== this.#goal.width;
    if (slides && !moves) return;
    this.#goal = goal;
    this.#cardAnimation?.stop();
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
    this.#cardAnimation = slide.start();
  }

  /** Whether the picture has left the card, because it is dragged or flying. */
  get lifted(): boolean {
    return this.figure.parent !== this.#holder;
  }

  /** Moves the picture to another layer without changing its position on the screen. */
  lift(layer: Node): PieceView {
    const { figure } = this;
    this.#pictureAnimation?.stop();
    const { x, y } = layer.fromWorld(figure.toWorld());
    const scale = this.lifted ? figure.scale : this.#holder.scale;
    layer.add(figure).place(x, y);
    figure.scale = scale;
    this.opacity = 130;
    this.#typeBadge.opacity = 0;
    return figure;
  }

  /** Returns the place of the picture on this card, in the coordinates of a layer. */
  #placeIn(layer: Node): Goal {
    const { x, y } = layer.fromWorld(this.#holder.toWorld());
    return { x, y, scale: this.#holder.scale };
  }

  /** Lets the lifted picture fly back to its card. */
  flyHome(): void {
    const layer = this.figure.parent!;
    this.#playOnPicture(
      flyTo(
        this.figure,
        () => this.#placeIn(layer),
        FLIGHT,
        () => this.reset(),
      ),
    );
  }

  /** Lets the picture fly onto another cell to merge. `landed` isn't called if the flight is interrupted. */
  flyOnto(target: GridCell, layer: Node, landed: () => void): void {
    this.lift(layer);
    this.#setPartner(target);
    this.#playOnPicture(
      flyTo(
        this.figure,
        () => target.#placeIn(layer),
        FLIGHT,
        () => {
          this.#setPartner(undefined);
          landed();
        },
        // The picture is fastest at the end, so that the two overlap only for a moment.
        'quadIn',
      ),
    );
  }

  #setPartner(partner: GridCell | undefined): void {
    if (this.#partner) this.#partner.inAutoMerge = false;
    this.#partner = partner;
    this.inAutoMerge = partner !== undefined;
    if (partner) partner.inAutoMerge = true;
  }

  /** Lets the picture fly onto this card from a point on the screen. */
  flyInFrom(layer: Node, at: Point): void {
    const { x, y } = layer.fromWorld(at);
    this.lift(layer).place(x, y);
    this.figure.active = true;
    this.flyHome();
  }

  /** Hides the picture, because the piece is now somewhere else. The card is removed afterwards. */
  hide(): void {
    this.figure.active = false;
  }

  /** Stops all animations and puts the picture back onto its card. */
  reset(): void {
    this.#setPartner(undefined);
    this.#pictureAnimation?.stop();
    this.#holder.add(this.figure).place(0, 0);
    this.figure.scale = 1;
    this.figure.active = true;
    this.opacity = 255;
    this.#typeBadge.opacity = 255;
  }

  /** Plays the animation for a new picture. */
  pop(from = 0.5): void {
    if (this.lifted) return;
    this.figure.scale = from;
    this.#playOnPicture(tween(this.figure).to(0.2, { scale: 1.1 }, 'quadOut').to(0.1, { scale: 1 }).start());
  }

  /**
   * Lets a new piece jump onto its card from the build button, a point on the screen. It belongs to its card from the
   * start, so the player can pick it up during the jump.
   */
  jumpFrom(from: Point): void {
    if (this.lifted) return;
    const { figure } = this;
    const { x, y } = this.#holder.fromWorld(from);
    figure.place(x, y);
    figure.scale = 0.55;
    this.#playOnPicture(
      tween(figure)
        .to(LEAP, { x: 0, y: 0, scale: 1 }, 'quadOut')
        .to(0.05, { scaleX: 1.22, scaleY: 0.84 }, 'quadOut')
        .to(0.07, { scaleX: 0.94, scaleY: 1.12 })
        .to(0.07, { scaleX: 1, scaleY: 1 })
        .start(),
    );
  }

  /** Shows the merged piece with an animation above the cells around it. */
  showMerged(lights: MergeLights): void {
    this.reset();
    this.show(this.piece);
    this.parent?.add(this);
    this.#playOnPicture(lights.present(this.figure));
  }

  /** Enlarges the picture while the player holds a piece over it that can merge with it. */
  enlarge(on: boolean): void {
    if (this.lifted) return;
    this.figure.place(0, 0);
    this.#playOnPicture(
      tween(this.figure)
        .to(0.1, { scale: on ? 1.2 : 1 }, 'quadOut')
        .start(),
    );
  }

  /** Removes the card with an animation. A dragged picture falls down while it shrinks. */
  vanish(gone: () => void): void {
    this.#setPartner(undefined);
    this.#cardAnimation?.stop();
    this.#cardAnimation = tween<GridCell>(this).to(0.12, { scale: 0 }, 'quadIn').call(gone).start();
    const { figure } = this;
    this.#playOnPicture(
      tween(figure)
        .by(0.1, { scale: -figure.scale, y: this.lifted ? -46 : 0 }, 'quadIn')
        .start(),
    );
  }

  /** Replaces the current animation of the picture. */
  #playOnPicture(animation: Stoppable): void {
    this.#pictureAnimation?.stop();
    this.#pictureAnimation = animation;
  }

  /** Highlights the card if the dragged piece can merge with it, or darkens it if not. */
  mark(look: Look): void {
    const tint = look === 'dark' ? DIMMED_TINT : 0xffffff;
    this.tint = tint;
    this.#typeBadge.tint = tint;
    this.figure.mark = look === 'lit' ? 'normal' : look;
    this.#mergeLight?.destroy();
    this.#mergeLight = look === 'lit' ? this.add(new MergePlaceLight(this.width, this.height), 0) : undefined;
  }

  /** Whether the player drags a piece that can merge with this one. */
  get isMergeTarget(): boolean {
    return this.#mergeLight !== undefined;
  }
}
