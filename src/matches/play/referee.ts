import type { Entry, MatchRecord } from '../core/entry.ts';
import type { Input, MatchFrame, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { MatchMark } from '../net/protocol.ts';

/** What players see of each other before a match. */
export type Who = Pick<Entry, 'name' | 'lv' | 'zs'>;

/** Each player in turn keeps kinds of cannons out of the match. */
export interface Bans {
  /** 3 when both have done so. */
  turn: PlayerNumber | 3;
  bans: readonly [readonly number[], readonly number[]];
}

export interface MatchEnd {
  loser: PlayerNumber;
  /** Or the loser has gone away. */
  surrendered: boolean;
  /** What else there is to tell of it. */
  note?: string;
}

/** What the screens hear of the match that they show. */
export interface MatchListener {
  bans(bans: Bans): void;
  /** Seconds left of a turn, or until the battle begins. */
  count(seconds: number, until: 'turn' | 'start'): void;
  begins(record: MatchRecord): void;
  frame(frame: MatchFrame): void;
  /** The line says nothing: it may come back. */
  waits?(): void;
  ends(end: MatchEnd): void;
  /** It will never end, and costs nothing. `letDown`: the opponent hasn't come as far as the battle. */
  breaks(why: string, letDown?: boolean): void;
  /** The connection has broken. Without this it is a breach as any other. */
  lost?(why: string): void;
}

/** Runs a match between two players: the server does it, or this phone with the computer. */
export interface Referee {
  readonly me: PlayerNumber;
  readonly players: readonly [Who, Who];
  /** Once the battle is open, where a server runs it. */
  readonly mark?: MatchMark;
  /** Whoever shows the match at the moment. */
  listener: MatchListener;
  /** The ban screen is there. */
  join(): void;
  /** Chooses a kind, from 1 to 12; a second time takes it back. */
  ban(kind: number): void;
  confirmBan(): void;
  /** The battle screen is there, with the match that the frames will step. */
  ready(match: Match): void;
  play(input: Input): void;
  /** Once a tick, while the battle shows. */
  tick(): void;
  /** One side has lost by the rules, or I give up. */
  lost(loser: PlayerNumber, surrendered: boolean): void;
  leave(): void;
}
