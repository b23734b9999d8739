import type { PlayerInfoApi } from '../contracts/services.ts';
import { publish } from '../singletons.ts';
import { newRecords } from './defaults.ts';
import { fromBase64, toBase64 } from './encoding.ts';
import { now } from './now.ts';
import { NumMath } from './numMath.ts';
import type { BigNum } from './records.ts';
import { isRecord } from './shape.ts';

export interface StoreHost {
  /** Both may throw: a full or forbidden storage doesn't end the game. */
  storage: { get(key: string): string | null | undefined; set(key: string, text: string): void };
  ticking(): boolean;
  atTickEnd(action: () => void): void;
  /** Calls back whenever the page hides or closes. */
  whenLeaving(action: () => void): void;
  log?(message: string): void;
}

/** Gold and hit points come in finite and in their normal form. */
const reviveBigNum = (_key: string, value: unknown): unknown =>
  isRecord(value) && 'value' in value && 'unit' in value ? NumMath.turnToNum(value as unknown as BigNum) : value;

/** Logs name records and nothing else: what they hold, and errors that quote it, would give the account away. */
function createPlayerInfo({ storage, ticking, atTickEnd, whenLeaving, log = console.warn }: StoreHost): PlayerInfoApi {
  /** Texts on their way to the storage. What it refuses waits here for the next write of anything. */
  const unwritten = new Map<string, () => string>();
  const refused = new Set<string>();
  let endAwaited = false;

  function write(key: string, text: () => string): void {
    try {
      storage.set(key, text());
      unwritten.delete(key);
      refused.delete(key);
    } catch {
      if (!refused.has(key)) log(`"${key}" couldn't be written and will be tried again`);
      refused.add(key);
    }
  }

  function writeAll(): void {
    endAwaited = false;
    // The account goes first: a serial number is wasted rather than given twice when the page dies in between.
    const account = unwritten.get('userData');
    if (account) write('userData', account);
    for (const [key, text] of unwritten) if (text !== account) write(key, text);
  }

  /** Nothing when the key is empty, null when the storage itself fails. */
  function read(key: string): string | undefined | null {
    try {
      return storage.get(key) || undefined;
    } catch {
      log(`"${key}" couldn't be fetched`);
      return null;
    }
  }

  /** The first damaged text of a record is kept beside it. */
  function keepDamaged(key: string, text: string): void {
    const side = `${key}.damaged`;
    if (unwritten.has(side) || read(side)) return;
    unwritten.set(side, () => text);
    writeAll();
  }

  const info: PlayerInfoApi = {
    ...newRecords(now()),
    openId: null,
    lastVersion: 2,
    username: '',
    onLineTime: 0,
    lastPlayRecord: undefined,

    saveUserData(key, encode = true) {
      unwritten.set(key, () => info.Base64Encode(info[key], encode));
      if (!ticking()) writeAll();
      else if (!endAwaited) {
        endAwaited = true;
        atTickEnd(writeAll);
      }
    },

    loadUserData(key, decode) {
      const text = read(key);
      if (!text) return text as undefined | null;
      try {
        const record = info.Base64Decode(text, decode);
        if (key === 'version' ? typeof record !== 'number' : record !== null && !isRecord(record))
          throw new TypeError();
        return record as never;
      } catch {
        log(`"${key}" couldn't be read`);
        keepDamaged(key, text);
        return null;
      }
    },

    Base64Encode(record, wrap) {
      const text = JSON.stringify(record) ?? '';
      return wrap ? toBase64(text) : text;
    },

    Base64Decode: (text, unwrap) => (text ? JSON.parse(unwrap ? fromBase64(text) : text, reviveBigNum) : null),
  };
  whenLeaving(writeAll);
  return info;
}

export function startStore(host: StoreHost): PlayerInfoApi {
  const info = createPlayerInfo(host);
  publish('PlayerInfo', info);
  return info;
}
