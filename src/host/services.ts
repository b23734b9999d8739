import { settings } from '../settings.ts';
import { askOnce } from './askOnce.ts';
import type { PageShare } from './channel.ts';
import { host } from './index.ts';

/** A statistics event, and how far the player was at that time. */
export interface Point {
  type: string;
  /** Seconds played today, and how often the game was started today. */
  playTime: number;
  openTimes: number;
  /** Stage numbers as players see them, counted from 1. */
  stage: number;
  complete: number;
}

/** What the ranking receives about the player. */
export interface RankRecord {
  channelId: string;
  area: number;
  score: number;
  /** JSON text that describes the player's battlefield for visitors. */
  data: string;
  ios: 0 | 1;
  dw: number;
  adGame: 0 | 1;
  name?: string;
  vip?: number;
}

/** What the ranking returns about the player. */
export interface RankPlace {
  place: number;
  /** Number of ranked players. */
  players?: number;
  /** The area where the player is now ranked, counted from 0, and its name. It can change because areas are merged. */
  area?: number;
  areaName?: string;
}

/**
 * Number of friends who came through the player's invitation, and how many of them have passed certain stages. Each
 * friend's record has the player's id in `inviter`.
 */
export interface Friends {
  came: number;
  past: Readonly<Record<50 | 100 | 300, number>>;
}

/**
 * Everything that the game can send to the operator's servers or ask them. Callers never wait for an answer. Only the
 * first answer counts, and an invalid one is ignored.
 */
export interface Services {
  /**
   * Part of the privacy text, in whole sentences: who receives which data, and for what purpose. It must also cover a
   * kit, shop or ranking that is connected elsewhere.
   */
  readonly privacy?: string;
  /** Returns the player's account before the game begins. */
  login(answer: (openId?: number) => void): void;
  updatePoint(point: Point): void;
  errorReport(kind: string, data?: unknown): void;
  aldReport(event: string, data?: unknown): void;
  /** `step` is 1 for shown and 2 for tapped. */
  wxReport(code: string, step: 1 | 2): void;
  /**
   * Handles the reward of the last season of matches. `pvp_getLastGetDate` returns `[{ zhouDw, rank, can }]`: the stars
   * of that season, the player's place, and 1 while the reward can be claimed. `pvp_getZhouGift` claims it:
   * `[{ zhouDw, lastRank }]` pays the reward, and `[{}]` refuses it. Both receive the time `t`, the account's `openId`,
   * and `m`, which is `(t + id) % 99991`.
   */
  getResponse(action: string, params: object, answer: (reply?: unknown) => void): void;
  /**
   * Receives a copy of the save, as texts by record key: first all of them, then those written since the last copy. It
   * is sent after payments, draws and similar events, when the page is left, and every three minutes of play (every 30
   * to 90 s where there are VIP levels). The game never reads it back.
   */
  netSaveData(texts: Readonly<Record<string, string>>): void;
  /**
   * Called every three minutes once the player has shared. If a service returns a number of friends, the game shows the
   * goals for them.
   */
  getRequestShare(player: { id: number; openId: number | null }, answer: (friends?: Friends) => void): void;
  /** Shares in the way that the page requires. Without this function, the game shares as on any other page. */
  share?(by: PageShare, message: object, fail: () => void): void;
  /**
   * Sends the player's record to the ranking: from stage 46 on, at most every five minutes, and never for a test
   * account. On 4399 it is sent every time, from the first stage on. There, `score + 1` must go to the host's own
   * leaderboard, number 287, which determines the place.
   */
  rankUploadRecord(record: RankRecord, answer: (place?: RankPlace) => void): void;
  /**
   * Returns words that names must not contain, in addition to the game's own list. It can't wait for a server, so it
   * returns the latest list that it knows.
   */
  minGanCi(): readonly string[];
  /**
   * Checks the connection. It is called repeatedly while the connection is marked as lost. The code that has set this
   * mark must also remove it.
   */
  checkConnectResponse(onOk: () => void, onFail: () => void): void;
  /**
   * Messages for a host that draws a ranking of the player's friends, which then has its own tab. 1 comes with 0, the
   * height of the list and its lower edge, relative to the centre of the screen. 3 reports a stage, 6 hides the
   * friends, 7 shows them.
   */
  postMessage(command: number, ...values: unknown[]): void;
  /** Offers of a channel's agent: a code for following the game, and a page for its best customers. */
  showFollowCode(): void;
  openSvip(): void;
  /** The host's button to its player club. It is hidden while something fills the screen. */
  gameClubButton: { show(): void; hide(): void };
}

const nothing = (): void => {};

/** The built-in services: the device has one player, and nothing is sent anywhere. */
export const defaultServices: Services = {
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

export let services = defaultServices;

/** Replaces services. `useServices({ ...defaultServices, login })` changes only the accounts. */
export function useServices(others: Services = defaultServices): void {
  services = others;
}

/** Returns whether the operator has replaced this service. */
export const isReplaced = (name: keyof Services): boolean => services[name] !== defaultServices[name];

/** Used if services are connected, but the operator hasn't described them in `privacy`. */
const UNDESCRIBED = '您的游戏编号、进度和操作记录可能会发给运营方的服务器，用于登录、保存和统计。';

/** Describes in the privacy text what leaves the device, apart from matches. Empty if there are no services. */
export const privacyNote = (): string => services.privacy || (services === defaultServices ? '' : UNDESCRIBED);

/** Calls a service without waiting for it. Errors are reported, and the game goes on. */
export const callService = (call: (target: Services) => void): void => void askOnce(() => call(services), nothing);
