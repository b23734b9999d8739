import type { VideoPlace } from '../contracts/services.ts';
import { addQuestNum } from '../core/quests.ts';
import { tip } from '../core/tip.ts';
import { Node } from '../engine/node.ts';
import { cancelTouches } from '../engine/touch.ts';
import { askOnce } from '../host/askOnce.ts';
import { host } from '../host/index.ts';
import { AD, game, Main } from '../singletons.ts';

export interface VideoOptions {
  /** Where the video is offered, as advertising services know it. */
  place?: VideoPlace;
  /** Message for players who close the video too early. */
  unfinished?: string;
  /** If there is no video, the player can pay diamonds instead. */
  diamonds?: boolean;
  /** Message if there is no video. The player gets no other offer then. */
  missing?: string;
  /** Doesn't count the video for quests and rewards. */
  uncounted?: boolean;
}

/** Drawing order: above the windows, below the messages. */
const COVER_ORDER = 100;

let cover: Node | undefined;

/** Blocks all touches to the game while a video runs, and cancels those that have already begun. */
function coverGame(): Node {
  cancelTouches(Main.node);
  const node = new Node('video');
  node.order = COVER_ORDER;
  node.touchPad = Number.POSITIVE_INFINITY;
  node.touch = { start: () => AD.touched() };
  return Main.node.add(node);
}

/** Shows a video and calls `earned` when the player has watched it: `watchVideo(() => collect(3))`. */
export function watchVideo(
  earned: () => void,
  { place, unfinished = '看完视频才能领取', diamonds = false, missing, uncounted }: VideoOptions = {},
): void {
  if (cover && !cover.destroyed) return;
  cover = coverGame();
  game.key = true;
  AD.rewardSence = place;
  AD.showRewardAd((result) => {
    cover?.destroy();
    game.key = false;
    if (result === 1) {
      if (!uncounted) addQuestNum('lookAdNum');
      earned();
    } else if (result === 2) tip(unfinished);
    else if (missing) tip(missing);
    else if (host.overlay.secondVideo) {
      askOnce<true>(
        (answer) => host.overlay.secondVideo!(() => answer(true)),
        (seen) => seen && earned(),
      );
    } else Main.open('adFailTipNode', diamonds, earned);
  });
}
