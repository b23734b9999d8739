/*
 * Checks how records get from memory to the storage and back when writes fail, texts are damaged
 * or two pages are open. A test changes `info`, asks for a save within `tick`, and then opens
 * another store on the same Map to see what a later page would load. `memoryStore` uses a given
 * Map itself and not a copy, so such stores share one storage like two pages of a browser.
 * `allowWrites` sets how many texts still get through, which stops a save at an exact step.
 */
import { expect, test, vi } from 'vitest';
import { fromBase64, toBase64 } from '../../src/core/encoding.ts';
import { memoryStore, storedTexts } from './memoryStore.ts';

/** Creates a page that has loaded its records and may write. */
function play(texts?: Map<string, string> | [string, string][]) {
  // The order matters: nothing is written before `startSaving`, and the tick then flushes what
  // opening the page has caused. The array is emptied in place because the storage keeps adding to
  // this same one.
  const store = memoryStore(texts);
  store.info.takeOver();
  store.info.startSaving();
  store.tick();
  store.written.length = 0;
  return store;
}

/** Lets the storage behave as if it were nearly full. */
function refuseLongTexts(storage: Map<string, string>): void {
  // Bound before the spy takes its place; otherwise the call below would reach the spy again and
  // never end.
  const set = storage.set.bind(storage);
  vi.spyOn(storage, 'set').mockImplementation((key, text) => {
    if (text.length > 5000) throw new Error('full');
    return set(key, text);
  });
}

// The name is outside Latin-1, so it also shows that the base64 encoding keeps such characters.
// `pvpRecord` and `version`, saved with `false`, are stored as plain JSON. A record that was never
// stored loads as undefined.
test('records are loaded as they were saved', () => {
  const { info, storage, tick } = play();
  info.userData.userName = '守殿';
  info.pvpRecord = { list: [] };
  tick(() => {
    info.saveUserData('userData');
    info.saveUserData('pvpRecord', false);
    info.saveUserData('version', false);
  });
  expect(JSON.parse(fromBase64(storage.get('userData')!))).toEqual(info.userData);
  expect(storage.get('pvpRecord')).toBe('{"list":[]}');
  expect(storage.get('version')).toBe('2');
  const next = memoryStore(storage).info;
  expect(next.loadUserData('userData', true)).toEqual(info.userData);
  expect(next.loadUserData('pvpRecord')).toEqual({ list: [] });
  expect(next.loadUserData('boxData', true)).toBeUndefined();
});

// Neither a tick nor closing the page writes anything before `startSaving`. Afterwards two saves
// of one record in a tick give one write with the last value, 6. As only one record has changed,
// no journal is written.
test('nothing is written before all records have been read, and then once per tick', () => {
  const { info, storage, written, tick, leave } = memoryStore();
  tick(() => info.saveUserData('userData'));
  leave();
  expect(written).toEqual([]);
  info.takeOver();
  info.startSaving();
  tick(() => {
    info.userData.addNum = 7;
    info.saveUserData('userData');
    info.userData.addNum = 6;
    info.saveUserData('userData');
    expect(written).toEqual(['owner']);
  });
  expect(written).toEqual(['owner', 'userData']);
  expect(JSON.parse(fromBase64(storage.get('userData')!)).addNum).toBe(6);
});

test('a page that closes during a tick writes everything first', () => {
  const { info, storage, tick, leave } = play();
  tick(() => {
    info.saveUserData('boxData');
    leave();
    expect(storage.has('boxData')).toBe(true);
  });
});

test('changes of one tick are written together or not at all, even if the page closes or the storage is full', () => {
  const pay = ({ info, tick }: ReturnType<typeof play>) =>
    tick(() => {
      info.userData.addNum = 7;
      info.boxData.haveBoxType1 = [{ lv: 5 }];
      info.saveUserData('userData');
      info.saveUserData('boxData');
    });
  const bare = () => new Map(storedTexts({ userData: { addNum: 8 }, boxData: { haveBoxType1: [] } }));
  const read = (texts: Map<string, string>) => {
    const { info } = memoryStore(texts);
    return [info.loadUserData('userData', true)?.addNum, info.loadUserData('boxData', true)?.haveBoxType1.length];
  };
  // With 0 writes not even the journal is stored, so the old values [8, 0] remain. With 1 write
  // only the journal is stored, and the next page completes both records from it, giving [7, 1].
  // More writes must give the same result, wherever the save stops.
  const outcomes = [0, 1, 2, 3, 4].map((writes) => {
    const store = play(bare());
    store.allowWrites(writes);
    pay(store);
    // The copy is the storage as a page that died now would leave it. It must be taken before
    // writes are allowed again.
    const dead = read(new Map(store.storage));
    // If the page stays open, its next change also writes what could not be written before.
    store.allowWrites();
    store.tick(() => store.info.saveUserData('gameSet'));
    expect(read(new Map(store.storage))).toEqual([7, 1]);
    return dead;
  });
  expect(outcomes).toEqual([
    [8, 0],
    [7, 1],
    [7, 1],
    [7, 1],
    [7, 1],
  ]);
});

// Nine counted seconds write nothing and the tenth writes all three records. The save of `gameSet`
// takes the counted time along and restarts the ten seconds, so nine more are silent again. The
// journal encloses each group: it is written before the records and once more after them.
test('counted time is written with the next change, when the page closes, or after ten seconds', () => {
  const { info, written, tick, leave } = play();
  const count = (seconds: number) => {
    written.length = 0;
    for (let i = 0; i < seconds; i++) tick(() => info.countTime(1));
    return written.filter((key) => key !== 'journal');
  };
  const counted = ['userData', 'timeData', 'questData'];
  expect(count(9)).toEqual([]);
  expect(count(1)).toEqual(counted);
  expect(count(9)).toEqual([]);
  tick(() => info.saveUserData('gameSet'));
  expect(written).toEqual(['journal', ...counted, 'gameSet', 'journal']);
  expect(count(9)).toEqual([]);
  leave();
  expect(written).toEqual(['journal', ...counted, 'journal']);
});

test('the player is told at each new failure to save and then once a minute, and the log never quotes a record', () => {
  const { info, notices, logs, tick, allowWrites } = play();
  info.userData.openId = 987654;
  /** Plays for some seconds and returns how often the player was told. */
  const noticesIn = (seconds: number) => {
    notices.length = 0;
    tick(() => info.saveUserData('userData'));
    for (let i = 0; i < seconds; i++) tick(() => info.countTime(1));
    return notices.length;
  };
  allowWrites(0);
  // The first failure is told at once, and 59 seconds pass without a repetition. The next second
  // completes the minute and brings the second notice. After writes have succeeded, a new failure
  // is told at once again.
  expect([noticesIn(59), noticesIn(1), noticesIn(59)]).toEqual([1, 1, 0]);
  allowWrites();
  expect(noticesIn(120)).toBe(0);
  allowWrites(0);
  expect(noticesIn(59)).toBe(1);
  // The error of the test storage quotes the text it refused, which is how a record could get into
  // the log.
  expect(logs.join()).not.toContain('987654');
});

// The new recording has over 6000 characters and the storage refuses more than 5000. The old
// recording is given up so that `userData` can be stored, and the player gets no notice because
// the progress is saved.
test('the recording of the last match is deleted if the storage is full', () => {
  const { info, storage, tick, notices } = play(storedTexts({ pvpRecord: { list: [1] } }));
  refuseLongTexts(storage);
  info.pvpRecord = { list: ['x'.repeat(6000)] } as never;
  tick(() => {
    info.userData.addNum = 4;
    info.saveUserData('userData');
    info.saveUserData('pvpRecord', false);
  });
  const next = memoryStore(storage).info;
  expect([next.loadUserData('userData', true)?.addNum, next.loadUserData('pvpRecord'), notices]).toEqual([
    4,
    undefined,
    [],
  ]);
});

test('an interrupted write never replaces newer data', () => {
  const { info, storage, tick, allowWrites } = play();
  const save = (addNum: number) => {
    info.userData.addNum = addNum;
    info.saveUserData('userData');
  };
  info.pvpRecord = { list: ['x'.repeat(6000)] } as never;
  // Only the journal can be written, but not the records.
  allowWrites(1);
  tick(() => {
    save(4);
    info.saveUserData('pvpRecord', false);
  });
  allowWrites();
  refuseLongTexts(storage);
  // The storage still holds a journal with 4, and the long recording still can't be stored. If
  // that journal outlived this save, the next page would put 4 back over 5.
  tick(() => save(5));
  expect(memoryStore(storage).info.loadUserData('userData', true)?.addNum).toBe(5);
});

test('nothing is written while an interrupted write cannot be read', () => {
  const { info, storage, tick, allowWrites } = play();
  allowWrites(1);
  info.userData.addNum = 4;
  tick(() => {
    info.saveUserData('userData');
    info.saveUserData('boxData');
  });
  const fail = () => {
    throw new Error('not now');
  };
  // The page looks for an interrupted write when it opens, and again before it loads the records.
  vi.spyOn(storage, 'get').mockImplementationOnce(fail).mockImplementationOnce(fail);
  const next = play(storage);
  next.info.saveUserData('userData');
  // The journal may hold newer data than the records, so a page that couldn't read it has to
  // refuse every save. The last line opens a third page, which can read again and still finds the
  // 4.
  expect(next.info.saveNow()).toBe(false);
  expect(memoryStore(storage).info.loadUserData('userData', true)?.addNum).toBe(4);
});

test('saveNow returns whether all changes are safely stored', () => {
  const { info, storage, allowWrites } = play();
  info.userData.addNum = 4;
  info.saveUserData('userData');
  allowWrites(0);
  expect(info.saveNow()).toBe(false);
  allowWrites();
  expect(info.saveNow()).toBe(true);
  // Opening another page on the same storage takes the save over. The first page then answers
  // false although it has no unsaved change.
  play(storage);
  expect(info.saveNow()).toBe(false);
});

// The first page tries to write twice, at the end of a tick and on leaving, but its player is told
// once. The stored value is 3 from the second page, not 8.
test('only the page that opened the save last may write', () => {
  const storage = new Map<string, string>();
  const first = play(storage);
  first.tick(() => first.info.saveUserData('userData'));
  const second = play(storage);
  second.info.userData.addNum = 3;
  second.tick(() => second.info.saveUserData('userData'));
  first.info.userData.addNum = 8;
  first.tick(() => first.info.saveUserData('userData'));
  first.leave();
  expect(first.notices).toEqual(['taken over']);
  expect([first.info.isTakenOver(), second.info.isTakenOver()]).toEqual([true, false]);
  expect(memoryStore(storage).info.loadUserData('userData', true)?.addNum).toBe(3);
});

test('a record that could not be read is never overwritten', () => {
  const store = play(storedTexts({ userData: { addNum: 5 } }));
  const { storage, info, tick, notices } = store;
  const get = vi.spyOn(storage, 'get').mockImplementation(() => {
    throw new Error('not now');
  });
  // Null means that the text exists but couldn't be read, while undefined means that there is
  // none. After null the record stays locked even when the storage works again, so the 5 survives
  // and the player is told.
  expect(info.loadUserData('userData', true)).toBeNull();
  get.mockRestore();
  tick(() => info.saveUserData('userData'));
  expect([memoryStore(storage).info.loadUserData('userData', true)?.addNum, notices]).toEqual([5, ['refused']]);
});

test('a damaged text is backed up before it is overwritten: the first one for good, and the newest one', () => {
  const damaged = toBase64('{"openId":987654,');
  const { info, storage, logs, tick, allowWrites } = play([['userData', damaged]]);
  // While the backup can't be written, the damaged text itself must stay where it is, as it is the
  // only copy.
  allowWrites(0);
  expect(info.loadUserData('userData', true)).toBeNull();
  tick(() => info.saveUserData('userData'));
  expect(storage.get('userData')).toBe(damaged);
  allowWrites();
  tick(() => info.saveUserData('userData'));
  expect(storage.get('userData')).not.toBe(damaged);
  expect(storage.get('userData.damaged')).toBe(damaged);
  expect(logs.join()).not.toContain('987654');

  // The first backup is kept for good. Later damaged texts share the second key, where 'worst'
  // replaces 'worse'.
  for (const text of ['worse', 'worst']) {
    storage.set('userData', text);
    expect(info.loadUserData('userData', true)).toBeNull();
  }
  expect([storage.get('userData.damaged'), storage.get('userData.damaged.last')]).toEqual([damaged, 'worst']);
});

// A unit step is a factor of 1000, so 2000 of unit 1 becomes 2 of unit 2. Zero always gets unit 0.
// JSON stores NaN and Infinity as null, which is loaded as 0.
test('loaded big numbers are finite and normalized', () => {
  const money = [
    { value: 0, unit: 3 },
    { value: null, unit: 2 },
    { value: 2000, unit: 1 },
  ];
  const { info } = memoryStore(storedTexts({ userData: { money } }));
  expect(info.loadUserData('userData', true)?.money).toEqual([
    { value: 0, unit: 0 },
    { value: 0, unit: 0 },
    { value: 2, unit: 2 },
  ]);
});
