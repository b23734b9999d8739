import { kindOf } from '../../core/cannonKinds.ts';
import { tip } from '../../core/tip.ts';
import { matchKinds } from '../../data/matches.ts';
import { after, TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio, Main } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { continueSearch } from '../lobby/pvpWindow.ts';
import type { Bans, Referee } from '../play/referee.ts';
import { arrangeBan, type BanParts, banLayout, PLATE, VERSUS } from './banLayout.ts';

/** Seconds until a new screen is fully visible. */
const FADE_IN = 0.2;
/** Minimum ticks between two taps. An accidental double tap would undo the choice. */
const TAP_PAUSE = 0.25 * TICKS_PER_SECOND;
/** Seconds left from which the clock draws attention. */
const HURRY_FROM = 3;

const TURNS = {
  mine: { title: '请选择禁用炮台', button: '确认禁用' },
  theirs: { title: '等待对手选择', button: '对手选择中' },
  done: { title: '等待开始', button: '等待开始中' },
} as const;

/** Plays the opening animation, in which the players' plates collide. */
function playOpening({ mePlate, otherPlate, versus }: BanParts): void {
  versus.scale = 0;
  for (const plate of [mePlate, otherPlate]) {
    const side = Math.sign(plate.x);
    plate.x = side * (PLATE + 500);
    tween(plate)
      .to(0.3, { x: side * (PLATE - 10) }, 'sineOutIn')
      .to(0.06, { x: side * (PLATE + 5) })
      .to(0.06, { x: side * PLATE })
      .start();
  }
  tween(versus)
    .wait(0.28)
    .to(0.12, { scale: 1.5 * VERSUS }, 'quadOut')
    .to(0.2, { scale: VERSUS }, 'backOut')
    .start();
}

/** The ban screen: both players ban cannons in turn. */
class BanScreen {
  readonly window: FullScreenWindow;
  readonly #parts: BanParts;
  readonly #referee: Referee;
  /** Undefined until both players are ready. */
  #bans: Bans | undefined;
  #tappedAt = 0;
  #battleStarted = false;

  constructor(referee: Referee) {
    const { node, parts } = banLayout();
    this.#referee = referee;
    this.#parts = parts;
    this.window = new FullScreenWindow(node, (space) => arrangeBan(parts, space));
    const { me, players } = referee;
    parts.meWho.show(players[me - 1]);
    parts.otherWho.show(players[2 - me]);
    for (const [index, cell] of parts.cells.items.entries()) {
      const id = matchKinds[index];
      const { type, lv } = kindOf(id);
      cell.show(type, lv, Main.getAttrById(id)!.name);
      cell.isEnabled = () => this.#mayTap();
      cell.tapped = () => this.#toggle(index + 1);
    }
    parts.okBtn.tapped = () => this.#confirm();
    this.#showTurn();

    const nothing = () => {};
    referee.listener = {
      bansChanged: (bans) => this.#showBans(bans),
      countdown: (seconds, until) => this.#showCountdown(seconds, until),
      battleStarts: (record) => {
        this.#battleStarted = true;
        Main.open('zhandou', record, referee);
        after(FADE_IN, () => this.window.close());
      },
      frameArrived: nothing,
      ended: nothing,
      cancelled: (reason, opponentLeft) => {
        // The battle screen is already opening and handles this as well.
        if (this.#battleStarted) return;
        tip(reason, { timeScale: 2 });
        this.window.close(opponentLeft ? continueSearch : undefined);
      },
    };
    this.window.onClosed(() => {
      if (!this.#battleStarted) referee.leave();
    });
    GameAudio?.playEff('pvp_enterBanPick');
    playOpening(parts);
    after(FADE_IN, () => referee.banScreenReady());
  }

  get #turn(): Bans['turn'] {
    return this.#bans?.turn ?? 1;
  }

  get #isMyTurn(): boolean {
    return this.#turn === this.#referee.me;
  }

  /* Player actions */

  #mayTap(): boolean {
    return this.#isMyTurn && tickCount() - this.#tappedAt >= TAP_PAUSE;
  }

  /** Returns true if a tap has no effect, and tells the player why. */
  #refuses(kind?: number): boolean {
    this.#tappedAt = tickCount();
    const opponentBans = this.#bans?.bans[2 - this.#referee.me];
    const refusal = !opponentBans
      ? '等待对手加载中'
      : kind && opponentBans.includes(kind)
        ? '不能改变对手的选择'
        : undefined;
    if (refusal) tip(refusal);
    return refusal !== undefined;
  }

  #toggle(kind: number): void {
    if (!this.#refuses(kind)) this.#referee.toggleBan(kind);
  }

  #confirm(): void {
    if (this.#mayTap() && !this.#refuses()) this.#referee.confirmBans();
  }

  /* Match events */

  #showBans(bans: Bans): void {
    this.#bans = bans;
    const { me } = this.#referee;
    for (const [index, cell] of this.#parts.cells.items.entries()) {
      const player = ([1, 2] as const).find((one) => bans.bans[one - 1].includes(index + 1));
      if (player) cell.owner = player === me ? 'me' : 'other';
      cell.state = !player ? 'free' : bans.turn > player ? 'banned' : 'chosen';
    }
    this.#showTurn();
  }

  #showTurn(): void {
    const { titleLb, okBtn, clock } = this.#parts;
    const { title, button } = TURNS[this.#isMyTurn ? 'mine' : this.#turn === 3 ? 'done' : 'theirs'];
    titleLb.text = title;
    okBtn.text = button;
    okBtn.enabled = this.#isMyTurn;
    clock.active = this.#turn < 3;
    titleLb.x = clock.active ? -58 : 0;
  }

  #pulse(sign: Node): void {
    stopTweens(sign);
    tween(sign).to(0.1, { scale: 1.35 }, 'quadOut').to(0.25, { scale: 1 }, 'backOut').start();
  }

  #showCountdown(seconds: number, until: 'turn' | 'start'): void {
    GameAudio?.playEff('pvp_daojishi');
    if (until === 'start') {
      this.#parts.titleLb.text = `准备开始${seconds}`;
      this.#pulse(this.#parts.titleLb);
      return;
    }
    const { clock, timeLb } = this.#parts;
    timeLb.text = seconds;
    if (seconds <= HURRY_FROM) this.#pulse(clock);
  }
}

/** Opens the ban screen. It continues to the battle by itself. */
export const banPick = (referee: Referee): GameWindow => new BanScreen(referee).window;
