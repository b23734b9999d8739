import { random } from '../../core/chance.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { tip } from '../../core/tip.ts';
import { type MatchSetup, rankOf } from '../../data/matches.ts';
import { after, type Cancel } from '../../engine/clock.ts';
import { host } from '../../host/index.ts';
import { settings } from '../../settings.ts';
import { GameAudio, Global, PlayerInfo } from '../../singletons.ts';
import { endBy, hasServer } from '../net/askServer.ts';
import { LEFT, Online } from '../net/online.ts';
import { rulesHash } from '../net/rulesHash.ts';
import { openSocket, ServerConnection } from '../net/serverConnection.ts';
import { challenger } from './me.ts';
import { Practice } from './practice.ts';
import type { Referee } from './referee.ts';
import { tellLeft } from './settle.ts';

/** Seconds to wait for the server's answer. It needs a second more to tell how an earlier match has ended. */
const ANSWER = 2;
/**
 * Seconds until the computer may become the opponent: without a server, and with one, by the player's level. After that
 * there is a chance each second.
 */
const ALONE = 3;
const PATIENT = { beginner: 6, others: 12 };
const CHANCE = 0.3;
const READY = 0.3;
/** Seconds to wait for the server's permission to play against the computer. */
const UNANSWERED = 5;
/** Seconds for which new searches are blocked after the server refuses one. */
const BLOCKED = 10;

let refusal: string | undefined;

function refuse(text: string): void {
  refusal = text;
  tip(text, 2);
  after(BLOCKED, () => {
    refusal = undefined;
  });
}

/** Shows the countdown to the match. */
function countDown(seconds: number): void {
  GameAudio?.playEff('pvp_daojishi');
  tip(`准备开始${seconds}`);
}

export interface SeekingEvents {
  /** An opponent was found. The search can't be cancelled any more. */
  found(): void;
  meets(referee: Referee): void;
  /** The search has failed. `letDown`: only because the opponent left, so search again. */
  fails(letDown?: boolean): void;
}

let running: OpponentSearch | undefined;
/** Host whose events `listen` already handles. Listeners can't be removed, so all searches share them. */
let heard: typeof host | undefined;

function listen(): void {
  if (heard === host) return;
  heard = host;
  host.lifecycle.onHide(() => running?.hide());
  host.lifecycle.onShow(() => running?.show());
}

/** One search for an opponent: a player on the server, or else the computer. All its timers stop when it ends. */
export class OpponentSearch {
  /** Seconds since the search began. */
  seconds = 0;
  readonly #events: SeekingEvents;
  readonly #timers = new Set<Cancel>();
  #line: ServerConnection | undefined;
  #found = false;
  /** Whether the game is in the background. */
  #hidden = false;
  /** When the server was first asked for a match against the computer, in `seconds`. */
  #asked: number | undefined;
  #over = false;

  constructor(events: SeekingEvents) {
    this.#events = events;
    running = this;
    listen();
    if (hasServer()) this.#connect();
    else if (Global.test) this.#after(READY, () => this.#meetComputer());
    this.#after(1, () => this.#tick());
  }

  #after(seconds: number, action: () => void): void {
    const cancel = after(seconds, () => {
      this.#timers.delete(cancel);
      action();
    });
    this.#timers.add(cancel);
  }

  #tick(): void {
    this.seconds++;
    if (this.#found) return;
    this.#after(1, () => this.#tick());
    if (this.#hidden) return;
    const patience = matchLevel() <= 2 ? PATIENT.beginner : PATIENT.others;
    if (this.seconds < (this.#line ? patience : ALONE) || random() >= CHANCE) return;
    this.#asked ??= this.seconds;
    // If the server doesn't answer, start the match against the computer without it.
    if (this.#line && this.seconds - this.#asked < UNANSWERED) this.#line.send('player_changeDanJi', '');
    else this.#meetComputer();
  }

  /** Closes the connection, so that nobody is matched with a player whose game is in the background. */
  hide(): void {
    if (this.#found || !this.#line) return;
    this.#hidden = true;
    this.#line.close();
  }

  show(): void {
    if (!this.#hidden) return;
    this.#hidden = false;
    this.#connect();
  }

  #connect(): void {
    this.#asked = undefined;
    const { userData } = PlayerInfo;
    const { id } = userData;
    const { online: match } = userData.pvpData;
    const { entry } = challenger();
    const { name, ...rest } = entry;
    const line = new ServerConnection(
      openSocket!,
      settings.pvpServer,
      id,
      () => line.send('login', { id, name, rules: rulesHash, match }),
      // If the connection was never established, play against the computer instead of reporting a disconnect.
      () => (answered ? this.#lose('您掉线了') : this.#alone()),
    );
    this.#line = line;
    let answered = false;
    this.#after(match ? ANSWER + 1 : ANSWER, () => {
      if (!answered && this.#line === line) this.#alone();
    });
    Object.assign(line.handlers, {
      userInfo: (answer) => {
        const { canEnter, msg } = answer;
        if (!canEnter && !msg) return;
        answered = true;
        tellLeft(endBy(match, answer));
        if (canEnter) {
          const more = { id, openId: userData.openId, expLv: matchLevel(), dw: rankOf(entry.lv).index };
          this.#after(READY, () => line.send('player_ready', { ...rest, ...more }));
        } else this.#refused(msg!);
      },
      findPlayer: () => this.#find(),
      start: countDown,
      startBP: countDown,
      playerChangeDanJi: (rules) => this.#meetComputer(rules),
      gameBanPick: (data) => this.#meet(new Online(line, data)),
      errorOut: (text) => this.#lose(text),
      playerLeaveRoom: () => this.#lose(LEFT, true),
    } satisfies ServerConnection['handlers']);
  }

  /** Continues without a server. The opponent will be the computer. */
  #alone(): void {
    this.#line?.close();
    this.#line = undefined;
  }

  #refused(text: string): void {
    this.#end();
    this.#line?.close();
    refuse(text);
    this.#events.fails();
  }

  #lose(text: string, letDown?: boolean): void {
    if (this.#over) return;
    this.#end();
    this.#line?.close();
    tip(text, 2);
    this.#events.fails(letDown);
  }

  #find(): void {
    if (this.#found) return;
    this.#found = true;
    this.#events.found();
  }

  #meetComputer(rules?: Partial<MatchSetup>): void {
    if (this.#found) return;
    this.#alone();
    this.#find();
    this.#after(1, () => this.#meet(new Practice(challenger(), rules)));
  }

  #meet(referee: Referee): void {
    this.#find();
    this.#end();
    this.#events.meets(referee);
  }

  #end(): void {
    this.#over = true;
    running = undefined;
    for (const cancel of this.#timers) cancel();
    this.#timers.clear();
  }

  /** Cancels the search. Returns false if it has only just begun or an opponent was found. */
  cancel(): boolean {
    if (this.#found || this.seconds < 1) return false;
    this.#end();
    this.#line?.send('player_leaveRoom', '');
    this.#line?.close();
    return true;
  }
}

/** Starts a search for an opponent. Returns undefined while searches are blocked. */
export function seek(events: SeekingEvents): OpponentSearch | undefined {
  if (!refusal) return new OpponentSearch(events);
  tip(refusal, 2);
  return undefined;
}
