import type { TrialStage } from '../battle/core/model.ts';
import type { WindowApi } from './shell.ts';

/** Rooms whose screens come later offer here what the present ones already ask of them. */

export interface GuideApi extends WindowApi {
  /** Starts the first game's tutorial. */
  startGuideTip(): void;
  stoneGuide?: boolean;
}

export interface ResearchApi extends WindowApi {
  detailsNode?: WindowApi['node'];
  updateMedal(index: 0 | 1): void;
}

export interface StoneApi extends WindowApi {
  checkUnlock(): void;
}

export interface StoreApi extends WindowApi {
  /** A purchase is being placed. */
  key?: boolean;
  init(): void;
}

export interface PayApi extends WindowApi {
  /** Redraws the month cards. */
  setYueka(): void;
}

/** Trial tower and demon king. */
export interface TrialWindowApi extends WindowApi {
  type: 'slt' | 'mowang';
  stageData: TrialStage;
  /** Picture key of every monster of the run. */
  look?: string;
}

export interface BagWindowApi extends WindowApi {
  /** Rebuilds the cells after a change of the bag. */
  init(): void;
}

export interface TimerApi {
  getNormalTime(ms: number): number;
}

export interface ServerEventApi {
  /** Queued frames of a match are being applied at once. */
  fastTime: boolean;
}
