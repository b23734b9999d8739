import type { WindowKind } from '../../contracts/windows.ts';
import { shownBestStage } from '../../core/features.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { FEATURES } from '../../data/features.ts';
import { Global, game, Main, runs } from '../../singletons.ts';
import { type VideoOptions, watchVideo } from '../../ui/video.ts';
import { autoMergeOffer } from '../boosts/autoMergeOffer.ts';

export type AutoMode = 'autoAdd' | 'autoCompose';

/** Names of the modes in the VIP level table. */
export const VIP_NAMES = { autoAdd: 'add', autoCompose: 'compose' } as const;

/** Duration of a run in minutes: normally, and in the half-crazy state. In the crazy state it doesn't end. */
const MINUTES = { autoAdd: [30, 60], autoCompose: [10, 30] } as const;

const VIDEO: VideoOptions = { unfinished: '看完视频才能开启', diamonds: true };
const MERGE_VIDEO: VideoOptions = { ...VIDEO, place: 'compose' };

/** Returns how long the mode runs once it is started, in seconds. */
function runTime(mode: AutoMode): number {
  const crazy = game.getCreazyType();
  if (crazy === 2 || hasVipFeature(VIP_NAMES[mode])) return Number.POSITIVE_INFINITY;
  const longer = mode === 'autoCompose' ? Global.researchBuff.autoComposeTime : 0;
  return 60 * MINUTES[mode][crazy] + longer;
}

export function startAuto(mode: AutoMode): void {
  runs[mode].add(runTime(mode));
  if (mode === 'autoCompose' && !Global.payGame) tip('已开启自动合成');
}

/** Handles a tap on the mode's button. Returns false if the player has to watch a video to start it. */
function switchAuto(mode: AutoMode): boolean {
  const name = VIP_NAMES[mode];
  // The player can only switch a mode off if it is free to start again.
  const free = hasVipFeature(name) || game.getCreazyType() === 2;
  if (runs[mode].on) {
    if (free) runs[mode].stop();
  } else if (free) startAuto(mode);
  else if (Global.payGame) Main.open('vipTip', name);
  else return false;
  return true;
}

/** Button for building cannons automatically. */
export const autoAdd: WindowKind = {
  button: 'autoAddBtn',
  make() {
    if (switchAuto('autoAdd')) return undefined;
    if (game.getCreazyType() === 0) tip('至少半狂状态才能开启');
    else watchVideo(() => startAuto('autoAdd'), VIDEO);
    return undefined;
  },
};

/** Magnet button for automatic merging. A window explains it when it is new or `recommended`. */
export const autoCompose: WindowKind<[recommended?: boolean]> = {
  bundles: ['shared'],
  button: 'autoComposeBtn',
  make(recommended = false) {
    if (switchAuto('autoCompose')) return undefined;
    const start = () => startAuto('autoCompose');
    if (!recommended && shownBestStage() > FEATURES.automatic.from) {
      watchVideo(start, MERGE_VIDEO);
      return undefined;
    }
    const { node, parts } = autoMergeOffer(Math.floor(runTime('autoCompose') / 60));
    parts.watch.sellForVideo(() => node.close(start), MERGE_VIDEO);
    return node;
  },
};
