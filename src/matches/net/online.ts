import { after, type Cancel, every } from '../../engine/clock.ts';
import { digest } from '../core/digest.ts';
import type { Input, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { MatchEnd, MatchListener, Referee, Who } from '../play/referee.ts';
import { entryOf, type MatchMark, type Pushes, TOUCHES } from './protocol.ts';
import type { ServerConnection } from './serverConnection.ts';

/** Frames between two progress reports to the server. */
const REPORTS = 120;
/** Seconds without a message after which the connection is dead. By then the server also counts this player as gone. */
const SILENCE = 30;
/** Interval in seconds at which the player is told that the game is waiting for the server. */
const UNEASY = 4;
const LOST = '您掉线了';
export const LEFT = '对方已离开';

const tagged = (tag: string, value: number): string => btoa(`${tag}_${value}`);

/** A match that runs on the server. It sends the player's inputs and receives the frames. */
export class Online implements Referee {
  readonly me: PlayerNumber;
  readonly players: readonly [Who, Who];
  mark: MatchMark | undefined;
  #listener: MatchListener | undefined;
  /** Tells a listener how the match has ended. */
  #last: ((listener: MatchListener) => void) | undefined;
  readonly #line: ServerConnection;
  #match: Match | undefined;
  #turn: PlayerNumber | 3 = 1;
  #reported = 0;
  readonly #watch: Cancel;

  constructor(line: ServerConnection, { index, name1, name2, lv1, lv2, zs1, zs2 }: Pushes['gameBanPick']) {
    this.#line = line;
    this.me = index === 0 ? 1 : 2;
    this.players = [
      { name: name1, lv: lv1, zs: zs1 },
      { name: name2, lv: lv2, zs: zs2 },
    ];
    line.lost = () => {
      line.close();
      this.#finish((listener) => (listener.lost ? listener.lost(LOST) : listener.cancelled(LOST)));
    };
    this.#watch = every(1, () => {
      if (++line.quiet === SILENCE) line.lost();
      else if (line.quiet % UNEASY === 0) this.#listener?.waits?.();
    });
    Object.assign(line.handlers, {
      waitBP: (seconds) => this.listener.count(seconds, 'turn'),
      start: (seconds) => this.listener.count(seconds, 'start'),
      startBP: (seconds) => this.listener.count(seconds, 'start'),
      gameBPInto: () => this.#showBans([], []),
      playerBanPic: ({ bp1, bp2 }) => this.#showBans(bp1, bp2),
      banPicEnd: ({ player, bp1, bp2 }) => {
        this.#turn = ([1, 2, 3] as const)[player];
        this.#showBans(bp1, bp2);
      },
      gameStart: (start) => this.#begin(start),
      gameUpdate: ({ data }) => this.listener.frame(data),
      gameEnd: ({ player, isRenshu, taopao, showEnd }) => {
        if (taopao && !showEnd) this.#break(LEFT);
        else this.#end({ loser: player, surrendered: Boolean(isRenshu || taopao) });
      },
      errorOut: (text) => this.#break(text),
      playerLeaveRoom: () => this.#break(LEFT, true),
    } satisfies ServerConnection['handlers']);
  }

  get listener(): MatchListener {
    return this.#listener!;
  }
  /** The match may have ended while the next screen was still opening. Tell that screen as soon as it is ready. */
  set listener(listener: MatchListener) {
    this.#listener = listener;
    if (this.#last) after(0, () => this.#last!(listener));
  }

  /** Stops watching the connection, because the match is over. */
  #rest(): void {
    this.#watch();
    this.#line.lost = () => {};
  }

  #finish(tell: (listener: MatchListener) => void): void {
    this.#rest();
    this.#last = tell;
    if (this.#listener) tell(this.#listener);
  }

  #end(end: MatchEnd): void {
    this.#finish((listener) => listener.ends(end));
  }

  #break(why: string, letDown?: boolean): void {
    this.#finish((listener) => listener.cancelled(why, letDown));
  }

  join(): void {
    this.#line.send('gameBPLoaded', '');
  }

  #showBans(bp1: number[], bp2: number[]): void {
    this.listener.bans({ turn: this.#turn, bans: [bp1, bp2] });
  }

  ban(kind: number): void {
    this.#line.send('playerBanPick', kind);
  }

  confirmBan(): void {
    this.#line.send('playerBanPickOk', '');
  }

  #begin(start: Pushes['gameStart']): void {
    this.mark = start.match ?? start.at;
    const { rs, timeLimit, monsterMax, monsterJGPer, boxConfig, monsterData, bp1, bp2 } = start;
    this.listener.begins({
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

  ready(match: Match): void {
    this.#match = match;
    this.#line.send('gameLoaded', '');
  }

  play(input: Input): void {
    const { me: player } = this;
    const [kind, value] = input;
    if (kind === 'skillUse') this.#line.send(kind, { player, ...value });
    else if (kind === 'bdLvUp') this.#line.send(kind, { player, index: value });
    else this.#line.send(TOUCHES[kind], { player, loc: value });
  }

  /** Reports the player's progress from time to time. The frames arrive by themselves. */
  tick(): void {
    const match = this.#match;
    if (!match || match.time - this.#reported < REPORTS) return;
    this.#reported = match.time;
    this.#line.send('game_report', { t: match.time, num: match.sides[this.me - 1].monsterCount });
  }

  reportLoss(loser: PlayerNumber, isRenshu: boolean): void {
    const match = this.#match!;
    const { silver, hp } = match.sides[loser - 1];
    this.#line.send('game_end', {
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
    this.#rest();
    this.#line.send('player_leaveRoom', '');
    this.#line.close();
  }
}
