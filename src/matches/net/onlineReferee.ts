import { after, type Cancel, every } from '../../engine/clock.ts';
import { digest } from '../core/digest.ts';
import type { Input, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { Bans, MatchEnd, MatchListener, PlayerSummary, Referee } from '../play/referee.ts';
import { entryOf, type MatchId, type Pushes, TOUCH_ACTIONS } from './protocol.ts';
import type { ServerConnection } from './serverConnection.ts';

/** Frames between two progress reports to the server. */
const REPORT_INTERVAL = 120;
/** Seconds without a message after which the connection is dead. By then the server also counts this player as gone. */
const SILENCE_TIMEOUT = 30;
/** Interval in seconds at which the player is told that the game is waiting for the server. */
const WARNING_INTERVAL = 4;
const CONNECTION_LOST = '您掉线了';
export const OPPONENT_LEFT = '对方已离开';

const tagged = (tag: string, value: number): string => btoa(`${tag}_${value}`);

/** Runs a match on the server: sends the player's inputs and receives the frames. */
export class OnlineReferee implements Referee {
  readonly me: PlayerNumber;
  readonly players: readonly [PlayerSummary, PlayerSummary];
  matchId: MatchId | undefined;
  #listener: MatchListener | undefined;
  /** Tells a listener how the match has ended. Undefined while the match is running. */
  #notifyEnd: ((listener: MatchListener) => void) | undefined;
  readonly #connection: ServerConnection;
  #match: Match | undefined;
  #turn: Bans['turn'] = 1;
  #reportedAt = 0;
  readonly #stopWatching: Cancel;

  constructor(connection: ServerConnection, { index, name1, name2, lv1, lv2, zs1, zs2 }: Pushes['gameBanPick']) {
    this.#connection = connection;
    this.me = index === 0 ? 1 : 2;
    this.players = [
      { name: name1, lv: lv1, zs: zs1 },
      { name: name2, lv: lv2, zs: zs2 },
    ];
    connection.lost = () => {
      connection.close();
      this.#finish((listener) =>
        listener.connectionLost ? listener.connectionLost(CONNECTION_LOST) : listener.cancelled(CONNECTION_LOST),
      );
    };
    this.#stopWatching = every(1, () => {
      if (++connection.secondsSilent === SILENCE_TIMEOUT) connection.lost();
      else if (connection.secondsSilent % WARNING_INTERVAL === 0) this.#listener?.serverSilent?.();
    });
    Object.assign(connection.handlers, {
      waitBP: (seconds) => this.listener.countdown(seconds, 'turn'),
      start: (seconds) => this.listener.countdown(seconds, 'start'),
      startBP: (seconds) => this.listener.countdown(seconds, 'start'),
      gameBPInto: () => this.#showBans([], []),
      playerBanPic: ({ bp1, bp2 }) => this.#showBans(bp1, bp2),
      banPicEnd: ({ player, bp1, bp2 }) => {
        this.#turn = ([1, 2, 3] as const)[player];
        this.#showBans(bp1, bp2);
      },
      gameStart: (start) => this.#startBattle(start),
      gameUpdate: ({ data }) => this.listener.frameArrived(data),
      gameEnd: ({ player, isRenshu, taopao, showEnd }) => {
        if (taopao && !showEnd) this.#cancel(OPPONENT_LEFT);
        else this.#end({ loser: player, surrendered: Boolean(isRenshu || taopao) });
      },
      errorOut: (text) => this.#cancel(text),
      playerLeaveRoom: () => this.#cancel(OPPONENT_LEFT, true),
    } satisfies ServerConnection['handlers']);
  }

  get listener(): MatchListener {
    return this.#listener!;
  }
  /** The match may have ended while the next screen was still opening. Tell that screen as soon as it is ready. */
  set listener(listener: MatchListener) {
    this.#listener = listener;
    if (this.#notifyEnd) after(0, () => this.#notifyEnd!(listener));
  }

  /** Stops watching the connection, because the match is over. */
  #ignoreConnection(): void {
    this.#stopWatching();
    this.#connection.lost = () => {};
  }

  #finish(notifyEnd: (listener: MatchListener) => void): void {
    this.#ignoreConnection();
    this.#notifyEnd = notifyEnd;
    if (this.#listener) notifyEnd(this.#listener);
  }

  #end(end: MatchEnd): void {
    this.#finish((listener) => listener.ended(end));
  }

  #cancel(reason: string, opponentLeft?: boolean): void {
    this.#finish((listener) => listener.cancelled(reason, opponentLeft));
  }

  banScreenReady(): void {
    this.#connection.send('gameBPLoaded', '');
  }

  #showBans(bp1: number[], bp2: number[]): void {
    this.listener.bansChanged({ turn: this.#turn, bans: [bp1, bp2] });
  }

  toggleBan(kind: number): void {
    this.#connection.send('playerBanPick', kind);
  }

  confirmBans(): void {
    this.#connection.send('playerBanPickOk', '');
  }

  #startBattle(start: Pushes['gameStart']): void {
    this.matchId = start.match ?? start.at;
    const { rs, timeLimit, monsterMax, monsterJGPer, boxConfig, monsterData, bp1, bp2 } = start;
    this.listener.battleStarts({
      rs,
      gameTimeLimit: timeLimit || 300,
      monsterMax,
      monsterJGPer,
      boxConfig,
      monsterData,
      bp1,
      bp2,
      player1: entryOf(start, 1),
      player2: entryOf(start, 2),
      isPlayer1: this.me === 1,
      packs: [],
    });
  }

  battleReady(match: Match): void {
    this.#match = match;
    this.#connection.send('gameLoaded', '');
  }

  send(input: Input): void {
    const { me: player } = this;
    const [kind, value] = input;
    if (kind === 'skillUse') this.#connection.send(kind, { player, ...value });
    else if (kind === 'bdLvUp') this.#connection.send(kind, { player, index: value });
    else this.#connection.send(TOUCH_ACTIONS[kind], { player, loc: value });
  }

  /** Reports the player's progress from time to time. The frames arrive by themselves. */
  tick(): void {
    const match = this.#match;
    if (!match || match.time - this.#reportedAt < REPORT_INTERVAL) return;
    this.#reportedAt = match.time;
    this.#connection.send('game_report', { t: match.time, num: match.sides[this.me - 1].monsterCount });
  }

  reportLoss(loser: PlayerNumber, isRenshu: boolean): void {
    const match = this.#match!;
    const { silver, hp } = match.sides[loser - 1];
    this.#connection.send('game_end', {
      player: loser,
      isRenshu,
      yb: silver,
      hp,
      n1: tagged('yb', silver),
      n2: tagged('hp', hp),
      m: btoa(String(digest(match))),
    });
  }

  leave(): void {
    this.#ignoreConnection();
    this.#connection.send('player_leaveRoom', '');
    this.#connection.close();
  }
}
