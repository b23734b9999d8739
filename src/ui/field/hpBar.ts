import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** How fast the lost part shrinks per tick: by `least` of the full bar, plus `share` of its own length. */
const DRAIN = { least: 0.004, share: 0.05 };
/** Share of the full bar that refills per tick. */
const FILL = 0.03;
const EDGE = 3;
const SHIELD = 0x62b8ff;

/** A bar for hit points. Behind the current value it briefly shows what was just lost. */
export class HpBar extends Node {
  private readonly _frame = this.add(new Sprite('hp/frame'));
  private readonly _lost = this.add(new Sprite('hp/trail'));
  private readonly _left = this.add(new Sprite('hp/fill'));
  private _leftShare = 1;
  private _lostShare = 1;

  constructor(height: number) {
    super();
    this.height = height;
    this._frame.height = height;
    for (const part of [this._lost, this._left]) {
      part.anchorX = 0;
      part.height = height - 2 * EDGE;
    }
  }

  set length(length: number) {
    this._frame.width = length;
    for (const part of [this._lost, this._left]) {
      part.width = length - 2 * EDGE;
      part.x = EDGE - length / 2;
    }
  }

  /** Switches between hit points and a shield, which takes the damage before them. */
  set shielded(shielded: boolean) {
    this._left.picture = shielded ? 'hp/trail' : 'hp/fill';
    this._left.tint = shielded ? SHIELD : 0xffffff;
  }

  /** Shows a share at once, without animation. */
  reset(share: number): void {
    this._leftShare = share;
    this._lostShare = share;
    this._draw();
  }

  /**
   * Moves the bar towards `share` by one tick. A loss shows at once and leaves a trail that shrinks slowly; a gain
   * fills the bar slowly.
   */
  follow(share: number): void {
    const lost = this._lostShare - share;
    this._leftShare = Math.min(share, this._leftShare + FILL);
    this._lostShare = Math.max(this._leftShare, lost > 0 ? this._lostShare - DRAIN.least - DRAIN.share * lost : 0);
    this._draw();
  }

  private _draw(): void {
    this._left.scaleX = this._leftShare;
    this._lost.scaleX = this._lostShare;
  }
}
