import type { Visited } from '../../contracts/rewards.ts';
import { isOpen, shownStage } from '../../core/features.ts';
import { ranks } from '../../core/matchRanks.ts';
import type {
  AchievementKey,
  Cell,
  PieceDetail,
  PieceType,
  RoadRecord,
  SkinKind,
  TowerRecord,
} from '../../core/records.ts';
import { madeBuild } from './madeBuild.ts';
import { ownWorks } from './ownWorks.ts';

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

const ownBuild = (player: Visited): Build => ({
  ...player,
  ...ownWorks(),
  score: shownStage(),
  zan: 0,
  ...(isOpen('matches') && { dw: ranks.stars() }),
});

/** What a player has built, the own one as it stands. */
export const buildOf = (player: Visited): Build => (player.own ? ownBuild(player) : madeBuild(player));
