import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** Shares of the full hit points by which the lost part shrinks in a tick: at least, and of what is left. */
const DRAIN = { least: 0.004, share: 0.05 };
/** Share that fills in a tick. */
const FILL = 0.03;
const EDGE = 3;
const SHIELD = 0x62b8ff;

/** Hit points: what is left, and behind that what was just lost. */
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

  /** In place of the hit points it shows a shield before them. */
  set shielded(shielded: boolean) {
    this._left.picture = shielded ? 'hp/trail' : 'hp/fill';
    this._left.tint = shielded ? SHIELD : 0xffffff;
  }

  /** Shows a share at once. */
  reset(share: number): void {
    this._leftShare = share;
    this._lostShare = share;
    this._draw();
  }

  /** A tick on the way to a share: what is lost goes slowly, what is gained comes slowly. */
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
