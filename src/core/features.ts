import { FEATURES, type FeatureName, openingText } from '../data/features.ts';
import { ITEM } from '../data/itemIds.ts';
import { channel } from '../host/channel.ts';
import { PlayerInfo } from '../singletons.ts';
import { type Gain, isMatchFragment } from './gains.ts';
import type { UserData } from './records.ts';

type Reached = Pick<UserData, 'bestStage'>;

/** The best stage as players count it, from 1. */
export const shownStage = ({ bestStage }: Reached = PlayerInfo.userData): number => bestStage + 1;

export const isOpen = (feature: FeatureName, user?: Reached): boolean =>
  shownStage(user) >= FEATURES[feature].from || (feature === 'store' && channel.earlyStore);

/** Open, or with the next stage: what it needs is brought now. */
export const isNear = (feature: FeatureName): boolean =>
  isOpen(feature, { bestStage: PlayerInfo.userData.bestStage + 1 });

/** What a button says, or answers, until its feature is there; nothing from then on. */
export const lockedText = (feature: FeatureName): string | undefined =>
  isOpen(feature) ? undefined : openingText(feature);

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
