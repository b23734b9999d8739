import { FEATURES, type FeatureName, openingText } from '../data/features.ts';
import { ITEM } from '../data/itemIds.ts';
import { channel } from '../host/channel.ts';
import { PlayerInfo } from '../singletons.ts';
import { type Gain, isMatchFragment } from './gains.ts';
import type { UserData } from './records.ts';

type StageProgress = Pick<UserData, 'bestStage'>;

/** Returns the best stage as players see it, counted from 1. The record counts from 0. */
export const shownBestStage = ({ bestStage }: StageProgress = PlayerInfo.userData): number => bestStage + 1;

/** Returns whether the player has unlocked a feature. */
export const isOpen = (feature: FeatureName, user?: StageProgress): boolean =>
  shownBestStage(user) >= FEATURES[feature].from || (feature === 'store' && channel.earlyStore);

/** Returns whether a feature is open or opens with the next stage. Its pictures are loaded at that point. */
export const isNear = (feature: FeatureName): boolean =>
  isOpen(feature, { bestStage: PlayerInfo.userData.bestStage + 1 });

/** Returns the text for the button of a locked feature, such as "第51关解锁", or undefined once the feature is open. */
export const lockedText = (feature: FeatureName): string | undefined =>
  isOpen(feature) ? undefined : openingText(feature);

/** Items that only one feature uses. */
const ITEMS_OF: { readonly [Name in FeatureName]?: readonly number[] } = {
  runes: [ITEM.runeTicket],
  pet: [ITEM.goldenPill, ITEM.bread, ITEM.fineBread, ITEM.washPill, ITEM.collar, ITEM.helmet, ITEM.bracelet],
  battlePass: [ITEM.passCoin, ITEM.passCard],
  luckyHouse: [ITEM.luckyTicket],
  matches: [ITEM.starCard, ITEM.matchFragment, ITEM.matchExperience, ITEM.exclusiveStone],
  demonKing: [ITEM.invitation],
};

const FEATURE_OF = new Map(
  Object.entries(ITEMS_OF).flatMap(([feature, items]) => items.map((id) => [id, feature as FeatureName] as const)),
);

function lockedItem(id: number): string | undefined {
  const feature = isMatchFragment(id) ? 'matches' : FEATURE_OF.get(id);
  return feature && lockedText(feature);
}

/**
 * Returns when the player can use these rewards, if they can't use any of them yet. Shops show this text instead of the
 * price.
 */
export function lockedReason(gains: readonly Gain[]): string | undefined {
  const reasons = gains.map((gain) => (gain.kind === 'item' ? lockedItem(gain.id) : undefined));
  return reasons.every(Boolean) ? reasons[0] : undefined;
}
