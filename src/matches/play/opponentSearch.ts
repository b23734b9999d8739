import { random } from '../../core/chance.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { tip } from '../../core/tip.ts';
import { type MatchSetup, rankOf } from '../../data/matches.ts';
import { after, type Cancel, TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';
import { host } from '../../host/index.ts';
import { settings } from '../../settings.ts';
import { GameAudio, Global, PlayerInfo } from '../../singletons.ts';
import { hasServer, missedResultOf } from '../net/missedResult.ts';
import { OnlineReferee, OPPONENT_LEFT } from '../net/onlineReferee.ts';
import { rulesHash } from '../net/rulesHash.ts';
import { openSocket, ServerConnection } from '../net/serverConnection.ts';
import { ComputerReferee } from './computerReferee.ts';
import { myEntry, playerProfile } from './myEntry.ts';
import type { Referee } from './referee.ts';
import { settleLastMatch } from './settle.ts';

/** Seconds to wait for the server's answer. To tell how an earlier match has ended, the server needs a second more. */
const ANSWER_TIMEOUT = 2;
/**
 * Seconds until the computer may become the opponent: without a server, and with one, by the player's level. After that
 * there is a chance each second.
 */
const COMPUTER_AFTER = { withoutServer: 3, beginner: 6, others: 12 };
const COMPUTER_CHANCE = 0.3;
/** Seconds between the login and the entry into the queue. */
const READY_DELAY = 0.3;
/** Seconds to wait for the server's permission to play against the computer. */
const PERMISSION_TIMEOUT = 5;
/** Seconds for which new searches are blocked after the server refuses one. */
const BLOCKED_FOR = 10;

let refusal: string | undefined;

function blockSearches(text: string): void {
  refusal = text;
  tip(text, { timeScale: 2 });
  after(BLOCKED_FOR, () => {
    refusal = undefined;
  });
}

/** Shows the countdown to the match. */
function showCountdown(seconds: number): void {
  GameAudio?.playEff('pvp_daojishi');
  tip(`准备开始${seconds}`);
}

export interface SearchEvents {
  /** An opponent was found. The search can't be cancelled any more. */
  found(): void;
  /** The match can begin. */
  matchReady(referee: Referee): void;
  /** The search has failed. `opponentLeft`: only because the opponent left, so search again. */
  failed(opponentLeft?: boolean): void;
}

let currentSearch: OpponentSearch | undefined;
/** Host whose events `observeHost` already handles. Listeners can't be removed, so all searches share them. */
let observedHost: typeof host | undefined;

function observeHost(): void {
  if (observedHost === host) return;
  observedHost = host;
  host.lifecycle.onHide(() => currentSearch?.hide());
  host.lifecycle.onShow(() => currentSearch?.show());
}

/** One search for an opponent: a player on the server, or else the computer. All its timers stop when it ends. */
export class OpponentSearch {
  /** Seconds since the search began. */
  seconds: number;
  readonly #events: SearchEvents;
  /** Tick at which the search began, and its id on the server. */
  readonly begun: { readonly tick: number; readonly id: string };
  /** Whether it continues another search whose opponent left before the battle. Both have the same `begun`. */
  readonly #isContinued: boolean;
  readonly #timers = new Set<Cancel>();
  #connection: ServerConnection | undefined;
  #isMatched = false;
  /** Whether the game is in the background. */
  #isHidden = false;
  /** When the server was first asked for a match against the computer, in `seconds`. */
  #askedAt: number | undefined;
  #isOver = false;

  constructor(events: SearchEvents, previous?: OpponentSearch) {
    this.#events = events;
    this.#isContinued = previous !== undefined;
    this.begun = previous?.begun ?? { tick: tickCount(), id: String(random()) };
    this.seconds = Math.floor((tickCount() - this.begun.tick) / TICKS_PER_SECOND);
    currentSearch = this;
    observeHost();
    if (hasServer()) this.#connect();
    else if (Global.test) this.#after(READY_DELAY, () => this.#matchWithComputer());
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
    if (this.#isMatched) return;
    this.#after(1, () => this.#tick());
    if (this.#isHidden) return;
    if (this.seconds < this.#computerAfter()) return;
    // Players whose opponents have left must not wait longer than others.
    if (!this.#isContinued && random() >= COMPUTER_CHANCE) return;
    this.#askedAt ??= this.seconds;
    // If the server doesn't answer, start the match against the computer without it.
    if (this.#connection && this.seconds - this.#askedAt < PERMISSION_TIMEOUT)
      this.#connection.send('player_changeDanJi', '');
    else this.#matchWithComputer();
  }

  #computerAfter(): number {
    if (!this.#connection) return COMPUTER_AFTER.withoutServer;
    return matchLevel() <= 2 ? COMPUTER_AFTER.beginner : COMPUTER_AFTER.others;
  }

  /** Closes the connection, so that nobody is matched with a player whose game is in the background. */
  hide(): void {
    if (this.#isMatched || !this.#connection) return;
    this.#isHidden = true;
    this.#connection.close();
  }

  show(): void {
    if (!this.#isHidden) return;
    this.#isHidden = false;
    this.#connect();
  }

  #connect(): void {
    this.#askedAt = undefined;
    const { userData } = PlayerInfo;
    const { id } = userData;
    const { online: match } = userData.pvpData;
    const { name, ...loadout } = myEntry();
    const connection = new ServerConnection(
      openSocket!,
      settings.pvpServer,
      id,
      () => connection.send('login', { id, name, rules: rulesHash, match }),
      // If the connection was never established, play against the computer instead of reporting a disconnect.
      () => (answered ? this.#fail('您掉线了') : this.#disconnect()),
    );
    this.#connection = connection;
    let answered = false;
    this.#after(match ? ANSWER_TIMEOUT + 1 : ANSWER_TIMEOUT, () => {
      if (!answered && this.#connection === connection) this.#disconnect();
    });
    Object.assign(connection.handlers, {
      userInfo: (answer) => {
        const { canEnter, msg } = answer;
        if (!canEnter && !msg) return;
        answered = true;
        settleLastMatch(missedResultOf(match, answer));
        if (canEnter) {
          const more = {
            id,
            openId: userData.openId,
            expLv: matchLevel(),
            dw: rankOf(loadout.lv).index,
            search: this.begun.id,
          };
          this.#after(READY_DELAY, () => connection.send('player_ready', { ...loadout, ...more }));
        } else this.#handleRefusal(msg!);
      },
      findPlayer: () => this.#markMatched(),
      start: showCountdown,
      startBP: showCountdown,
      playerChangeDanJi: (rules) => this.#matchWithComputer(rules),
      gameBanPick: (data) => this.#startMatch(new OnlineReferee(connection, data)),
      errorOut: (text) => this.#fail(text),
      playerLeaveRoom: () => this.#fail(OPPONENT_LEFT, true),
    } satisfies ServerConnection['handlers']);
  }

  /** Continues without a server. The opponent will be the computer. */
  #disconnect(): void {
    this.#connection?.close();
    this.#connection = undefined;
  }

  #handleRefusal(text: string): void {
    this.#end();
    this.#connection?.close();
    blockSearches(text);
    this.#events.failed();
  }

  #fail(text: string, opponentLeft?: boolean): void {
    if (this.#isOver) return;
    this.#end();
    this.#connection?.close();
    tip(text, { timeScale: 2 });
    this.#events.failed(opponentLeft);
  }

  #markMatched(): void {
    if (this.#isMatched) return;
    this.#isMatched = true;
    this.#events.found();
  }

  #matchWithComputer(rules?: Partial<MatchSetup>): void {
    if (this.#isMatched) return;
    this.#disconnect();
    this.#markMatched();
    this.#after(1, () => this.#startMatch(new ComputerReferee(playerProfile(), rules)));
  }

  #startMatch(referee: Referee): void {
    this.#markMatched();
    this.#end();
    this.#events.matchReady(referee);
  }

  #end(): void {
    this.#isOver = true;
    currentSearch = undefined;
    for (const cancel of this.#timers) cancel();
    this.#timers.clear();
  }

  /** Cancels the search. Returns false if it has only just begun or an opponent was found. */
  cancel(): boolean {
    if (this.#isMatched || this.seconds < 1) return false;
    this.#end();
    this.#connection?.send('player_leaveRoom', '');
    this.#connection?.close();
    return true;
  }
}

/**
 * Starts a search for an opponent, or continues the previous one because its opponent left before the battle. Returns
 * undefined while searches are blocked.
 */
export function searchOpponent(events: SearchEvents, previous?: OpponentSearch): OpponentSearch | undefined {
  if (!refusal) return new OpponentSearch(events, previous);
  tip(refusal, { timeScale: 2 });
  return undefined;
}
