import type { Entry, MatchRecord } from '../core/entry.ts';
import type { Input, MatchFrame, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { MatchMark } from '../net/protocol.ts';

/** What players see of each other before a match. */
export type Who = Pick<Entry, 'name' | 'lv' | 'zs'>;

/** The banned cannons of both players, and whose turn it is to ban. */
export interface Bans {
  /** 3 when both players are done. */
  turn: PlayerNumber | 3;
  bans: readonly [readonly number[], readonly number[]];
}

export interface MatchEnd {
  loser: PlayerNumber;
  /** Whether the loser gave up or disconnected. */
  surrendered: boolean;
  /** Additional text for the result screen. */
  note?: string;
}

/** Callbacks of a match for the screen that shows it. */
export interface MatchListener {
  bans(bans: Bans): void;
  /** Countdown in seconds: to the end of a turn, or to the start of the battle. */
  count(seconds: number, until: 'turn' | 'start'): void;
  begins(record: MatchRecord): void;
  frame(frame: MatchFrame): void;
  /** The server is silent, but may respond again. */
  waits?(): void;
  ends(end: MatchEnd): void;
  /** The match was cancelled and doesn't count. `letDown`: the opponent left before the battle. */
  cancelled(why: string, letDown?: boolean): void;
  /** The connection was lost. Without this callback, `cancelled` is called instead. */
  lost?(why: string): void;
}

/** Runs a match between two players: `Online` uses the server, `Practice` plays against the computer on this device. */
export interface Referee {
  readonly me: PlayerNumber;
  readonly players: readonly [Who, Who];
  /** Identifies the match on its server. Set once the battle has begun. */
  readonly mark?: MatchMark;
  /** The screen that currently shows the match. */
  listener: MatchListener;
  /** Called when the ban screen is ready. */
  join(): void;
  /** Bans a cannon (1 to 12), or removes the ban. */
  ban(kind: number): void;
  confirmBan(): void;
  /** Called when the battle screen is ready. `match` is the one that it applies the frames to. */
  ready(match: Match): void;
  play(input: Input): void;
  /** Called once per tick while the battle is visible. */
  tick(): void;
  /** Called when a side has lost by the rules, or when the player gives up. */
  reportLoss(loser: PlayerNumber, surrendered: boolean): void;
  leave(): void;
}
