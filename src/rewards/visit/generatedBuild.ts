import type { VisitedPlayer } from '../../contracts/rewards.ts';
import { cannonId, FIRST_GOD, FIRST_STAR, isGod, kindOf, LAST_ORDINARY } from '../../core/cannonKinds.ts';
import { GetMapIndex } from '../../core/cannonRules.ts';
import { getBuffPer, getLvUpNeed } from '../../core/medalSteps.ts';
import { achievementBonus } from '../../data/achievements.ts';
import { FEATURES } from '../../data/features.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { BEST_IN_MATCHES } from '../../data/ranks.ts';
import { stoneType } from '../../data/runes.ts';
import { stoneUnLockNum } from '../../data/stages.ts';
import { researchType } from '../../data/technologies.ts';
import fixedBuild from '../../data/visitedPlayer.json';
import type { Build, BuiltPiece, UpgradedCannon } from './build.ts';

/* The other players are made up. Their builds are generated from their id and stage, so they are always the same. */

/** Stages from which these players have star cannons, gods and demons, and orbs. */
const FIRST_STARS_STAGE = 110;
const FIRST_GODS_STAGE = 400;
const FIRST_ORBS_STAGE = 700;
/** Levels of the technologies at stage 1000. */
const TECHNOLOGY_LEVELS = [36, 68, 92, 50, 40, 30, 20, 10, 118, 104, 25];
const PET_COUNT = 13;
const SKIN_COUNT = 5;

/** Returns a pseudo-random number below `limit`. It is always the same for the same player and topic. */
type PlayerRandom = (topic: number, limit: number) => number;

function randomOf(id: number): PlayerRandom {
  return (topic, limit) => {
    const mixed = Math.imul(id + topic * 0x3c6ef372, 0x85ebca6b);
    return (Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35) >>> 16) % limit;
  };
}

/** Returns the typical level at a stage, for levels that have no maximum. */
const levelAt = (stage: number): number => 1.1 * stage ** 0.81;

/** Returns the ordinary cannons of a type. The first kinds have the highest levels; `factor` scales all of them. */
function ordinaryCannons(type: 1 | 2, stage: number, factor: number): UpgradedCannon[] {
  const stagesSinceUnlock = stage - (type === 2 ? FEATURES.shadow.from : 0);
  const count = stagesSinceUnlock < 0 ? 0 : Math.min(LAST_ORDINARY, 4 + Math.floor(stagesSinceUnlock / 8));
  return Array.from({ length: count }, (_, at) => ({
    id: cannonId(type, at + 1),
    lv: Math.round(levelAt(stage) * (factor - 0.012 * at)),
  }));
}

/** Returns the star cannons, best first, light and shadow in turn. Players start with different kinds. */
function starCannons(stage: number, random: PlayerRandom): Required<UpgradedCannon>[] {
  const count = Math.min(12, Math.max(0, Math.ceil((stage - FIRST_STARS_STAGE) / 45)));
  return Array.from({ length: count }, (_, at) => {
    const isGodCannon = stage >= FIRST_GODS_STAGE && at % 4 < 2;
    const kind = (random(3, 6) + Math.floor(at / 2)) % 6;
    const star = Math.min(9, Math.round(stage / 110)) - Math.floor(at / 2);
    return {
      id: cannonId(at % 2 ? 2 : 1, (isGodCannon ? FIRST_GOD : FIRST_STAR) + kind),
      lv: Math.round(levelAt(stage) * (1.2 - 0.09 * at)),
      star: Math.max(isGodCannon ? 5 : 1, star),
    };
  });
}

/** Puts the cannons on the recommended cells of the map. */
function placeCannons(
  type: 1 | 2,
  stage: number,
  strongestLevel: number,
  stars: Required<UpgradedCannon>[],
  random: PlayerRandom,
): BuiltPiece[] {
  const ownStars = stars.filter(({ id }) => kindOf(id).type === type);
  // Each god is placed once. Other star cannons are repeated with fewer stars.
  const repeated = stage < FIRST_GODS_STAGE ? [] : ownStars.filter(({ id }) => !isGod(kindOf(id).lv));
  const places = mapList[GetMapIndex(stage - 1)].initialBoxs.filter((place) => place.type === type);
  return places.slice(0, 3 + Math.floor(stage / 40)).flatMap(({ x, y }, at): BuiltPiece[] => {
    const cannon = ownStars[at] ?? repeated[at % repeated.length];
    if (!cannon) {
      const lv = strongestLevel - Math.floor((at - ownStars.length) / 2);
      return lv > 0 ? [{ type, x, y, lv }] : [];
    }
    const piece = {
      type,
      x,
      y,
      lv: kindOf(cannon.id).lv,
      star: ownStars[at] ? cannon.star : Math.max(1, cannon.star - 3),
    };
    if (at > 0) return [piece];
    const fq = `${random(17, 12)}_${Math.min(12, Math.floor(stage / 250))}`;
    return [{ ...piece, dz: random(4, 7), ...(stage >= FIRST_ORBS_STAGE && { fq }) }];
  });
}

/** Returns the damage bonus of a medal, in percent. It depends on the lowest level of all ordinary cannons. */
function medalOf(cannons: readonly UpgradedCannon[]): number {
  if (cannons.length < LAST_ORDINARY) return 0;
  const lowest = Math.min(...cannons.map(({ lv }) => lv + 1));
  let level = 0;
  while (level < 999 && lowest >= getLvUpNeed(level)) level++;
  return getBuffPer(level);
}

/** Returns the stars in matches. The best players have those of their ranking, all others have fewer. */
function matchStars(id: number, stage: number, random: PlayerRandom): number | undefined {
  if (stage < FEATURES.matches.from) return undefined;
  const row = BEST_IN_MATCHES.find(([, playerId]) => playerId === id);
  if (row) return row[4];
  const won = Math.floor((stage - FEATURES.matches.from) / 16) + random(18, 12);
  return Math.min(1 + won, BEST_IN_MATCHES.at(-1)![4]! - 1);
}

/** Generates what a made-up player has built. One of them has a fixed build from a data file. */
export function generateBuild(player: VisitedPlayer): Build {
  if (player.id === fixedBuild.id) return { ...(fixedBuild as Omit<Build, keyof VisitedPlayer>), ...player };
  const { id, score: stage, rank, vip } = player;
  const random = randomOf(id);
  const light = ordinaryCannons(1, stage, 0.94 + random(1, 7) / 100);
  const shadow = ordinaryCannons(2, stage, 0.76 + random(2, 14) / 100);
  const stars = starCannons(stage, random);
  const mapIndex = GetMapIndex(stage - 1);
  const achievement = (topic: number) =>
    1 + (achievementBonus[Math.min(9, Math.floor(Math.log(stage)) - 2 + random(topic, 2))] ?? 0);
  const slots = stage < FEATURES.runes.from ? 0 : stoneUnLockNum.flat().filter((from) => from <= stage).length;
  const hasSkins = stage >= 300;
  return {
    ...player,
    zan: Math.round(4000 / (rank + 3)) + random(5, 9),
    dw: matchStars(id, stage, random),
    aBuff: {
      ad: achievement(6),
      diamond: achievement(7),
      sign: achievement(8),
      onLine: achievement(9),
      add: achievement(10),
    },
    qBuff: stage < FEATURES.quests.from ? 0 : Math.round(stage / 12 + random(11, 9)) / 100,
    medal: { cannonDamage: medalOf(light), magicDamage: medalOf(shadow) },
    pf: { bg: 0, road: 0, fk: hasSkins ? random(12, SKIN_COUNT) : 0, stone: 0 },
    pfNum: 4 + Math.min(vip, 8) + (hasSkins ? 1 + random(13, 3) : 0),
    research: {
      research1: light,
      research2: shadow,
      research3: stars,
      research4: TECHNOLOGY_LEVELS.map((level, at) =>
        Math.min(Number(researchType[at].maxLv), Math.round((level * stage) / 1000)),
      ),
    },
    stone: stoneType.slice(0, slots).map((_, at) => {
      const rune = (at + random(14, 8)) % stoneType.length;
      const levels = Number(stoneType[rune].maxLv) || Number.POSITIVE_INFINITY;
      return { id: rune, lv: Math.max(0, Math.min(levels - 1, Math.round(levelAt(stage) / 14) - Math.floor(at / 2))) };
    }),
    ...(stage >= FEATURES.pet.from && {
      pet: { id: random(15, PET_COUNT), lv: Math.min(60, 1 + Math.round(stage / 22)), highSkill: random(16, 3) > 0 },
    }),
    map: { ...mapList[mapIndex].initialPath, mapIndex },
    box: [
      ...placeCannons(1, stage, light.length, stars, random),
      ...placeCannons(2, stage, shadow.length, stars, random),
    ],
  };
}
