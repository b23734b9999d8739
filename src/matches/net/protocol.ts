import type { MatchSetup } from '../../data/matches.ts';
import type { Entry, MatchRecord } from '../core/entry.ts';
import type { Move, PlayerNumber, Spot } from '../core/frame.ts';

/** What the game and the server of matches say to each other. One text in JSON for each message. */

export const PORT = 3002;

/** By what its server knows a match; where that gives no marks, when the battle was opened by its clock. */
export type MatchMark = string | number;

/** From the game; what belongs to nobody's action is left out. */
export interface Requests {
  /** `rules`: `rulesMark`, from whoever looks for a match. `match`: one that ended without a word. */
  login: { id: number; name: string; rules?: string; match?: MatchMark };
  player_ready: Omit<Entry, 'name'> & { id: number; openId: number | null; expLv: number; dw: number };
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
  skillUse: { player: PlayerNumber } & Move;
  /** Frames stepped so far, and monsters on one's own field. */
  game_report: { t: number; num: number };
  game_end: {
    player: PlayerNumber;
    isRenshu: boolean;
    yb: number;
    hp: number;
    n1: string;
    n2: string;
    /** A sum over the whole end of the match: two phones that differ have another one. */
    m: string;
  };
}
interface Touch {
  player: PlayerNumber;
  loc: Spot;
}

/** A touch by its name in frames, and as the game reports it. */
export const TOUCHES = { touchS: 'touchstart', touchM: 'touchmove', touchE: 'touchend' } as const;

type Numbered<T, Player extends PlayerNumber = PlayerNumber> = {
  [Name in keyof T & string as `${Name}${Player}`]: T[Name];
};

const ENTRY = ['name', 'map', 'pf', 'lv', 'skill', 'bd', 'zs', 'zz'] as const satisfies readonly (keyof Entry)[];

/** Both entries travel in one record: their fields bear the player's number. */
export const numbered = <Player extends PlayerNumber>(entry: Entry, player: Player) =>
  Object.fromEntries(ENTRY.map((name) => [`${name}${player}`, entry[name]])) as unknown as Numbered<Entry, Player>;

export const entryOf = (both: Numbered<Entry>, player: PlayerNumber) =>
  Object.fromEntries(ENTRY.map((name) => [name, both[`${name}${player}`]])) as unknown as Entry;

/** From the server. */
export interface Pushes {
  /**
   * And since when the server has been there, by its own clock. `left` or `won`: the match that the player names has ended
   * so. It has done neither if it was called off, or its server has gone, or the way there.
   */
  userInfo: { canEnter: boolean; msg?: string; since?: number; left?: boolean; won?: boolean };
  findPlayer: { playerId: number };
  /** Seconds until the bans or the battle, by either name. */
  start: number;
  startBP: number;
  /** The rules for a match against the computer; what it doesn't name, is as usual. */
  playerChangeDanJi: Partial<MatchSetup>;
  gameBanPick: { index: 0 | 1 } & Numbered<Pick<Entry, 'name' | 'lv' | 'zs'>>;
  waitBP: number;
  playerBanPic: BanLists;
  gameBPInto: undefined;
  /** Whose turn is over; 0 begins anew with the first player. */
  banPicEnd: { player: 0 | PlayerNumber } & BanLists;
  /** `match`: its mark for this player, which nobody else has. `at`: by the server's clock. */
  gameStart: { timeLimit: number; at: number; match?: string } & BanLists &
    Pick<MatchRecord, 'rs' | 'monsterMax' | 'monsterJGPer' | 'boxConfig' | 'monsterData'> &
    Numbered<Entry>;
  gameUpdate: { data: MatchRecord['packs'][number]['data'] };
  /** `taopao`: the loser has gone; without `showEnd` the match then has no result. */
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
  /** 2: nobody has asked for it. */
  msg: { state: 2; data: Pushes[Action] };
}

export const pushText = <Action extends keyof Pushes>(action: Action, data: Pushes[Action]): string =>
  JSON.stringify({ requestId: 0, action, msg: { state: 2, data } } satisfies Push<Action>);
