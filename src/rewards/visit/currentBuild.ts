/*
 * Collects the player's own build from `PlayerInfo` and the bonuses in `Global`, in the shape that
 * the visit texts read. Encoded levels are decoded on the way. Star cannons come from the pieces
 * in the box records: duplicates of a kind are reduced to the strongest one, then sorted with the
 * most stars first.
 */
import type { VisitedPlayer } from '../../contracts/rewards.ts';
import { cannonId, isStar, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import { allPieces } from '../../core/pieces.ts';
import type { ResearchEntry } from '../../core/records.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import type { Build, BuiltPiece, UpgradedCannon } from './build.ts';

/**
 * Stars decide first and the level only breaks a tie, so 3 stars at level 5 beat 2 stars at level
 * 90.
 */
const isBetter = (a: Required<UpgradedCannon>, b: Required<UpgradedCannon>): boolean =>
  a.star > b.star || (a.star === b.star && a.lv > b.lv);

/** Returns the player's best star cannon of each kind. */
function bestStarCannons(): UpgradedCannon[] {
  const best = new Map<number, Required<UpgradedCannon>>();
  for (const { type, record } of allPieces(PlayerInfo.boxData)) {
    if (type === 3 || !isStar(record.lv) || !record.d) continue;
    const { l, star } = starDetail(record.d)!;
    // Saved levels start at 1, but a build counts from 0: a saved 8 becomes 7. A saved 0 also
    // gives 0 instead of -1, and stars are at least 1.
    const cannon = {
      id: cannonId(type, record.lv),
      lv: Math.max(1, decodeNum(l)) - 1,
      star: Math.max(1, decodeNum(star)),
    };
    const known = best.get(cannon.id);
    if (!known || isBetter(cannon, known)) best.set(cannon.id, cannon);
  }
  return [...best.values()].sort((a, b) => b.star - a.star || b.lv - a.lv);
}

/** Returns the player's current cannons, upgrades and bonuses. */
export function currentBuild(): Omit<Build, keyof VisitedPlayer | 'zan' | 'dw'> {
  const { userData, researchData, stoneData, boxData, mapPathData } = PlayerInfo;
  const { bg, road, fk, stone } = userData.pf;
  const skins = { bg, road, fk, stone };
  const decodeLevels = (list: ResearchEntry[]) => list.map(({ id, lv }) => ({ id, lv: decodeNum(lv) }));
  // A negative pet id means that there is no pet; `pet` is then left out of the result.
  const { id, lv, highSkill } = userData.pet;
  return {
    aBuff: Global.achievementConfig.buff,
    qBuff: decodeNum(userData.questBuff),
    medal: Global.medalBuff,
    pf: { bg: bg.use, road: road.use, fk: fk.use, stone: stone.use },
    pfNum: Object.values(skins).reduce((sum, { have }) => sum + have.length, 0),
    research: {
      research1: decodeLevels(researchData.research1),
      research2: decodeLevels(researchData.research2),
      research3: bestStarCannons(),
      research4: researchData.research4.map(decodeNum),
    },
    stone: stoneData.stoneUsed.flat().flatMap((code) => (code < 0 ? [] : (Main.getStoneById(code) ?? []))),
    ...(id >= 0 && { pet: { id, lv: decodeNum(lv), highSkill } }),
    ...(mapPathData && { map: mapPathData }),
    box: boxData.mapBox as BuiltPiece[],
  };
}
