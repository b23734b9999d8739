import type { VideoPlace } from '../contracts/services.ts';
import { addQuestNum } from '../core/quests.ts';
import { tip } from '../core/tip.ts';
import { Node } from '../engine/node.ts';
import { dropTouches } from '../engine/touch.ts';
import { asked } from '../host/asked.ts';
import { host } from '../host/index.ts';
import { AD, Main } from '../singletons.ts';

export interface VideoOptions {
  /** The name of its occasion, for advertising kits. */
  place?: VideoPlace;
  /** Told to those who leave too early. */
  unfinished?: string;
  /** Where no video is to be had, diamonds may do instead. */
  diamonds?: boolean;
  /** Told where no video is to be had; then nothing else is offered. */
  missing?: string;
  /** It isn't one of the videos that quests and rewards ask for. */
  uncounted?: boolean;
}

/** Above the windows, below messages. */
const ABOVE = 100;

let cover: Node | undefined;

/** While a video runs, nothing of the game takes taps, nor those that other fingers have begun. */
function coverGame(): Node {
  dropTouches(Main.node);
  const node = new Node('video');
  node.order = ABOVE;
  node.touchPad = Number.POSITIVE_INFINITY;
  node.touch = { start: () => AD.touched() };
  return Main.node.add(node);
}

/** Lets the player earn something with a video: `watchVideo(() => collect(3))`. */
export function watchVideo(
  earned: () => void,
  { place, unfinished = '看完视频才能领取', diamonds = false, missing, uncounted }: VideoOptions = {},
): void {
  if (cover && !cover.destroyed) return;
  cover = coverGame();
  AD.rewardSence = place;
  AD.showRewardAd((result) => {
    cover?.destroy();
    if (result === 1) {
      if (!uncounted) addQuestNum('lookAdNum');
      earned();
    } else if (result === 2) tip(unfinished);
    else if (missing) tip(missing);
    else if (host.overlay.secondVideo) {
      asked<true>(
        (answer) => host.overlay.secondVideo!(() => answer(true)),
        (seen) => seen && earned(),
      );
    } else Main.open('adFailTipNode', diamonds, earned);
  });
}
