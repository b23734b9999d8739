import { UNLOCK } from '../data/board.ts';
import { ITEM } from '../data/itemIds.ts';
import { PlayerInfo } from '../singletons.ts';
import { type Gain, isMatchFragment } from './gains.ts';

export type FeatureName = keyof typeof UNLOCK;

export const isOpen = (feature: FeatureName): boolean => PlayerInfo.userData.bestStage + 1 >= UNLOCK[feature];

/** What a button says, or answers, until its feature is there; nothing from then on. */
export const lockedText = (feature: FeatureName): string | undefined =>
  isOpen(feature) ? undefined : `第${UNLOCK[feature]}关解锁`;

/** Items that are good for one feature alone. */
const ONLY_FOR: { readonly [Name in FeatureName]?: readonly number[] } = {
  runes: [ITEM.runeTicket],
  pet: [ITEM.goldenPill, ITEM.bread, ITEM.fineBread, ITEM.washPill, ITEM.collar, ITEM.helmet, ITEM.bracelet],
  battlePass: [ITEM.passCoin, ITEM.passCard],
  luckyHouse: [ITEM.luckyTicket],
  matches: [ITEM.starCard, ITEM.matchFragment, ITEM.matchExperience, ITEM.exclusiveStone],
  demonKing: [ITEM.invitation],
};

const FEATURE_OF = new Map(
  Object.entries(ONLY_FOR).flatMap(([feature, items]) => items.map((id) => [id, feature as FeatureName] as const)),
);

function lockedItem(id: number): string | undefined {
  const feature = isMatchFragment(id) ? 'matches' : FEATURE_OF.get(id);
  return feature && lockedText(feature);
}

/** Whoever sells something says this instead of a price as long as the buyer couldn't use anything of it. */
export function uselessYet(gains: readonly Gain[]): string | undefined {
  const reasons = gains.map((gain) => (gain.kind === 'item' ? lockedItem(gain.id) : undefined));
  return reasons.every(Boolean) ? reasons[0] : undefined;
}
