import type { Entry, MatchRecord } from '../core/entry.ts';
import type { Input, MatchFrame, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { MatchId } from '../net/protocol.ts';

/** What players see of each other before a match. */
export type PlayerSummary = Pick<Entry, 'name' | 'lv' | 'zs'>;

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
  bansChanged(bans: Bans): void;
  /** Countdown in seconds: to the end of a turn, or to the start of the battle. */
  countdown(seconds: number, until: 'turn' | 'start'): void;
  battleStarts(record: MatchRecord): void;
  frameArrived(frame: MatchFrame): void;
  /** The server is silent, but may respond again. */
  serverSilent?(): void;
  ended(end: MatchEnd): void;
  /** The match was cancelled and doesn't count. `opponentLeft`: the opponent left before the battle. */
  cancelled(reason: string, opponentLeft?: boolean): void;
  /** The connection was lost. Without this callback, `cancelled` is called instead. */
  connectionLost?(reason: string): void;
}

/**
 * Runs a match between two players: `OnlineReferee` on the server, `ComputerReferee` against the computer on this
 * device.
 */
export interface Referee {
  readonly me: PlayerNumber;
  readonly players: readonly [PlayerSummary, PlayerSummary];
  /** Identifies the match on its server. Set once the battle has begun. */
  readonly matchId?: MatchId;
  /** The screen that currently shows the match. */
  listener: MatchListener;
  /** Called when the ban screen is ready. */
  banScreenReady(): void;
  /** Bans a cannon (1 to 12), or removes the ban. */
  toggleBan(kind: number): void;
  confirmBans(): void;
  /** Called when the battle screen is ready. `match`: the match that this screen applies the frames to. */
  battleReady(match: Match): void;
  send(input: Input): void;
  /** Called once per tick while the battle is visible. */
  tick(): void;
  /** Called when a side has lost by the rules, or when the player gives up. */
  reportLoss(loser: PlayerNumber, surrendered: boolean): void;
  leave(): void;
}
