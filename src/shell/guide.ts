import type { GuideApi } from '../contracts/guide.ts';
import { Node } from '../engine/node.ts';
import { bottom, PlayerInfo } from '../singletons.ts';

/** The tutorial. There are no lessons yet: a first game is over as soon as it begins. */
export function createGuide(): GuideApi {
  const node = new Node('guideNode');
  node.active = false;
  return {
    node,
    lesson: undefined,
    op: undefined,
    did() {},
    start() {
      PlayerInfo.userData.firstGame = false;
      PlayerInfo.saveUserData('userData');
      bottom.startFrameProgress();
    },
  };
}
