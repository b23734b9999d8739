import type { PlayerInfoApi } from '../contracts/services.ts';
import { newSeason } from '../core/defaults.ts';
import { decodedName } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import type { Cell, RecordKey, RoadRecord } from '../core/records.ts';
import { conform, isRecord } from '../core/shape.ts';

const MERGED_WITH_DEFAULTS = [
  'userData',
  'gameSet',
  'timeData',
  'researchData',
  'stoneData',
  'boxData',
  'questData',
  'shareData',
  'insertAdData',
] as const satisfies RecordKey[];

const isCell = (value: unknown): value is Cell =>
  isRecord(value) && Number.isInteger(value.x) && Number.isInteger(value.y);

function isRoadRecord(value: unknown): value is RoadRecord {
  if (!isRecord(value)) return false;
  const { road1, road2 = [], road3 = [] } = value;
  return [road1, road2, road3].every((road) => Array.isArray(road) && road.every(isCell));
}

function readVersion(info: PlayerInfoApi): void {
  const stored = info.loadUserData('version');
  if (stored) info.lastVersion = stored;
  if (!stored || stored < info.version) info.saveUserData('version', false);
}

/** Loads the saved records and makes this page their owner. Missing and damaged fields keep their defaults. */
export function loadData(info: PlayerInfoApi): void {
  info.takeOver();
  readVersion(info);
  // The defaults were created before the time was known.
  info.userData.zhanling = newSeason(now());
  const stored = Object.fromEntries(MERGED_WITH_DEFAULTS.map((key) => [key, info.loadUserData(key, true)]));
  for (const key of MERGED_WITH_DEFAULTS) {
    if (stored[key]) Object.assign(info[key], conform<object>(info[key], stored[key]));
  }
  const road = info.loadUserData('mapPathData', true);
  if (isRoadRecord(road)) info.mapPathData = road;

  const { userData } = info;
  // A first game would remove all pieces. If only the account record was lost, the player keeps their cannons.
  if (stored.boxData && (stored.userData as typeof userData)?.firstGame !== true) {
    userData.firstGame = false;
  }
  userData.openId = info.openId ?? userData.openId;
  info.username = decodedName(userData.userName);
}
