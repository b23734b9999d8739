/*
 * Checks what a player gets back after the page ends at a bad moment. A first game runs on a Map
 * as its storage, some tests copy or damage the texts in it, and a second game starts from them so
 * that the records can be compared. Subclasses of Map record each write or refuse access. The
 * order matters: starting a game ends the one before, so everything needed from the first is
 * collected before the second starts.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { encodeNum, fromBase64, toBase64 } from '../../src/core/encoding.ts';
import type { RecordKey, UserData } from '../../src/core/records.ts';
import type { Purse } from '../../src/ui/purse.ts';
import { startGame } from '../startGame.ts';

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

const AT_START: RecordKey[] = [
  'userData',
  'gameSet',
  'timeData',
  'researchData',
  'stoneData',
  'boxData',
  'questData',
  'shareData',
  'mapPathData',
  'insertAdData',
  'version',
];
/** Read by their features when these open. */
const LATER: RecordKey[] = ['shenmiData', 'pvpRecord'];
const ALL = [...AT_START, ...LATER];
/**
 * Saving and loading a record have to use the same flag, otherwise it would be read in another
 * form than it was written in.
 */
const isWrapped = (key: RecordKey) => key !== 'version' && key !== 'pvpRecord';

/** Lets a player build cannons while the first waves come. */
function play(storage: Map<string, string>, seconds = 8) {
  const game = startGame({ storage });
  game.seconds(1.5);
  for (let i = 0; i < seconds; i++) {
    game.bottom.btnEvent(undefined, 2);
    game.seconds(1);
  }
  return game;
}

/** Starts the game with these texts, and returns all records as the game then has them. */
function reopen(texts: Iterable<[string, string]>) {
  // The texts are copied into a plain Map. It accepts writes even if they come from a storage that
  // refuses them, and the caller's texts stay as they were for the next run.
  const { seconds, storage, Main, PlayerInfo } = startGame({ storage: new Map(texts) });
  seconds(1.2);
  expect(Main.loaded).toBe(true);
  // Cloned, so that later changes to the live records do not reach the result.
  const atStart = AT_START.map((key) => [key, structuredClone(PlayerInfo[key])]);
  const later = LATER.map((key) => [key, PlayerInfo.loadUserData(key, isWrapped(key))]);
  return { storage, records: Object.fromEntries([...atStart, ...later]) as Record<RecordKey, unknown> };
}

describe('the next start', () => {
  it.each(ALL)('loses no other record if "%s" is damaged, and keeps the damaged text', (key) => {
    const { PlayerInfo, storage: texts, frames } = play(new Map());
    Object.assign(PlayerInfo, { shenmiData: { goods: [1, 2] }, pvpRecord: { seed: 3 } });
    // Writes a text for each key, including the two records that have just been filled by hand.
    // Without it, there might be nothing to damage.
    for (const each of ALL) PlayerInfo.saveUserData(each, isWrapped(each));
    frames(1);
    const { records: whole } = reopen(texts);
    const text = texts.get(key)!;
    // The text is cut in half, is not valid base64, or decodes to valid JSON that is a string
    // instead of a record. A text of one character has an empty half, which the filter drops.
    for (const damaged of [text.slice(0, text.length / 2), '%', toBase64('"a text"')].filter(Boolean)) {
      const { records, storage } = reopen(new Map(texts).set(key, damaged));
      expect(storage.get(`${key}.damaged`)).toBe(damaged);
      for (const other of ALL) if (other !== key) expect(records[other]).toEqual(whole[other]);
    }
  });

  it('restores the cannons that were saved last, whenever the page was killed', () => {
    const moments: [string, string][][] = [];
    class Watched extends Map<string, string> {
      override set(key: string, text: string): this {
        super.set(key, text);
        // Copies the whole storage after each single write, so a kill between two writes that
        // belong together is covered too.
        moments.push([...this]);
        return this;
      }
    }
    play(new Watched());
    expect(moments.length).toBeGreaterThan(20);
    for (const texts of moments) {
      const journal = JSON.parse(new Map(texts).get('journal') || '{}');
      // Cannons in the journal take precedence over the text under their own key. Moments before
      // the first save of cannons have neither and are not compared.
      const stored = journal.boxData ?? new Map(texts).get('boxData');
      const { boxData } = reopen(texts).records;
      if (stored) expect(boxData).toEqual(JSON.parse(fromBase64(stored)));
    }
  });

  it('restores the state from before the storage was full, after which the running game went on', () => {
    let isFull = false;
    class Limited extends Map<string, string> {
      override set(key: string, text: string): this {
        if (isFull) throw new Error('full');
        return super.set(key, text);
      }
    }
    const storage = new Limited();
    const { PlayerInfo, bottom, seconds } = play(storage, 3);
    // The running game goes on changing this object, so the comparison needs a clone.
    const before = structuredClone(PlayerInfo.boxData);
    isFull = true;
    bottom.btnEvent(undefined, 2);
    seconds(3);
    expect(PlayerInfo.boxData).not.toEqual(before);
    expect(reopen(storage).records.boxData).toEqual(before);
  });

  it('has at least as much gold as the counter showed, whenever the page was killed', () => {
    const guards = [11, 11, 11, 11].map((lv, x) => ({ type: 1 as const, lv, x: 1 + x, y: 2 }));
    const game = startGame({
      save: { userData: { stage: 9, bestStage: 9 }, boxData: { mapBox: guards } },
    });
    game.seconds(2);
    const purse = game.stage.root.find('gold') as Purse;
    // Samples 30 moments, 47 frames apart, which makes 1410 frames. The storage is copied with
    // each shown number, because the game keeps writing to it.
    const moments = Array.from({ length: 30 }, () => {
      game.frames(47);
      return { shown: Number(purse.text), texts: new Map(game.storage) };
    });
    expect(moments.at(-1)!.shown).toBeGreaterThan(50);
    for (const { shown, texts } of moments) {
      expect((reopen(texts).records.userData as UserData).money.value).toBeGreaterThanOrEqual(shown);
    }
  });

  it('stops when another page has taken over the save, and can continue from there', () => {
    const { storage, stage, host, seconds, tap } = play(new Map(), 1);
    host.show();
    expect(host.restarts).toBe(0);
    storage.set('owner', 'another page');
    storage.set('boxData', 'its cannons');
    seconds(2);
    // The foreign text is still there after two more seconds, so the stopped game has not written
    // over it.
    expect([stage.scene?.name, storage.get('boxData')]).toEqual(['elsewhere', 'its cannons']);
    tap(stage.root.find('goOn')!);
    host.show();
    // Two restarts are counted once both the tap on the button and the return to the page are
    // done.
    expect(host.restarts).toBe(2);

    // The start scene does not restart, although the storage still belongs to the other page.
    const waiting = startGame({ scene: 'start', storage });
    waiting.host.show();
    expect(waiting.host.restarts).toBe(0);
  });

  it('teaches new players even if the browser forbids the storage', () => {
    class Forbidden extends Map<string, string> {
      override get(): never {
        throw new Error('forbidden');
      }
      override set(): never {
        throw new Error('forbidden');
      }
    }
    // As a newcomer, the game starts without prepared records. Writing those would already throw
    // here, before the game runs.
    const { Guide, PlayerInfo, seconds } = startGame({ newcomer: true, storage: new Forbidden() });
    seconds(3);
    expect([PlayerInfo.userData.firstGame, Guide!.lesson]).toEqual([true, 'firstGame']);
  });

  it('does not freeze on a huge stage or level', () => {
    const huge = encodeNum(1e15);
    const started = process.cpuUsage();
    const { Main, seconds } = startGame({
      save: {
        userData: { stageM: [huge, huge] },
        researchData: { research1: [{ id: 101, lv: huge }], research4: Array(11).fill(huge) },
        boxData: { mapBox: [{ type: 1, lv: 15, x: 2, y: 2, d: { i: 5, l: huge, star: huge } }] },
      },
    });
    seconds(2);
    expect(Main.loaded).toBe(true);
    // Processor time, because a busy machine needs more real time.
    expect(process.cpuUsage(started).user / 1000).toBeLessThan(4000);
  });
});
