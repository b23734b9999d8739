import type { PlayerInfoApi } from '../contracts/services.ts';
import { publish } from '../singletons.ts';
import { newRecords } from './defaults.ts';
import { fromBase64, toBase64 } from './encoding.ts';
import { now } from './now.ts';
import { NumMath } from './numMath.ts';
import type { BigNum } from './records.ts';
import { SaveFile, type SaveHost } from './saveFile.ts';
import { isRecord } from './shape.ts';

/** JSON reviver that normalizes big numbers, such as gold and hit points. */
const reviveBigNum = (_key: string, value: unknown): unknown =>
  isRecord(value) && 'value' in value && 'unit' in value ? NumMath.turnToNum(value as unknown as BigNum) : value;

/** Records with values that change every second. */
const COUNTED = ['userData', 'timeData', 'questData'] as const;

/**
 * Creates the player's records. Log messages only name a record: its contents, or errors that quote them, could reveal
 * the account.
 */
function createPlayerInfo(host: SaveHost): PlayerInfoApi {
  const file = new SaveFile(host, 'pvpRecord');
  const info: PlayerInfoApi = {
    ...newRecords(now()),
    openId: null,
    lastVersion: 2,
    username: '',
    onLineTime: 0,
    revision: 0,

    saveUserData(key, encode = true) {
      info.revision++;
      file.markChanged(key, () => info.Base64Encode(info[key], encode));
    },

    countTime(seconds) {
      info.revision++;
      file.markCounted(
        COUNTED.map((key) => [key, () => info.Base64Encode(info[key], true)]),
        seconds,
      );
    },

    loadUserData(key, decode) {
      const text = file.read(key);
      if (!text) return text as undefined | null;
      try {
        const record = info.Base64Decode(text, decode);
        if (key === 'version' ? typeof record !== 'number' : record !== null && !isRecord(record))
          throw new TypeError();
        return record as never;
      } catch {
        (host.log ?? console.warn)(`"${key}" is damaged; the game starts without it`);
        file.keepDamaged(key, text);
        return null;
      }
    },

    takeOver: () => file.takeOver(),
    startSaving() {
      info.revision++;
      file.open();
    },
    saveNow: () => file.write(),
    isTakenOver: () => file.isTakenOver(),
    forgetAll: () => file.deleteAll(Object.keys(newRecords(now()))),

    Base64Encode(record, wrap) {
      const text = JSON.stringify(record) ?? '';
      return wrap ? toBase64(text) : text;
    },

    Base64Decode: (text, unwrap) => (text ? JSON.parse(unwrap ? fromBase64(text) : text, reviveBigNum) : null),
  };
  return info;
}

/** Creates the player's records and publishes them as `PlayerInfo`. */
export function startPlayerInfo(host: SaveHost): PlayerInfoApi {
  const info = createPlayerInfo(host);
  publish('PlayerInfo', info);
  return info;
}
