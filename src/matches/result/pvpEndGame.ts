import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { ranks } from '../../core/matchRanks.ts';
import { pageTip, tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import type { Match } from '../core/match.ts';
import type { Side } from '../core/side.ts';
import { searchAgain } from '../lobby/pvpWindow.ts';
import { RankBadge } from '../lobby/rankBadge.ts';
import type { MatchEnd } from '../play/referee.ts';
import { type Settlement, useStarCard } from '../play/settle.ts';
import { changeRank } from './rankChange.ts';
import { REASONS } from './reasons.ts';
import { type ResultParts, resultLayout } from './resultLayout.ts';

/** Result of a match and its rewards. */
export interface Outcome extends MatchEnd {
  match: Match;
  won: boolean;
  settled: Settlement;
}

/** Seconds for which the buttons are disabled, because the player may still be tapping in the battle. */
const BUTTONS_DISABLED = 2;
/** Seconds until the new level appears. The star animation is over by then. */
const LEVEL_DELAY = 1.6;
/** Positions between which the star card slides in, and seconds until it does. */
const CARD = { from: -550, x: -245, after: BUTTONS_DISABLED };

/** Shows a message above the rank, without covering it. */
const showMessageAbove = (text: string, timeScale?: number): void => tip(text, { startY: 480, rise: 60, timeScale });

function showSide(parts: ResultParts, name: 'me' | 'other', { hp, monsterCount, stock, silver }: Side): void {
  parts[`${name}Life`].show(hp);
  parts[`${name}Monsters`].text = `x${monsterCount}`;
  parts[`${name}Stock`].text = `库存x${stock}`;
  parts[`${name}Silver`].text = silver;
}

function showExperience(parts: ResultParts, { experience, levels: [before, after] }: Settlement): void {
  const { levelNode, levelSign, level, expLb } = parts;
  levelNode.active = experience > 0;
  expLb.text = `经验+${experience}`;
  level.text = before;
  if (after === before) return;
  const { scale } = levelSign;
  tween<Node>(levelSign)
    .wait(LEVEL_DELAY)
    .to(0.15, { scale: 1.5 * scale }, 'quadOut')
    .call(() => {
      level.text = after;
      levelNode.add(new MergeLights('levelUp'), 0).flash(levelSign.x, levelSign.y);
      GameAudio?.playEff('researchLvUp');
      showMessageAbove('恭喜你，升级了！');
    })
    .to(0.25, { scale }, 'backOut')
    .start();
}

/** Opens the result of a match: the change of rank, and the final state of both sides. */
export function pvpEndGame({ match, won, loser, surrendered, note, settled }: Outcome): GameWindow {
  const { node, parts } = resultLayout(won);
  const lost = match.sides[loser - 1];
  showSide(parts, 'me', won ? lost.other : lost);
  showSide(parts, 'other', won ? lost : lost.other);
  parts[won ? 'otherRenshu' : 'meRenshu'].active = surrendered;
  parts.whyLb.text = note ?? REASONS[match.reason ?? 'renshu'](won ? '对方' : '我方');
  showExperience(parts, settled);

  const badge = parts.dwParent.add(new RankBadge());
  const { returnBtn, againBtn, baoxingBtn, baoxingLb } = parts;
  let enabledAt = 0;
  const showRank = (before: number, after: number) => {
    enabledAt = tickCount() + BUTTONS_DISABLED * TICKS_PER_SECOND;
    for (const button of [returnBtn, againBtn]) button.ignoreTapsFor(BUTTONS_DISABLED);
    changeRank(badge, before, after, () => node.light.celebrate());
  };
  const [before, after] = settled.stars;
  showRank(before, after);

  returnBtn.tapped = () => node.close();
  againBtn.tapped = () => node.close(searchAgain);

  const cards = itemCount(ITEM.starCard);
  if (after < before && cards > 0) {
    baoxingBtn.active = true;
    baoxingBtn.x = CARD.from;
    baoxingLb.text = `剩${cards}张`;
    tween<Node>(baoxingBtn).wait(CARD.after).to(0.3, { x: CARD.x }, 'backOut').start();
  }
  const keepStar = () => {
    if (itemCount(ITEM.starCard) === 0) pageTip('保星卡不足');
    else if (!checkConnect(true) && useStarCard()) {
      showMessageAbove('保星成功，重新刷新段位', 2);
      baoxingBtn.active = false;
      showRank(after, ranks.stars());
    }
  };
  onTap(baoxingBtn, keepStar, { when: () => tickCount() >= enabledAt });

  GameAudio?.playMainMusic();
  return node;
}
