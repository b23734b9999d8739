import { starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownBestStage } from '../../core/features.ts';
import { ranks } from '../../core/matchRanks.ts';
import type { MapRecord } from '../../core/records.ts';
import { channelId } from '../../host/channel.ts';
import { host } from '../../host/index.ts';
import type { RankRecord } from '../../host/services.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import type { UpgradedCannon } from '../visit/build.ts';
import { currentBuild } from '../visit/currentBuild.ts';

/** Stage at which the player's name is sent. */
const NAME_STAGE = 46;

/** Converts a cannon or tower for the record. JSON leaves out the fields that are undefined. */
function publicPiece({ type, x, y, lv, d }: MapRecord): object {
  if (type === 3) return { type, x, y, lv, star: d };
  const { star, dz, fq } = starDetail(d) ?? {};
  return { type, x, y, lv, star: star && decodeNum(star), dz, fq };
}

const withSkills = (list: UpgradedCannon[]) =>
  list.map((cannon) => ({ ...cannon, skill: Main.getAttrById(cannon.id)?.skill }));

/** Returns the player's cannons and upgrades, for others who visit them. */
function buildSummary(): object {
  const { research, ...build } = currentBuild();
  const { research1, research2, research4 } = research;
  return {
    ...build,
    box: PlayerInfo.boxData.mapBox.map(publicPiece),
    score: PlayerInfo.userData.bestStage,
    stone: build.stone.map(({ id, lv }) => ({ id, lv })),
    research: { research1: withSkills(research1), research2: withSkills(research2), research4 },
    vipBuff: Global.vipBuff,
  };
}

/** Returns the data that a ranking service receives about the player. */
export function rankRecord(): RankRecord {
  const { userData, username } = PlayerInfo;
  const { area, bestStage: score, vip } = userData;
  return {
    channelId: channelId(),
    area,
    score,
    data: JSON.stringify(buildSummary()),
    ios: host.system.ios ? 1 : 0,
    dw: ranks.stars(),
    adGame: Global.payGame ? 0 : 1,
    ...(username && shownBestStage() === NAME_STAGE && { name: username }),
    ...(Global.payGame && vip.lv > 0 && { vip: vip.lv }),
  };
}
