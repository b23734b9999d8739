import { MARK } from '../../data/marks.ts';
import type { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { HpBar } from './hpBar.ts';
import type { MonsterLook } from './monsterView.ts';

/** Status marks, the most important first, and the tint that a status gives to the body. */
const MARKS: readonly (readonly [bits: number, picture: string, tint?: number])[] = [
  [MARK.freeze, 'mark/freeze', 0xaee0ff],
  [MARK.stun, 'mark/stun'],
  [MARK.paralysis, 'mark/paralysis', 0xfff08a],
  [MARK.target, 'mark/target'],
  [MARK.poison, 'mark/poison', 0xd2ffa8],
  [MARK.slow, 'mark/slow'],
  [MARK.burn, 'mark/burn', 0xffc9a3],
  [MARK.fire, 'mark/fire'],
  [MARK.claw, 'mark/claw'],
];
/** Minimum scale of a mark on the screen, for small fields. */
const MIN_MARK_SCALE = 0.66;
/** Minimum number of ticks for which a mark stays, so that quickly changing states don't make it flicker. */
const MIN_MARK_TICKS = 24;

/** Number of ticks in which bar and mark fade in or out when another monster stops or starts covering them. */
const FADE_TICKS = 10;

const WHITE = 0xffffff;

/** The signs above a monster: its health bar and a mark for its status. */
export class MonsterSigns {
  /** False hides bar and mark, because those of a monster in front would cover them. */
  visible = true;
  /** Tint of the monster's body for its current status. */
  tint = WHITE;
  private readonly _bar: HpBar;
  private readonly _mark: Sprite;
  private _visibility = 1;
  private _shielded = false;
  private _shownMarks = -1;
  private _markedAt = 0;
  private _ticks = 0;

  constructor(monster: Node) {
    this._bar = monster.add(new HpBar(14));
    this._mark = monster.add(new Sprite());
  }

  /** Prepares the signs for another monster. `head` is the height of its head. */
  reset(hpPer: number, width: number, head: number, fieldScale: number): void {
    this._bar.length = width;
    this._bar.y = head + 6;
    this._bar.reset(hpPer);
    this._mark.place(-width / 2, this._bar.y);
    this._mark.scale = Math.max(0.8, MIN_MARK_SCALE / fieldScale);
    this._mark.opacity = 255;
    this.visible = true;
    this._visibility = 1;
    this._ticks = 0;
    this._showMark(0);
  }

  /** Updates the signs. Call it once per tick. */
  draw(monster: MonsterLook): void {
    this._ticks++;
    this._showHp(monster);
    this._fade();
    if (monster.marks !== this._shownMarks && this._ticks >= this._markedAt + MIN_MARK_TICKS)
      this._showMark(monster.marks);
  }

  hide(): void {
    this._bar.opacity = 0;
    if (this._shownMarks !== 0) this._showMark(0);
  }

  private _showHp({ hpPer, hpTime, shield = 0, fullShield = 1 }: MonsterLook): void {
    const shielded = shield > 0;
    if (shielded !== this._shielded) {
      this._shielded = shielded;
      this._bar.shielded = shielded;
      this._bar.reset(hpPer);
    }
    if (shielded) {
      this._bar.opacity = 255;
      this._bar.follow(shield / fullShield);
      return;
    }
    this._bar.opacity = hpTime > 20 ? 255 : 12.75 * hpTime;
    if (hpTime > 0) this._bar.follow(hpPer);
    else this._bar.reset(hpPer);
  }

  /** Fades bar and mark in or out. Must run after `_showHp`, which sets the opacity of the bar. */
  private _fade(): void {
    const target = this.visible ? 1 : 0;
    if (this._visibility !== target) {
      this._visibility += Math.max(-1 / FADE_TICKS, Math.min(1 / FADE_TICKS, target - this._visibility));
      this._mark.opacity = 255 * this._visibility;
    }
    if (this._visibility < 1) this._bar.opacity *= this._visibility;
  }

  /** Shows the mark of the most important status. The tint of the body may come from another status. */
  private _showMark(marks: number): void {
    this._shownMarks = marks;
    this._markedAt = this._ticks;
    let markPicture = '';
    let bodyTint: number | undefined;
    for (const [bits, picture, tint] of MARKS) {
      if ((marks & bits) === 0) continue;
      markPicture ||= picture;
      bodyTint ??= tint;
    }
    this.tint = bodyTint ?? WHITE;
    this._mark.picture = markPicture;
  }
}
