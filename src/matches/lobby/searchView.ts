import { eachTick } from '../../engine/component.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import type { ScreenArea } from '../../ui/fullScreenWindow.ts';
import type { OpponentSearch } from '../play/opponentSearch.ts';
import { arrangeLobby, type LobbyParts, OFFSCREEN_DISTANCE, SEARCHING, WAIT_SCALE } from './lobbyLayout.ts';

/** Before the panels move out, they move this far in the opposite direction. */
const WIND_UP = -10;
/** A ring starts every 42 ticks. */
const RING = { every: 42, from: 1, to: 4, opacity: 150 };
/** Degrees per tick: one turn per minute. */
const RAYS_SPEED = 360 / 3600;

/** Formats a time like 00:07, 1:05 or 12:00. */
function clockOf(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  return `${minutes || '00'}:${String(seconds % 60).padStart(2, '0')}`;
}

/**
 * Animates the lobby during a search: the panels move out, rings spread from the rank, and a clock counts the seconds.
 */
export class SearchView {
  readonly #parts: LobbyParts;
  #search: OpponentSearch | undefined;
  #space: ScreenArea | undefined;
  #distance = 0;
  #ticks = 0;
  #seconds = -1;

  constructor(parts: LobbyParts) {
    this.#parts = parts;
    eachTick(parts.hero, () => {
      parts.rays.angle -= RAYS_SPEED;
    });
    tween(parts.light).to(1.5, { opacity: 190 }, 'sineInOut').to(1.5, { opacity: 110 }, 'sineInOut').repeat().start();
    eachTick(parts.waitNode, () => this.#showTime());
    eachTick(parts.seekNode, () => this.#moveRings());
  }

  arrange(space: ScreenArea): void {
    this.#space = space;
    arrangeLobby(this.#parts, space, this.#distance);
  }

  /** Distance that the panels have moved out. */
  get distance(): number {
    return this.#distance;
  }
  set distance(distance: number) {
    this.#distance = distance;
    if (this.#space) this.arrange(this.#space);
  }

  begin(search: OpponentSearch): void {
    this.#search = search;
    this.#ticks = 0;
    const { waitTitle, waitDots, waitTime, cancelBtn, seekNode } = this.#parts;
    waitTitle.text = SEARCHING;
    for (const part of [waitDots, waitTime, cancelBtn, seekNode]) part.active = true;
    cancelBtn.enabled = true;
    this.#showTime();
    this.#moveRings();
    stopTweens(this);
    tween<SearchView>(this)
      .to(0.1, { distance: WIND_UP }, 'quadOut')
      .to(0.2, { distance: OFFSCREEN_DISTANCE }, 'quadIn')
      .start();
  }

  #showTime(): void {
    const seconds = this.#search?.seconds ?? 0;
    if (seconds === this.#seconds) return;
    this.#seconds = seconds;
    this.#parts.waitTime.text = clockOf(seconds);
    const dots = Math.max(0, seconds - 1) % 4;
    this.#parts.waitDots.children.forEach((dot, index) => {
      dot.active = index < dots;
    });
  }

  #moveRings(): void {
    this.#ticks++;
    const rings = this.#parts.seekNode.children;
    for (let i = 0; i < rings.length; i++) {
      const way = (this.#ticks / RING.every - i) / rings.length;
      const share = Math.max(0, way) % 1;
      rings[i].opacity = way < 0 ? 0 : RING.opacity * (1 - share);
      rings[i].scale = RING.from + (RING.to - RING.from) * share;
    }
  }

  /** Shows that an opponent was found. The search can't be cancelled any more. */
  showMatched(): void {
    const { waitTitle, waitDots, cancelBtn, seekNode, badge } = this.#parts;
    GameAudio?.playEff('shengxing');
    waitTitle.text = '已匹配到对手';
    for (const part of [waitDots, cancelBtn, seekNode]) part.active = false;
    tween(badge)
      .to(0.12, { scale: 1.25 * WAIT_SCALE }, 'quadOut')
      .to(0.3, { scale: WAIT_SCALE }, 'backOut')
      .start();
  }

  /** Brings the panels back. */
  end(): void {
    this.#search = undefined;
    for (const moving of [this, this.#parts.badge]) stopTweens(moving);
    this.#parts.seekNode.active = false;
    tween<SearchView>(this).to(0.25, { distance: 0 }, 'cubicOut').start();
  }
}
