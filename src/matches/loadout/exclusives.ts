import { type Cost, spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { whileRunning } from '../../core/period.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { exclusiveKinds, STONE_VIDEOS } from '../../data/matches.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { MAX_EXCLUSIVE_LEVEL } from '../core/entry.ts';
import { type Exclusive, exclusiveAt, exclusivesInUse } from '../play/myEntry.ts';

/** Stones needed to win each cannon. */
const UNLOCK_STONES = [138, 138, 198, 168];
/** Stones for an upgrade: this number plus the current level. */
const UPGRADE_STONES = 14;

/** Returns all four exclusive cannons. */
export const exclusives = (): Exclusive[] => exclusiveKinds.map((_, index) => exclusiveAt(index + 1));

export function saveExclusives(all: readonly Exclusive[]): void {
  const { pvpData } = PlayerInfo.userData;
  pvpData.zsD = Object.fromEntries(
    all.map(({ level, inUse }, index) => [index + 1, level && `${level}_${inUse ? 1 : 0}`]),
  );
  pvpData.zs = exclusivesInUse();
  PlayerInfo.saveUserData('userData');
}

/** Returns the price of the next level, or undefined at the highest one. */
export function costOf(index: number): Extract<Cost, { kind: 'item' }> | undefined {
  const { level } = exclusiveAt(index + 1);
  return level < MAX_EXCLUSIVE_LEVEL
    ? { kind: 'item', id: ITEM.exclusiveStone, num: level ? UPGRADE_STONES + level : UNLOCK_STONES[index] }
    : undefined;
}

/** Wins a cannon or upgrades it. New cannons aren't used in matches until the player selects them. */
export function upgradeExclusive(index: number): boolean {
  const cost = costOf(index);
  if (!cost || !spend(cost)) return false;
  const all = exclusives();
  all[index].level++;
  saveExclusives(all);
  return true;
}

export function levelText(level: number): string {
  if (!level) return '未解锁';
  return level > 1 ? `强化${level - 1}级` : '未强化';
}

/** Returns the chance in percent that a cannon bought in a match is one of these. */
export const drawRate = (all: readonly Pick<Exclusive, 'level'>[]): number =>
  all.reduce((rate, { level }) => rate + Math.max(0, level - 1), 10);

/** Returns how many videos can still give a stone today. */
export const videosLeft = (): number => PlayerInfo.userData.adZssTime ?? STONE_VIDEOS;

/** Gives the stone for a video, unless the limit for today has been reached. */
export function takeVideoStone(): Gain[] {
  if (videosLeft() <= 0) return [];
  PlayerInfo.userData.adZssTime = videosLeft() - 1;
  return grant([item(ITEM.exclusiveStone)]);
}

/** Returns whether the event that offers stones is running. Only the pay edition has it. */
export const isStoneEventRunning = (): boolean =>
  Global.payGame && whileRunning(PlayerInfo.userData.actZS) !== undefined;
