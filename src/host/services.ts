import { settings } from '../settings.ts';
import { asked } from './asked.ts';
import type { PageShare } from './channel.ts';
import { host } from './index.ts';

/** A point for statistics: what has happened, and how far the player was. */
export interface Point {
  type: string;
  /** Seconds and starts of today. */
  playTime: number;
  openTimes: number;
  /** As players count them. */
  stage: number;
  complete: number;
}

/** Of an own name and what others see of it. */
export interface RankRecord {
  channelId: string;
  area: number;
  score: number;
  /** The build, as others visit it. */
  data: string;
  ios: 0 | 1;
  dw: number;
  adGame: 0 | 1;
  name?: string;
  vip?: number;
}

/** What a ranking knows of the player. */
export interface RankPlace {
  place: number;
  /** How many are ranked. */
  players?: number;
  /** Where he plays now, counted from 0, and what it is called: areas are merged. */
  area?: number;
  areaName?: string;
}

/**
 * Friends who came by the player's invitation, and how many of them are past the stages that count. Each player's record
 * names his `inviter`.
 */
export interface Friends {
  came: number;
  past: Readonly<Record<50 | 100 | 300, number>>;
}

/**
 * What an operator's own servers may be told and asked. No caller waits for an answer, each answer counts once, and one
 * that can't be read is none.
 */
export interface Services {
  /**
   * What players read of it in the privacy text, in whole sentences: who gets which data, and what for. Also of a kit, a shop
   * or a ranking that is put in elsewhere.
   */
  readonly privacy?: string;
  /** Who plays, before the game begins. */
  login(answer: (openId?: number) => void): void;
  updatePoint(point: Point): void;
  errorReport(kind: string, data?: unknown): void;
  aldReport(event: string, data?: unknown): void;
  /** 1 was shown, 2 was tapped. */
  wxReport(code: string, step: 1 | 2): void;
  /**
   * `pvp_getLastGetDate`: the last season of matches as `[{ zhouDw, rank, can }]`, which are its stars, the player's place and
   * 1 while it still pays. `pvp_getZhouGift`: it is claimed; `[{ zhouDw, lastRank }]` pays, and `[{}]` does not. Both come with
   * the time `t`, the account's `openId`, and `m`, which is `(t + id) % 99991`.
   */
  getResponse(action: string, params: object, answer: (reply?: unknown) => void): void;
  /**
   * All texts of the save, then what was written since the last copy, by the keys of the records: after payments, draws and the
   * like, when the page is left, and every three minutes of play; where there are VIP levels, every 30 to 90 s. Nothing is read
   * back.
   */
  netSaveData(texts: Readonly<Record<string, string>>): void;
  /** Every three minutes once the player has shared. Whoever counts friends has their goals shown. */
  getRequestShare(player: { id: number; openId: number | null }, answer: (friends?: Friends) => void): void;
  /** Takes exactly what the page's own way to share asks for. Without it the game shares as on any other page. */
  share?(by: PageShare, message: object, fail: () => void): void;
  /**
   * From stage 46 on, at most every five minutes, and never for a test account. On 4399 from the first stage on, each time: there
   * the host's own leaderboard, number 287, takes `score + 1` and places the player.
   */
  rankUploadRecord(record: RankRecord, answer: (place?: RankPlace) => void): void;
  /** Words that no name may have, besides the game's own: those that it has heard last. */
  minGanCi(): readonly string[];
  /** Whether the connection stands; asked again and again while it is marked as lost. Whoever has set the mark takes it away. */
  checkConnectResponse(onOk: () => void, onFail: () => void): void;
  /**
   * For the ranking of friends that a host draws, which has a tab of its own then: 1 comes with 0, the height of the list
   * and its lower edge, from the middle of the screen; 3 tells a stage, 6 hides the friends, 7 shows them.
   */
  postMessage(command: number, ...values: unknown[]): void;
  /** What the agent of a channel has for players: the code by which they follow the game, and the page of its SVIPs. */
  showFollowCode(): void;
  openSvip(): void;
  /** The host's own button to its club of players. It makes room for whatever fills the screen. */
  gameClubButton: { show(): void; hide(): void };
}

const nothing = (): void => {};

/** The game's own: the device knows its one player, and tells nobody anything. */
export const ownServices: Services = {
  login: (answer) => answer(1),
  updatePoint: nothing,
  errorReport: nothing,
  aldReport: nothing,
  wxReport: nothing,
  getResponse: nothing,
  netSaveData: nothing,
  getRequestShare: nothing,
  rankUploadRecord: (_record, answer) => answer(),
  minGanCi: () => [],
  checkConnectResponse: (onOk) => onOk(),
  postMessage: nothing,
  showFollowCode: () => host.overlay.toast(`在平台里搜索“${settings.title}”即可关注`),
  openSvip: () => host.overlay.toast('SVIP服务请咨询平台客服'),
  gameClubButton: { show: nothing, hide: nothing },
};

export let services = ownServices;

/** Puts others in: `useServices({ ...ownServices, login })` has its own accounts and nothing else. */
export function useServices(others: Services = ownServices): void {
  services = others;
}

/** Somebody has put his own in. */
export const isServed = (name: keyof Services): boolean => services[name] !== ownServices[name];

const UNTOLD = '您的游戏编号、进度和操作记录可能会发给运营方的服务器，用于登录、保存和统计。';

/** What leaves the device besides matches; nothing where nobody has put anything in. */
export const leavesDevice = (): string => services.privacy || (services === ownServices ? '' : UNTOLD);

/** A service that fails costs nobody anything. */
export const tell = (call: (to: Services) => void): void => void asked(() => call(services), nothing);
