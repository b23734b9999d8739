import { guarded } from '../engine/failures.ts';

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
  /** Of his area, counted from 0, and how many play there. */
  area?: number;
  players?: number;
  /** His account has gone on as another one. */
  mergedInto?: number;
}

/** Friends who came by the player's invitation, and how many of them are past the stages that count. */
export interface Friends {
  came: number;
  past: Readonly<Record<50 | 100 | 300, number>>;
}

/**
 * What an operator's own servers may be told and asked. No caller waits for an answer, each answer counts once, and one
 * that can't be read is none.
 */
export interface Services {
  /** Who plays, before the game begins. */
  login(answer: (openId?: number) => void): void;
  updatePoint(point: Point): void;
  errorReport(kind: string, data?: unknown): void;
  aldReport(event: string, data?: unknown): void;
  /** 1 was shown, 2 was tapped. */
  wxReport(code: string, step: 1 | 2): void;
  getResponse(action: string, params: object, answer: (reply?: unknown) => void): void;
  /** The texts that were written since the last copy, by the keys of their records. Nothing is read back. */
  netSaveData(texts: Readonly<Record<string, string>>): void;
  getRequestShare(player: { id: number; openId: number | null }, answer: (friends?: Friends) => void): void;
  rankUploadRecord(record: RankRecord, answer: (place?: RankPlace) => void): void;
  /** Words that no name may have. */
  minGanCi(): readonly string[];
  /** Whether the connection stands. */
  checkConnectResponse(onOk: () => void, onFail: () => void): void;
  /** For the view of friends that a host draws: 1 opens it, 3 tells a stage, 6 hides it, 7 shows the friends. */
  postMessage(command: number, ...values: unknown[]): void;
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
  rankUploadRecord: nothing,
  minGanCi: () => [],
  checkConnectResponse: (onOk) => onOk(),
  postMessage: nothing,
};

export let services = ownServices;

/** Puts others in: `useServices({ ...ownServices, login })` has its own accounts and nothing else. */
export function useServices(others: Services = ownServices): void {
  services = others;
}

/** A service that fails costs nobody anything. */
export const tell = (call: (to: Services) => void): void => guarded(() => call(services));
