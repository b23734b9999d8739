import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio, Main } from '../../singletons.ts';
import { follow } from '../../ui/follow.ts';
import { buyLevel, passLevel } from './levels.ts';
import { raisePopup } from './passPages.ts';

/** Levels come with quests, or for diamonds. */
export const passRaise: WindowKind<[toQuests: () => void]> = {
  bundles: ['shared', 'modes'],
  single: true,
  make(toQuests) {
    const { node, parts } = raisePopup();
    parts.questBtn.tapped = () => node.close(toQuests);
    parts.buyBtn.tapped = () => {
      const result = buyLevel();
      GameAudio?.playEff('refusal' in result ? 'refused' : 'buy');
      if ('left' in result) {
        stopTweens(parts.badge);
        parts.badge.scale = 1.3;
        tween(parts.badge).to(0.3, { scale: 1 }, 'backOut').start();
        tip(`战令等级提升，今天还能买${result.left}次`);
      } else if (result.refusal === '钻石不足') Main.showFlowTip(result.refusal, undefined, -100, 200);
      else tip(result.refusal);
    };
    follow(node, passLevel, (level) => {
      parts.level.text = level;
    });
    return node;
  },
};
