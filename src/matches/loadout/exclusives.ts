import { type Cost, spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { ifRunning } from '../../core/period.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { exclusiveKinds, STONE_VIDEOS } from '../../data/matches.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { TOP_EXCLUSIVE } from '../core/entry.ts';
import { type Exclusive, exclusiveAt, fielded } from '../play/me.ts';

/** Stones needed to win each cannon. */
const COMPOSING = [138, 138, 198, 168];
/** Stones for an upgrade: this number plus the current level. */
const RAISING = 14;

/** Returns all four exclusive cannons. */
export const exclusives = (): Exclusive[] => exclusiveKinds.map((_, at) => exclusiveAt(at + 1));

export function keep(all: readonly Exclusive[]): void {
  const { pvpData } = PlayerInfo.userData;
  pvpData.zsD = Object.fromEntries(all.map(({ level, fights }, at) => [at + 1, level && `${level}_${fights ? 1 : 0}`]));
  pvpData.zs = fielded();
  PlayerInfo.saveUserData('userData');
}

/** Returns the price of the next level, or undefined at the highest one. */
export function costOf(at: number): Extract<Cost, { kind: 'item' }> | undefined {
  const { level } = exclusiveAt(at + 1);
  return level < TOP_EXCLUSIVE
    ? { kind: 'item', id: ITEM.exclusiveStone, num: level ? RAISING + level : COMPOSING[at] }
    : undefined;
}

/** Wins a cannon or upgrades it. New cannons aren't used in matches until the player selects them. */
export function raise(at: number): boolean {
  const cost = costOf(at);
  if (!cost || !spend(cost)) return false;
  const all = exclusives();
  all[at].level++;
  keep(all);
  return true;
}

export function levelText(level: number): string {
  if (!level) return '未解锁';
  return level > 1 ? `强化${level - 1}级` : '未强化';
}

/** Returns the chance in percent that a cannon bought in a match is one of these. */
export const rateOf = (all: readonly Pick<Exclusive, 'level'>[]): number =>
  all.reduce((rate, { level }) => rate + Math.max(0, level - 1), 10);

/** Returns how many videos can still give a stone today. */
export const videosLeft = (): number => PlayerInfo.userData.adZssTime ?? STONE_VIDEOS;

/** Gives the stone for a video, unless the limit for today has been reached. */
export function stoneOfVideo(): Gain[] {
  if (videosLeft() <= 0) return [];
  PlayerInfo.userData.adZssTime = videosLeft() - 1;
  return grant([item(ITEM.exclusiveStone)]);
}

/** Returns whether the event that offers stones is running. Only the edition with VIP levels has it. */
export const isStoneEventRunning = (): boolean => Global.payGame && ifRunning(PlayerInfo.userData.actZS) !== undefined;
