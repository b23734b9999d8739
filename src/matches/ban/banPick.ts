import { kindOf } from '../../core/kinds.ts';
import { tip } from '../../core/tip.ts';
import { matchKinds } from '../../data/matches.ts';
import { after, TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio, Main } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { showWho } from '../battle/whoPlate.ts';
import { searchAgain } from '../lobby/pvpWindow.ts';
import type { Bans, Referee } from '../play/referee.ts';
import { arrangeBan, type BanParts, banLayout, PLATE, VERSUS } from './banLayout.ts';

/** Seconds until a new screen is fully visible. */
const RISEN = 0.2;
/** Minimum ticks between two taps. An accidental double tap would undo the choice. */
const REST = 0.25 * TICKS_PER_SECOND;
/** Seconds left from which the clock draws attention. */
const HURRY = 3;

const TURNS = {
  mine: { title: '请选择禁用炮台', button: '确认禁用' },
  theirs: { title: '等待对手选择', button: '对手选择中' },
  done: { title: '等待开始', button: '等待开始中' },
} as const;

/** Plays the opening animation, in which the players' plates collide. */
function meet({ mePlate, otherPlate, versus }: BanParts): void {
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
class BanPhase {
  readonly room: FullScreenWindow;
  readonly #parts: BanParts;
  readonly #referee: Referee;
  /** Undefined until both players are ready. */
  #bans: Bans | undefined;
  #tapped = 0;
  #begun = false;

  constructor(referee: Referee) {
    const { node, parts } = banLayout();
    this.#referee = referee;
    this.#parts = parts;
    this.room = new FullScreenWindow(node, (space) => arrangeBan(parts, space));
    const { me, players } = referee;
    showWho(parts.meWho, players[me - 1]);
    showWho(parts.otherWho, players[2 - me]);
    for (const [at, cell] of parts.cells.items.entries()) {
      const id = matchKinds[at];
      const { type, lv } = kindOf(id);
      cell.show(type, lv, Main.getAttrById(id)!.name);
      cell.open = () => this.#mayTap();
      cell.tapped = () => this.#choose(at + 1);
    }
    parts.okBtn.tapped = () => this.#confirm();
    this.#showTurn();

    const nothing = () => {};
    referee.listener = {
      bans: (bans) => this.#show(bans),
      count: (seconds, until) => this.#count(seconds, until),
      begins: (record) => {
        this.#begun = true;
        Main.open('zhandou', record, referee);
        after(RISEN, () => this.room.close());
      },
      frame: nothing,
      ends: nothing,
      cancelled: (why, letDown) => {
        // The battle screen is already opening and handles this as well.
        if (this.#begun) return;
        tip(why, 2);
        this.room.close(letDown ? searchAgain : undefined);
      },
    };
    this.room.onClosed(() => {
      if (!this.#begun) referee.leave();
    });
    GameAudio?.playEff('pvp_enterBanPick');
    meet(parts);
    after(RISEN, () => referee.join());
  }

  get #turn(): Bans['turn'] {
    return this.#bans?.turn ?? 1;
  }

  get #mine(): boolean {
    return this.#turn === this.#referee.me;
  }

  /* Player actions */

  #mayTap(): boolean {
    return this.#mine && tickCount() - this.#tapped >= REST;
  }

  /** Returns true if a tap has no effect, and tells the player why. */
  #refuses(kind?: number): boolean {
    this.#tapped = tickCount();
    const theirs = this.#bans?.bans[2 - this.#referee.me];
    const refusal = !theirs ? '等待对手加载中' : kind && theirs.includes(kind) ? '不能改变对手的选择' : undefined;
    if (refusal) tip(refusal);
    return refusal !== undefined;
  }

  #choose(kind: number): void {
    if (!this.#refuses(kind)) this.#referee.ban(kind);
  }

  #confirm(): void {
    if (this.#mayTap() && !this.#refuses()) this.#referee.confirmBan();
  }

  /* Match events */

  #show(bans: Bans): void {
    this.#bans = bans;
    const { me } = this.#referee;
    for (const [at, cell] of this.#parts.cells.items.entries()) {
      const player = ([1, 2] as const).find((one) => bans.bans[one - 1].includes(at + 1));
      if (player) cell.whose = player === me ? 'me' : 'other';
      cell.state = !player ? 'free' : bans.turn > player ? 'banned' : 'chosen';
    }
    this.#showTurn();
  }

  #showTurn(): void {
    const { titleLb, okBtn, clock } = this.#parts;
    const { title, button } = TURNS[this.#mine ? 'mine' : this.#turn === 3 ? 'done' : 'theirs'];
    titleLb.text = title;
    okBtn.text = button;
    okBtn.enabled = this.#mine;
    clock.active = this.#turn < 3;
    titleLb.x = clock.active ? -58 : 0;
  }

  #hurry(sign: Node): void {
    stopTweens(sign);
    tween(sign).to(0.1, { scale: 1.35 }, 'quadOut').to(0.25, { scale: 1 }, 'backOut').start();
  }

  #count(seconds: number, until: 'turn' | 'start'): void {
    GameAudio?.playEff('pvp_daojishi');
    if (until === 'start') {
      this.#parts.titleLb.text = `准备开始${seconds}`;
      this.#hurry(this.#parts.titleLb);
      return;
    }
    const { clock, timeLb } = this.#parts;
    timeLb.text = seconds;
    if (seconds <= HURRY) this.#hurry(clock);
  }
}

/** Opens the ban screen. It continues to the battle by itself. */
export const banPick = (referee: Referee): GameWindow => new BanPhase(referee).room;
