import type { VisitedPlayer } from '../../contracts/rewards.ts';
import { isOpen, shownBestStage } from '../../core/features.ts';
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
import { currentBuild } from './currentBuild.ts';
import { generateBuild } from './generatedBuild.ts';

/** A kind of cannon with its upgrade level, which is displayed plus 1. */
export interface UpgradedCannon {
  id: number;
  lv: number;
  star?: number;
}

/** A cannon with its stars, pedestal (`dz`) and orbs (`fq`), or a tower, which has its whole record in `star`. */
export interface BuiltPiece extends Cell {
  type: PieceType;
  lv: number;
  star?: number | TowerRecord;
  dz?: number;
  fq?: string;
  /** Detail record. Only the player's own pieces have it. */
  d?: PieceDetail;
}

/** Everything that others can see of a player. */
export interface Build extends VisitedPlayer {
  /** Number of likes. */
  zan: number;
  /** Stars in matches. Undefined until the player has unlocked matches. */
  dw?: number;
  /** Damage factors for all cannons, from achievements. */
  aBuff: Record<AchievementKey, number>;
  /** Damage bonus from quests: 0.1 means 10 % more. */
  qBuff: number;
  medal: { cannonDamage: number; magicDamage: number };
  /** The skin in use, for each kind of skin. */
  pf: Record<SkinKind, number>;
  /** Number of skins that the player owns. */
  pfNum: number;
  /** Light, shadow and star cannons, and the levels of the technologies. */
  research: Record<'research1' | 'research2' | 'research3', UpgradedCannon[]> & { research4: number[] };
  /** Runes in use. */
  stone: { id: number; lv: number }[];
  pet?: { id: number; lv: number; highSkill: boolean };
  map?: RoadRecord;
  box: BuiltPiece[];
}

const ownBuild = (player: VisitedPlayer): Build => ({
  ...player,
  ...currentBuild(),
  score: shownBestStage(),
  zan: 0,
  ...(isOpen('matches') && { dw: ranks.stars() }),
});

/** Returns what a player has built: the current state for the player themselves, a generated build for all others. */
export const buildOf = (player: VisitedPlayer): Build => (player.own ? ownBuild(player) : generateBuild(player));
