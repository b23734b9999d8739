import { type MatchRank, rankOf } from '../../data/matches.ts';
import type { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import type { RankBadge } from '../lobby/rankBadge.ts';

/** Seconds for which the old rank is shown first. */
const PAUSE = 0.5;
const FLIGHT = 0.45;
/** Start of the animation for a new star: it falls from above the badge, shrinking and turning. */
const NEW_STAR = { y: 420, scale: 3, angle: 200 };
const FALL = 0.8;

const lastStarOf = (badge: RankBadge, rank: MatchRank) => {
  const star = badge.lastStar(rank);
  return { ...star.toWorld(undefined, badge), scale: star.scale };
};

function addStar(badge: RankBadge, rank: MatchRank, landed: () => void): void {
  const { x, y, scale } = lastStarOf(badge, rank);
  const star = badge.add(new Sprite('match/star'));
  Object.assign(star, NEW_STAR);
  tween<Node>(star)
    .together(
      tween<Node>(star).to(FLIGHT, { x, scale, angle: 0 }, 'quadIn'),
      tween<Node>(star).to(FLIGHT, { y }, 'backIn'),
    )
    .call(() => {
      star.destroy();
      badge.show(rank);
      badge.add(new MergeLights('won')).flash(x, y);
      GameAudio?.playEff('shengxing');
      landed();
      tween<Node>(badge).to(0.1, { scale: 1.15 }, 'quadOut').to(0.2, { scale: 1 }, 'backOut').start();
    })
    .start();
}

function dropStar(badge: RankBadge, rank: MatchRank, done?: () => void): void {
  const place = lastStarOf(badge, rank);
  badge.show({ ...rank, stars: rank.stars - 1 });
  const star = badge.add(new Sprite('match/star'));
  Object.assign(star, place);
  GameAudio?.playEff('dieRed');
  tween<Node>(star)
    .by(0.15, { y: 16 }, 'quadOut')
    .together(
      tween<Node>(star).by(FALL, { y: -320, angle: 160 }, 'quadIn'),
      tween<Node>(star)
        .wait(0.4 * FALL)
        .to(0.6 * FALL, { opacity: 0 }),
    )
    .call(() => {
      star.destroy();
      done?.();
    })
    .start();
}

/** Replaces the badge by that of another division. */
function swapBadge(badge: RankBadge, rank: MatchRank, done: () => void = () => {}): void {
  tween<Node>(badge)
    .to(0.15, { scale: 0 }, 'quadIn')
    .call(() => badge.show(rank))
    .to(0.25, { scale: 1.1 }, 'quadOut')
    .to(0.1, { scale: 1 })
    .call(done)
    .start();
}

/** Animates a change of rank: a star is won or lost, and the badge changes with the division. */
export function changeRank(badge: RankBadge, before: number, after: number, won: () => void): void {
  const [from, to] = [rankOf(before), rankOf(after)];
  const changesDivision = from.index !== to.index;
  badge.show(from);
  tween<Node>(badge)
    .wait(PAUSE)
    .call(() => {
      if (after > before) {
        if (changesDivision) swapBadge(badge, { ...to, stars: to.stars - 1 }, () => addStar(badge, to, won));
        else addStar(badge, to, won);
      } else if (after < before) dropStar(badge, from, changesDivision ? () => swapBadge(badge, to) : undefined);
    })
    .start();
}
