import type { Visited } from '../../contracts/rewards.ts';
import { decodeNum } from '../../core/encoding.ts';
import { isOpen, shownStage } from '../../core/features.ts';
import { idOf, isStar, starDetail } from '../../core/kinds.ts';
import { ranks } from '../../core/matchRanks.ts';
import { ownPieces } from '../../core/pieces.ts';
import type {
  AchievementKey,
  Cell,
  PieceDetail,
  PieceType,
  RoadRecord,
  SkinKind,
  TowerRecord,
} from '../../core/records.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { madeBuild } from './madeBuild.ts';

/** A kind of cannon that a player has raised; its level is shown plus 1. */
export interface RaisedCannon {
  id: number;
  lv: number;
  star?: number;
}

/** A cannon with its stars, pedestal and orbs, or a tower, which has its whole record in `star`. */
export interface BuiltPiece extends Cell {
  type: PieceType;
  lv: number;
  star?: number | TowerRecord;
  dz?: number;
  fq?: string;
  /** Of the player's own. */
  d?: PieceDetail;
}

/** All that others may see of a player. */
export interface Build extends Visited {
  /** How many liked it. */
  zan: number;
  /** Stars of the rank in matches; none before these open. */
  dw?: number;
  /** Factors on the damage of all cannons. */
  aBuff: Record<AchievementKey, number>;
  qBuff: number;
  medal: { cannonDamage: number; magicDamage: number };
  pf: Record<SkinKind, number>;
  pfNum: number;
  research: Record<'research1' | 'research2' | 'research3', RaisedCannon[]> & { research4: number[] };
  stone: { id: number; lv: number }[];
  pet?: { id: number; lv: number; highSkill: boolean };
  map?: RoadRecord;
  box: BuiltPiece[];
}

/** The best cannon of each kind that has stars. */
function ownStarCannons(): RaisedCannon[] {
  const best = new Map<number, Required<RaisedCannon>>();
  for (const { type, record } of ownPieces(PlayerInfo.boxData)) {
    if (type === 3 || !isStar(record.lv) || !record.d) continue;
    const { l, star } = starDetail(record.d)!;
    const one = { id: idOf(type, record.lv), lv: Math.max(1, decodeNum(l)) - 1, star: Math.max(1, decodeNum(star)) };
    const other = best.get(one.id);
    if (!other || one.star > other.star || (one.star === other.star && one.lv > other.lv)) best.set(one.id, one);
  }
  return [...best.values()].sort((a, b) => b.star - a.star || b.lv - a.lv);
}

function ownBuild(player: Visited): Build {
  const { userData, researchData, stoneData, boxData, mapPathData } = PlayerInfo;
  const { bg, road, fk, stone } = userData.pf;
  const skins = { bg, road, fk, stone };
  const raised = (list: typeof researchData.research1) => list.map(({ id, lv }) => ({ id, lv: decodeNum(lv) }));
  const { id, lv, highSkill } = userData.pet;
  return {
    ...player,
    score: shownStage(),
    zan: 0,
    ...(isOpen('matches') && { dw: ranks.stars() }),
    aBuff: Global.achievementConfig.buff,
    qBuff: decodeNum(userData.questBuff),
    medal: Global.medalBuff,
    pf: { bg: bg.use, road: road.use, fk: fk.use, stone: stone.use },
    pfNum: Object.values(skins).reduce((sum, { have }) => sum + have.length, 0),
    research: {
      research1: raised(researchData.research1),
      research2: raised(researchData.research2),
      research3: ownStarCannons(),
      research4: researchData.research4.map(decodeNum),
    },
    stone: stoneData.stoneUsed.flat().flatMap((code) => (code < 0 ? [] : (Main.getStoneById(code) ?? []))),
    ...(id >= 0 && { pet: { id, lv: decodeNum(lv), highSkill } }),
    ...(mapPathData && { map: mapPathData }),
    box: boxData.mapBox as BuiltPiece[],
  };
}

/** What a player has built, the own one as it stands. */
export const buildOf = (player: Visited): Build => (player.own ? ownBuild(player) : madeBuild(player));
