import type { MatchSetup } from '../../data/matches.ts';
import type { Entry, MatchRecord } from '../core/entry.ts';
import type { PlayerNumber, SkillUse, Spot } from '../core/frame.ts';

/** Messages between the game and the match server. Each one is sent as a JSON text. */

export const PORT = 3002;

/**
 * Identifies a match on its server. If the server has no match ids, it is the start time of the battle by the server's
 * clock.
 */
export type MatchId = string | number;

/** Messages from the game, by action. */
export interface Requests {
  /**
   * `rules`: hash of the game's rules, needed to look for an opponent. `match`: an earlier match whose result the
   * player doesn't know yet.
   */
  login: { id: number; name: string; rules?: string; match?: MatchId };
  /**
   * `search`: secret id. If the opponent leaves before the battle, the game searches on with the same id, and the
   * player keeps their place in the queue.
   */
  player_ready: Omit<Entry, 'name'> & { id: number; openId: number | null; expLv: number; dw: number; search?: string };
  player_changeDanJi: '';
  player_leaveRoom: '';
  gameBPLoaded: '';
  playerBanPick: number;
  playerBanPickOk: '';
  gameLoaded: '';
  touchstart: Touch;
  touchmove: Touch;
  touchend: Touch;
  bdLvUp: { player: PlayerNumber; index: number };
  skillUse: { player: PlayerNumber } & SkillUse;
  /** Number of frames applied so far, and number of monsters on the player's field. */
  game_report: { t: number; num: number };
  game_end: {
    player: PlayerNumber;
    isRenshu: boolean;
    yb: number;
    hp: number;
    n1: string;
    n2: string;
    /** Checksum of the final match state, see `digest`. */
    m: string;
  };
}
interface Touch {
  player: PlayerNumber;
  loc: Spot;
}

/** Names of the touch inputs in frames and in messages. */
export const TOUCH_ACTIONS = { touchS: 'touchstart', touchM: 'touchmove', touchE: 'touchend' } as const;

type Numbered<T, Player extends PlayerNumber = PlayerNumber> = {
  [Name in keyof T & string as `${Name}${Player}`]: T[Name];
};

const ENTRY_FIELDS = ['name', 'map', 'pf', 'lv', 'skill', 'bd', 'zs', 'zz'] as const satisfies readonly (keyof Entry)[];

/** Appends the player's number to the field names, so that both entries fit into one message. */
export const numbered = <Player extends PlayerNumber>(entry: Entry, player: Player) =>
  Object.fromEntries(ENTRY_FIELDS.map((name) => [`${name}${player}`, entry[name]])) as unknown as Numbered<
    Entry,
    Player
  >;

export const entryOf = (both: Numbered<Entry>, player: PlayerNumber) =>
  Object.fromEntries(ENTRY_FIELDS.map((name) => [name, both[`${name}${player}`]])) as unknown as Entry;

/** Messages from the server, by action. */
export interface Pushes {
  /**
   * Answer to `login`. `since`: start time of the server by its own clock. `left` and `won`: result of the match that
   * the player asked about. Both are false if it was cancelled, its server was restarted, or the network failed.
   */
  userInfo: { canEnter: boolean; msg?: string; since?: number; left?: boolean; won?: boolean };
  findPlayer: { playerId: number };
  /** Seconds until the bans or the battle begin. Both names mean the same. */
  start: number;
  startBP: number;
  /** Setup for a match against the computer. Missing values have their defaults. */
  playerChangeDanJi: Partial<MatchSetup>;
  gameBanPick: { index: 0 | 1 } & Numbered<Pick<Entry, 'name' | 'lv' | 'zs'>>;
  waitBP: number;
  playerBanPic: BanLists;
  gameBPInto: undefined;
  /** `player`: whose turn is over. After 0 it is the first player's turn again. */
  banPicEnd: { player: 0 | PlayerNumber } & BanLists;
  /** `match`: secret match id of this player. `at`: start time by the server's clock. */
  gameStart: { timeLimit: number; at: number; match?: string } & BanLists &
    Pick<MatchRecord, 'rs' | 'monsterMax' | 'monsterJGPer' | 'boxConfig' | 'monsterData'> &
    Numbered<Entry>;
  gameUpdate: { data: MatchRecord['packs'][number]['data'] };
  /** `taopao`: the loser has disconnected. Without `showEnd`, the match then has no result. */
  gameEnd: { player: PlayerNumber; isRenshu?: boolean; taopao?: boolean; showEnd?: boolean };
  errorOut: string;
  playerLeaveRoom: undefined;
}
interface BanLists {
  bp1: number[];
  bp2: number[];
}

export interface Push<Action extends keyof Pushes = keyof Pushes> {
  requestId: 0;
  action: Action;
  /** State 2 marks a push message. */
  msg: { state: 2; data: Pushes[Action] };
}

export const pushText = <Action extends keyof Pushes>(action: Action, data: Pushes[Action]): string =>
  JSON.stringify({ requestId: 0, action, msg: { state: 2, data } } satisfies Push<Action>);
