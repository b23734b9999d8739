import type { WindowKind } from '../../contracts/windows.ts';
import { shownStage } from '../../core/features.ts';
import { tip } from '../../core/tip.ts';
import { vipOpens } from '../../core/vip.ts';
import { FEATURES } from '../../data/features.ts';
import { Global, game, Main, runs } from '../../singletons.ts';
import { type VideoOptions, watchVideo } from '../../ui/video.ts';
import { autoMergeOffer } from '../boosts/autoMergeOffer.ts';

export type AutoMode = 'autoAdd' | 'autoCompose';

/** Under what name VIP levels know them. */
export const VIP_NAMES = { autoAdd: 'add', autoCompose: 'compose' } as const;

/** Minutes of a run by how crazy the player is; who is wholly crazy knows no end. */
const MINUTES = { autoAdd: [30, 60], autoCompose: [10, 30] } as const;

const VIDEO: VideoOptions = { unfinished: '看完视频才能开启', diamonds: true };
const MERGE_VIDEO: VideoOptions = { ...VIDEO, place: 'compose' };

/** Seconds that the mode runs once it is started. */
function runTime(mode: AutoMode): number {
  const crazy = game.getCreazyType();
  if (crazy === 2 || vipOpens(VIP_NAMES[mode])) return Number.POSITIVE_INFINITY;
  const longer = mode === 'autoCompose' ? Global.researchBuff.autoComposeTime : 0;
  return 60 * MINUTES[mode][crazy] + longer;
}

export function startAuto(mode: AutoMode): void {
  runs[mode].add(runTime(mode));
  if (mode === 'autoCompose' && !Global.payGame) tip('已开启自动合成');
}

/** A tap on its button. False where the player has yet to earn the mode. */
function switchAuto(mode: AutoMode): boolean {
  const name = VIP_NAMES[mode];
  // What costs nothing can be switched off, too.
  const free = vipOpens(name) || game.getCreazyType() === 2;
  if (runs[mode].on) {
    if (free) runs[mode].stop();
  } else if (free) startAuto(mode);
  else if (Global.payGame) Main.open('vipTip', name);
  else return false;
  return true;
}

/** The button that lets cannons be built. */
export const autoAdd: WindowKind = {
  door: 'autoAddBtn',
  make() {
    if (switchAuto('autoAdd')) return undefined;
    if (game.getCreazyType() === 0) tip('至少半狂状态才能开启');
    else watchVideo(() => startAuto('autoAdd'), VIDEO);
    return undefined;
  },
};

/** The magnet. It first tells what it does at the stage that brings it, and to whom it was recommended. */
export const autoCompose: WindowKind<[recommended?: boolean]> = {
  bundles: ['shared'],
  door: 'autoComposeBtn',
  make(recommended = false) {
    if (switchAuto('autoCompose')) return undefined;
    const start = () => startAuto('autoCompose');
    if (!recommended && shownStage() > FEATURES.automatic.from) {
      watchVideo(start, MERGE_VIDEO);
      return undefined;
    }
    const { node, parts } = autoMergeOffer();
    parts.watch.sellForVideo(() => node.close(start), MERGE_VIDEO);
    return node;
  },
};
