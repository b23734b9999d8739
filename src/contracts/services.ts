import type { RecordKey, Records } from '../core/records.ts';

/** All records of the player, in memory and in the host's storage. */
export interface PlayerInfoApi extends Records {
  openId: number | null;
  lastVersion: number;
  username: string;
  onLineTime: number;
  /**
   * Marks a record as changed; every change must call this. All changes of a tick are written together at its end. Pass
   * false as `encode` for "version" and "pvpRecord".
   */
  saveUserData(key: RecordKey, encode?: boolean): void;
  /**
   * Marks that only counted time has changed. It is written with the next change, when the page is closed, or after ten
   * seconds.
   */
  countTime(seconds: number): void;
  /** Writes all changes immediately. Returns whether everything is saved. */
  saveNow(): boolean;
  /** Increases with every change. Code that shows a record compares it to know when to read again. */
  revision: number;
  /** Makes this page the owner of the save. */
  takeOver(): void;
  /** Allows writing, once all records have been read. Changes from before are written as well. */
  startSaving(): void;
  /** Returns whether another page has taken over the save. */
  isTakenOver(): boolean;
  /**
   * Deletes everything about the player from the storage. The game must be restarted afterwards. Returns false on
   * failure.
   */
  forgetAll(): boolean;
  /** Returns undefined if the record doesn't exist, and null if its text can't be read. */
  loadUserData<K extends RecordKey>(key: K, decode?: boolean): Records[K] | undefined | null;
  Base64Encode(record: unknown, wrap?: boolean): string;
  Base64Decode(text: string | undefined | null, unwrap?: boolean): unknown;
}

/** Reports and requests for the operator's services, if there are any. Callers never wait for an answer. */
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
  /** Plays an effect, optionally some semitones higher. */
  playEff(name: string, higher?: number): void;
  /** Renders the tunes that will soon be needed, each only once. Which ones depends on the player's progress. */
  loadTunes(): void;
  playMainMusic(): void;
  playRainBowMusic(): void;
  playPvPMusic(): void;
  setAudio(on: boolean): void;
  setEffect(on: boolean): void;
  onShow(): void;
  onHide(): void;
  /** Pauses all sound while the page is hidden or a video plays. */
  suspendOrResume(): void;
}

/** Purpose of a rewarded video, by which ad kits count the videos. */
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

/** Additional contents of a chest, for one video or two. */
type MorePlace = `${'morePao' | 'moreStone'}${1 | 2}`;

/** Windows with a banner below them. */
export type BannerPlace = 'bossGift' | 'share' | MorePlace;

/** Rewarded videos, banners and interstitials. */
export interface AdApi {
  /** Purpose of the next video and of the next banner; undefined if it has no name here. */
  rewardSence: VideoPlace | undefined;
  bannerSence: BannerPlace | undefined;
  /** A video is playing. */
  lookAdIng: boolean;
  /**
   * Plays a rewarded video. Calls back once: 1 watched to the end, 2 closed early or failed. Some kits also answer 0 or
   * nothing, which means that there is no video. Features call `watchVideo`, which handles every case.
   */
  showRewardAd(answer?: (result?: 0 | 1 | 2) => void): void;
  /**
   * Called when a finger touches the game. If the game was hidden since the video began, the host has lost the video,
   * which then ends.
   */
  touched(): void;
  /** The host's own ads; few hosts have any. */
  init(): void;
  showBanner(): void;
  hideBanner(): void;
  showInsert(): void;
}

/** Replaces parts of an invitation. */
export interface ShareOptions {
  /** By default one of the game's own texts. */
  text?: string;
  /** URL of a picture; by default the game's own. */
  picture?: string;
  /** Parameters for the friend's game, besides the id of the player who invites. */
  query?: Readonly<Record<string, string | number>>;
  /** Replaces the channel's `shareTime`. */
  shareTime?: number;
  /** The player has already shared in another way, so this only counts it. */
  alreadyShared?: true;
}

export interface ShareApi {
  /** Shares the game, counts it for today and tells the player the result. `done` runs only on success. */
  share(done?: () => void, options?: ShareOptions): void;
  /** Set while the game waits for the player to return, on hosts that don't report the result. */
  readonly shareCallBack?: () => void;
  /** Called when the player returns. */
  callBack(): void;
  /** Starts asking regularly which invited friends have joined. */
  getRequestShareStart(): void;

  /* Screen recording, on hosts that offer it. */
  readonly recording: boolean;
  /** Length so far, in seconds. */
  readonly recordTime: number;
  /** Path of the last recording, if there is one to share. */
  gameRecordVideoPath: string;
  startRecord(): void;
  stopRecord(): void;
  setRecordTime(): void;
  shareVideo(done: () => void): void;
}

/** The game's clock. */
export interface TimerApi {
  /** Returns the local midnight before a time. */
  getNormalTime(ms: number): number;
  /** Begins a new day if midnight has passed since the last tick. Call this before you count something for today. */
  beginToday(): void;
}

/** A row of the cannon table. All values are strings. */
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
