/** What the save needs from its surroundings. */
export interface SaveHost {
  /** Both functions may throw, for example because the storage is full or forbidden. */
  storage: { get(key: string): string | null | undefined; set(key: string, text: string): void };
  ticking(): boolean;
  atTickEnd(action: () => void): void;
  /** Registers a callback for when the page is hidden or closed. */
  whenLeaving(action: () => void): void;
  /** Receives every text that is safely stored, by key: those that were read and those that were written. */
  onStored?(texts: ReadonlyMap<string, string>): void;
  /** Called when a write fails after a success, and then once a minute until everything is saved. */
  onWriteFailed?(): void;
  /** Called once, when another page has taken over this save. */
  onTakenOver?(): void;
  log?(message: string): void;
}

/** Storage keys besides those of the records. */
const JOURNAL = 'journal';
const OWNER = 'owner';
/**
 * Seconds of counted time that may get lost. Writing more often is expensive, because it always writes whole records.
 */
const MAX_UNSAVED_SECONDS = 10;
/** Seconds until the host is told again that nothing can be saved. */
const REPORT_INTERVAL = 60;

/**
 * Writes the records to the storage. All changes of one tick are written together or not at all, so that a price and
 * the goods that it paid for stay consistent. Only the page that opened the save last may write.
 */
export class SaveFile {
  readonly #host: SaveHost;
  /** Records that have changed since the last write, with functions that return their texts. */
  readonly #changed = new Map<string, () => string>();
  /** Texts that are in the journal, but not all stored under their own keys yet. */
  #journal = new Map<string, string>();
  /** Unreadable texts. They have to be backed up before their keys are overwritten. */
  readonly #damaged = new Map<string, string>();
  /** Random name that marks the save as owned by this page. Undefined until the page has taken it over. */
  #owner: string | undefined;
  /** A record or the journal could not be read. Nothing is written then, because the storage may hold better data. */
  #readFailed = false;
  /** All records have been read, so writing is allowed. */
  #mayWrite = false;
  /** Another page has taken over the save. */
  #takenOver = false;
  /** A write is scheduled. */
  #writeScheduled = false;
  /** Records that count time, and the seconds counted since the last successful write. */
  readonly #counted = new Map<string, () => string>();
  #seconds = 0;
  /** Value of `#seconds` from which the next failure is reported to the host. */
  #nextReport = 0;

  /** Key of the least important record. It is deleted if the storage is full. */
  readonly #leastImportant: string | undefined;

  constructor(host: SaveHost, leastImportant?: string) {
    this.#host = host;
    this.#leastImportant = leastImportant;
    this.#recover();
    host.whenLeaving(() => this.write());
  }

  #log(message: string): void {
    (this.#host.log ?? console.warn)(message);
  }

  /** Completes the last write if the page was closed in the middle of it. */
  #recover(): void {
    this.#journal = new Map();
    const text = this.#get(JOURNAL);
    if (!text) return;
    try {
      this.#journal = new Map(Object.entries(JSON.parse(text)));
      this.#applyJournal();
    } catch {
      this.#log('Could not complete the last write; will retry');
    }
  }

  /** Moves the texts from the journal to their own keys. */
  #applyJournal(): void {
    const { storage } = this.#host;
    for (const [key, text] of this.#journal) storage.set(key, text);
    storage.set(JOURNAL, '');
    this.#journal = new Map();
  }

  /** Returns undefined if the key is empty, and null if the storage fails. */
  #get(key: string): string | undefined | null {
    try {
      return this.#host.storage.get(key) || undefined;
    } catch {
      this.#log(`Could not read "${key}" from the storage; nothing will be written`);
      this.#readFailed = true;
      return null;
    }
  }

  /** Returns the last text of a record. Returns undefined if there is none, and null if the storage fails. */
  read(key: string): string | undefined | null {
    const text = this.#journal.has(key) ? this.#journal.get(key) || undefined : this.#get(key);
    if (text) this.#host.onStored?.(new Map([[key, text]]));
    return text;
  }

  /** Backs up an unreadable text. The first one of each record is kept for good, and the newest one beside it. */
  keepDamaged(key: string, text: string): void {
    this.#damaged.set(key, text);
    try {
      this.#backUp(key);
    } catch {
      this.#log(`Could not back up the damaged "${key}"; will retry`);
    }
  }

  #backUp(key: string): void {
    const text = this.#damaged.get(key);
    if (text === undefined) return;
    const { storage } = this.#host;
    const first = storage.get(`${key}.damaged`);
    if (!first) storage.set(`${key}.damaged`, text);
    else if (first !== text) storage.set(`${key}.damaged.last`, text);
    this.#damaged.delete(key);
  }

  /** Makes this page the owner of the save. Other pages that use it notice that before their next write. */
  takeOver(): void {
    this.#readFailed = false;
    this.#recover();
    this.#claim();
  }

  #claim(): boolean {
    const name = Math.random().toFixed(16);
    try {
      this.#host.storage.set(OWNER, name);
      this.#owner = name;
    } catch {
      this.#log('Could not take over the save; will retry');
    }
    return this.#owner !== undefined;
  }

  /** Allows writing. Call it once everything has been read. */
  open(): void {
    this.#mayWrite = true;
    this.#scheduleWrite();
  }

  /** Returns whether another page has taken over the save. This page never writes again then. */
  isTakenOver(): boolean {
    if (this.#takenOver || this.#owner === undefined) return this.#takenOver;
    try {
      const owner = this.#host.storage.get(OWNER);
      this.#takenOver = Boolean(owner) && owner !== this.#owner;
    } catch {
      return false;
    }
    if (this.#takenOver) this.#host.onTakenOver?.();
    return this.#takenOver;
  }

  /** Schedules a record for writing. `text` is called when it is written. */
  markChanged(key: string, text: () => string): void {
    this.#changed.set(key, text);
    this.#scheduleWrite();
  }

  /**
   * Marks records in which only counted time has changed. They are written with the next change to any record, or after
   * some seconds. From then on they are part of every write: a countdown and the time up to which it was counted have
   * to be saved together, or the same seconds would be subtracted again.
   */
  markCounted(texts: readonly (readonly [key: string, text: () => string])[], seconds: number): void {
    for (const [key, text] of texts) this.#counted.set(key, text);
    this.#seconds += seconds;
    // If the last write has failed, its records are still in `#changed`: try again at once.
    if (this.#seconds >= MAX_UNSAVED_SECONDS || this.#changed.size > 0) this.#scheduleWrite();
    // Nothing to write, but a takeover by another page should still be noticed quickly.
    else if (this.#mayWrite) this.isTakenOver();
  }

  /** Schedules a write for the end of the current tick, or of the current event if no tick is running. */
  #scheduleWrite(): void {
    if (this.#writeScheduled || !this.#mayWrite) return;
    this.#writeScheduled = true;
    this.#host.atTickEnd(() => this.write());
    if (!this.#host.ticking()) queueMicrotask(() => this.write());
  }

  /** Writes everything that has changed. Returns true if all of it is safely stored. */
  write(): boolean {
    this.#writeScheduled = false;
    if (!this.#mayWrite || this.isTakenOver()) return false;
    if (this.#changed.size === 0 && this.#seconds === 0) return true;
    if (!this.#readFailed && (this.#owner !== undefined || this.#claim())) {
      const texts = new Map(this.#journal);
      for (const [key, text] of new Map([...this.#counted, ...this.#changed])) texts.set(key, text());
      if (this.#store(texts) || (this.#freeSpace(texts) && this.#store(texts))) return true;
    }
    this.#reportFailure();
    return false;
  }

  #store(texts: Map<string, string>): boolean {
    const { storage } = this.#host;
    try {
      for (const key of texts.keys()) this.#backUp(key);
      // A single text needs no journal. But if one is left from an interrupted write, it has to be replaced.
      if (texts.size === 1 && this.#journal.size === 0) {
        for (const [key, text] of texts) storage.set(key, text);
      } else {
        storage.set(JOURNAL, JSON.stringify(Object.fromEntries(texts)));
        // The data is safe from here on, even if the page is closed before it reaches its own keys.
        this.#journal = texts;
      }
    } catch {
      return false;
    }
    this.#changed.clear();
    this.#seconds = 0;
    this.#nextReport = 0;
    try {
      if (this.#journal.size > 0) this.#applyJournal();
    } catch {
      this.#log('Could not complete the write; will retry');
    }
    this.#host.onStored?.(texts);
    return true;
  }

  /** Deletes the least important record. Returns false if there is nothing to delete. */
  #freeSpace(texts: Map<string, string>): boolean {
    const { storage } = this.#host;
    const key = this.#leastImportant;
    if (key === undefined) return false;
    try {
      if (!texts.delete(key) && !storage.get(key)) return false;
      storage.set(key, '');
      this.#changed.delete(key);
      this.#journal.delete(key);
      this.#log(`Deleted "${key}" because the storage is full`);
      return true;
    } catch {
      return false;
    }
  }

  /** Empties all keys and ends writing. Returns false if that failed. */
  deleteAll(keys: readonly string[]): boolean {
    if (!this.#mayWrite || this.isTakenOver()) return false;
    const { storage } = this.#host;
    const empty = keys.flatMap((key) => [key, `${key}.damaged`, `${key}.damaged.last`]);
    const journal = JSON.stringify(Object.fromEntries(empty.map((key) => [key, ''])));
    try {
      try {
        // Empty them all at once, if there is enough space for the journal.
        storage.set(JOURNAL, journal);
      } catch {
        for (const key of [JOURNAL, ...empty]) storage.set(key, '');
      }
      this.#mayWrite = false;
      this.#recover();
      return true;
    } catch {
      return false;
    }
  }

  #reportFailure(): void {
    if (this.#seconds < this.#nextReport) return;
    this.#nextReport = this.#seconds + REPORT_INTERVAL;
    this.#log('Could not write the save; will retry');
    this.#host.onWriteFailed?.();
  }
}
