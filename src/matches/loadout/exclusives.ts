import { type Cost, spend } from '../../core/costs.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { ifRunning } from '../../core/period.ts';
import { item } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { exclusiveKinds, STONE_VIDEOS } from '../../data/matches.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { TOP_EXCLUSIVE } from '../core/entry.ts';
import { type Exclusive, exclusiveAt, fielded } from '../play/me.ts';

/** Stones that win each of them. */
const COMPOSING = [138, 138, 198, 168];
/** Stones for the next level: the level and this. */
const RAISING = 14;

/** All four, from place 1 on. */
export const exclusives = (): Exclusive[] => exclusiveKinds.map((_, at) => exclusiveAt(at + 1));

export function keep(all: readonly Exclusive[]): void {
  const { pvpData } = PlayerInfo.userData;
  pvpData.zsD = Object.fromEntries(all.map(({ level, fights }, at) => [at + 1, level && `${level}_${fights ? 1 : 0}`]));
  pvpData.zs = fielded();
  PlayerInfo.saveUserData('userData');
}

/** None at the highest level. */
export function costOf(at: number): Extract<Cost, { kind: 'item' }> | undefined {
  const { level } = exclusiveAt(at + 1);
  return level < TOP_EXCLUSIVE
    ? { kind: 'item', id: ITEM.exclusiveStone, num: level ? RAISING + level : COMPOSING[at] }
    : undefined;
}

/** Wins a cannon, or makes it stronger. Whoever is new waits to be sent to fight. */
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

/** Percent with which a cannon drawn in a match is one of these. */
export const rateOf = (all: readonly Pick<Exclusive, 'level'>[]): number =>
  all.reduce((rate, { level }) => rate + Math.max(0, level - 1), 10);

/** Stones for videos that the day still has. */
export const videosLeft = (): number => PlayerInfo.userData.adZssTime ?? STONE_VIDEOS;

/** Gives what a video brings, as long as the day has some. */
export function stoneOfVideo(): Gain[] {
  if (videosLeft() <= 0) return [];
  PlayerInfo.userData.adZssTime = videosLeft() - 1;
  return grant([item(ITEM.exclusiveStone)]);
}

/** The event that has stones, where they are sold. */
export const stonesRun = (): boolean => Global.payGame && ifRunning(PlayerInfo.userData.actZS) !== undefined;
