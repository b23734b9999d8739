import type { RecordKey, Records } from '../core/records.ts';

/** Every record of the player, in memory and in the host's storage. */
export interface PlayerInfoApi extends Records {
  openId: number | null;
  lastVersion: number;
  username: string;
  onLineTime: number;
  /**
   * Marks a record: whoever changes one calls this. All that changes in a moment is written together at its end. Pass
   * false for "version" and "pvpRecord".
   */
  saveUserData(key: RecordKey, encode?: boolean): void;
  /**
   * Seconds have gone by and were counted, which is all that has changed: that is written with the next change, when the
   * page is left, or after ten of them.
   */
  countTime(seconds: number): void;
  /** Writes what is marked before the moment ends. True when all of it is safe. */
  saveNow(): boolean;
  /** Counts the marks: what shows a record looks at it again when this has changed. */
  revision: number;
  /** The save belongs to this page from now on. */
  takeOver(): void;
  /** Everything has been read: what was marked so far, and all to come, may be written. */
  startSaving(): void;
  /** Another page has gone on with the save. */
  isTakenOver(): boolean;
  /** Nothing of the player is left in the storage; the game has to start anew. False when that failed. */
  forgetAll(): boolean;
  /** Nothing when the key is empty, null when its text can't be read. */
  loadUserData<K extends RecordKey>(key: K, decode?: boolean): Records[K] | undefined | null;
  Base64Encode(record: unknown, wrap?: boolean): string;
  Base64Decode(text: string | undefined | null, unwrap?: boolean): unknown;
}

/** Reports and requests, for whoever has a service for them; no caller waits for an answer. */
export interface NetApi {
  getResponse(action: string, params?: object, answer?: (reply: unknown) => void): void;
  updatePoint(type: string, stage?: number, complete?: number): void;
  errorReport(kind: string, data?: unknown): void;
}

export interface GameAudioApi {
  b_audio: boolean;
  b_effect: boolean;
  musicScene: 'main' | 'rainBow' | 'pvp';
  isHide: boolean;
  /** As it is, or so many semitones higher. */
  playEff(name: string, higher?: number): void;
  /** Computes what is soon to be heard, each tune once: for who has come further. */
  loadTunes(): void;
  playMainMusic(): void;
  playRainBowMusic(): void;
  playPvPMusic(): void;
  setAudio(on: boolean): void;
  setEffect(on: boolean): void;
  onShow(): void;
  onHide(): void;
  /** All sound rests while the page is hidden or a video plays. */
  suspendOrResume(): void;
}

/** What a video is watched for, as advertising kits count it. */
export type VideoPlace =
  | 'compose'
  | 'editeName'
  | 'rankMoney'
  | 'storeDiamond'
  | 'storeJifen'
  | 'storeOnePao'
  | 'bossGift'
  | 'fastAdd'
  | 'doubleSpeed'
  | 'doubleDamage'
  | 'helpfullGift'
  | 'offLine'
  | 'newPlayerGift'
  | 'zhuanshushi'
  | MorePlace;

/** A chest that has one thing more for a video, or two. */
type MorePlace = `${'morePao' | 'moreStone'}${1 | 2}`;

/** What a banner lies below. */
export type BannerPlace = 'bossGift' | 'share' | MorePlace;

/** Rewarded videos, banners and interstitials. */
export interface AdApi {
  /** What the next video and the next banner are for; those without a name of their own have none. */
  rewardSence: VideoPlace | undefined;
  bannerSence: BannerPlace | undefined;
  /** A video plays. */
  lookAdIng: boolean;
  /**
   * Answers once: 1 watched to the end, 2 closed early or failed. Some kits also say 0, or nothing: no video is to be
   * had. Features call `watchVideo`, which knows what to do with each.
   */
  showRewardAd(answer?: (result?: 0 | 1 | 2) => void): void;
  /** A finger has reached the game. If the player was away meanwhile, the host has forgotten its video. */
  touched(): void;
  /** The host's own advertising; few hosts have any. */
  init(): void;
  showBanner(): void;
  hideBanner(): void;
  showInsert(): void;
}

export interface ShareOptions {
  /** One of the game's own texts where absent. */
  text?: string;
  /** Address of one; the game's own where absent. */
  picture?: string;
  /** What the friend's game is told, besides who invites. */
  query?: Readonly<Record<string, string | number>>;
  /** In place of what the channel asks for. */
  shareTime?: number;
  /** The player has shared by himself: it only counts. */
  happened?: true;
}

export interface ShareApi {
  /** Counts for today and tells the player how it went; `done` runs when it has gone well. */
  share(done?: () => void, options?: ShareOptions): void;
  /** Waits for the player's return, on hosts that tell nothing else of a share. */
  readonly shareCallBack?: () => void;
  callBack(): void;
  /** From now on the game asks which friends have come. */
  getRequestShareStart(): void;

  /* The recording of the play, on hosts that offer one. */
  readonly recording: boolean;
  /** In seconds. */
  readonly recordTime: number;
  /** The file, as long as there is one to share. */
  gameRecordVideoPath: string;
  startRecord(): void;
  stopRecord(): void;
  setRecordTime(): void;
  shareVideo(done: () => void): void;
}

/** The game's clock. */
export interface TimerApi {
  /** The local midnight before a moment. */
  getNormalTime(ms: number): number;
  /** For whatever counts for a day: since midnight nobody may have looked at the time. */
  beginToday(): void;
}

/** A row of the cannon table; every value is a text. */
export interface CannonRow {
  id: string;
  name: string;
  Damage: string;
  Gold: string;
  Interval: string;
  Range: string;
  CritRate: string;
  Critical: string;
  Grow: string;
  skill: string;
}

export interface TechnologyRow {
  id: string;
  name: string;
  desc: string;
  descUnit: string;
  cost: string;
  num: string;
  unit: string;
  maxLv: string;
  unlock: string;
}

export interface RuneRow {
  id: string;
  name: string;
  desc: string;
  num: string;
  numType: string;
  maxLv: string;
  type: string;
}
