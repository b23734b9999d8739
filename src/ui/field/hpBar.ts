import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** How fast the lost part shrinks per tick: by `least` of the full bar, plus `share` of its own length. */
const DRAIN = { least: 0.004, share: 0.05 };
/** Share of the full bar that refills per tick. */
const FILL = 0.03;
const BORDER = 3;
const SHIELD_TINT = 0x62b8ff;

/** A bar for hit points. Behind the current value it briefly shows what was just lost. */
export class HpBar extends Node {
  private readonly _frame = this.add(new Sprite('hp/frame'));
  private readonly _trail = this.add(new Sprite('hp/trail'));
  private readonly _fill = this.add(new Sprite('hp/fill'));
  private _fillShare = 1;
  private _trailShare = 1;

  constructor(height: number) {
    super();
    this.height = height;
    this._frame.height = height;
    for (const part of [this._trail, this._fill]) {
      part.anchorX = 0;
      part.height = height - 2 * BORDER;
    }
  }

  set length(length: number) {
    this._frame.width = length;
    for (const part of [this._trail, this._fill]) {
      part.width = length - 2 * BORDER;
      part.x = BORDER - length / 2;
    }
  }

  /** Switches between hit points and a shield, which takes the damage before them. */
  set shielded(shielded: boolean) {
    this._fill.picture = shielded ? 'hp/trail' : 'hp/fill';
    this._fill.tint = shielded ? SHIELD_TINT : 0xffffff;
  }

  /** Shows a share at once, without animation. */
  reset(share: number): void {
    this._fillShare = share;
    this._trailShare = share;
    this._draw();
  }

  /**
   * Moves the bar towards `share` by one tick. A loss shows at once and leaves a trail that shrinks slowly; a gain
   * fills the bar slowly.
   */
  follow(share: number): void {
    const lost = this._trailShare - share;
    this._fillShare = Math.min(share, this._fillShare + FILL);
    this._trailShare = Math.max(this._fillShare, lost > 0 ? this._trailShare - DRAIN.least - DRAIN.share * lost : 0);
    this._draw();
  }

  private _draw(): void {
    this._fill.scaleX = this._fillShare;
    this._trail.scaleX = this._trailShare;
  }
}
