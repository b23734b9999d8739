export interface SaveHost {
  /** Both may throw: a full or forbidden storage doesn't end the game. */
  storage: { get(key: string): string | null | undefined; set(key: string, text: string): void };
  ticking(): boolean;
  atTickEnd(action: () => void): void;
  /** Calls back whenever the page hides or closes. */
  whenLeaving(action: () => void): void;
  /** Told of all that is safe, by its keys: what stood there, and what is written. */
  safe?(texts: ReadonlyMap<string, string>): void;
  /** Told once: nothing can be kept. */
  refused?(): void;
  /** Told once: another page has gone on with this save. */
  takenOver?(): void;
  log?(message: string): void;
}

/** These stand beside the records. */
const JOURNAL = 'journal';
const OWNER = 'owner';
/** So many seconds of counted time may be lost; each write costs the whole record. */
const PATIENCE = 10;

/**
 * The texts of the records. What changes in one moment is written together or not at all, so that a price and what it
 * bought never part; and only by the page that opened the save last.
 */
export class SaveFile {
  readonly #host: SaveHost;
  /** What has changed since the last write. */
  readonly #due = new Map<string, () => string>();
  /** Texts that have reached the journal, but not all their own places. */
  #journal = new Map<string, string>();
  /** Unreadable texts: their places aren't written over before they stand aside. */
  readonly #damaged = new Map<string, string>();
  /** Of this page; none before it has taken the save over. */
  #owner: string | undefined;
  /** Something could not be fetched: whatever stands there is better than what this page knows. */
  #blind = false;
  #open = false;
  #lost = false;
  #awaited = false;
  #refused = false;
  /** The records in which time is counted, and how much of it since the last write. */
  readonly #counted = new Map<string, () => string>();
  #seconds = 0;

  /** The record that a player would miss least makes room for the others. */
  readonly #spare: string | undefined;

  constructor(host: SaveHost, spare?: string) {
    this.#host = host;
    this.#spare = spare;
    this.#recover();
    host.whenLeaving(() => this.write());
  }

  #log(message: string): void {
    (this.#host.log ?? console.warn)(message);
  }

  /** The last page may have died between the places of one write. */
  #recover(): void {
    this.#journal = new Map();
    try {
      const text = this.#host.storage.get(JOURNAL);
      if (!text) return;
      this.#journal = new Map(Object.entries(JSON.parse(text)));
      this.#settle();
    } catch {
      this.#log('the journal has to wait');
    }
  }

  /** From the journal to their own places. */
  #settle(): void {
    const { storage } = this.#host;
    for (const [key, text] of this.#journal) storage.set(key, text);
    storage.set(JOURNAL, '');
    this.#journal = new Map();
  }

  /** Nothing when the key is empty, null when the storage itself fails. */
  read(key: string): string | undefined | null {
    try {
      const text = (this.#journal.get(key) ?? this.#host.storage.get(key)) || undefined;
      if (text) this.#host.safe?.(new Map([[key, text]]));
      return text;
    } catch {
      this.#log(`"${key}" couldn't be fetched`);
      this.#blind = true;
      return null;
    }
  }

  /** The text of a record can't be read: the first of its kind is kept for good, and the newest one beside it. */
  keepDamaged(key: string, text: string): void {
    this.#damaged.set(key, text);
    try {
      this.#putAside(key);
    } catch {
      this.#log(`the damaged "${key}" has to wait`);
    }
  }

  #putAside(key: string): void {
    const text = this.#damaged.get(key);
    if (text === undefined) return;
    const { storage } = this.#host;
    const first = storage.get(`${key}.damaged`);
    if (!first) storage.set(`${key}.damaged`, text);
    else if (first !== text) storage.set(`${key}.damaged.last`, text);
    this.#damaged.delete(key);
  }

  /** From now on the save belongs to this page; another one that plays with it finds out at its next write. */
  takeOver(): void {
    this.#blind = false;
    this.#recover();
    this.#claim();
  }

  #claim(): boolean {
    const name = Math.random().toFixed(16);
    try {
      this.#host.storage.set(OWNER, name);
      this.#owner = name;
    } catch {
      this.#log('the save keeps its old owner');
    }
    return this.#owner !== undefined;
  }

  /** Nothing is written before everything has been read. */
  open(): void {
    this.#open = true;
    this.#await();
  }

  /** True when another page has gone on with this save: nothing more is written here. */
  isLost(): boolean {
    if (this.#lost || this.#owner === undefined) return this.#lost;
    try {
      const owner = this.#host.storage.get(OWNER);
      this.#lost = Boolean(owner) && owner !== this.#owner;
    } catch {
      return false;
    }
    if (this.#lost) this.#host.takenOver?.();
    return this.#lost;
  }

  mark(key: string, text: () => string): void {
    this.#due.set(key, text);
    this.#await();
  }

  /**
   * In these records nothing but time was counted: they wait for the next change or for some more seconds. From now on
   * they go together with every change, since a boost that has run down, without the time until which it has, would run
   * down again.
   */
  markCounted(texts: readonly (readonly [key: string, text: () => string])[], seconds: number): void {
    for (const [key, text] of texts) this.#counted.set(key, text);
    this.#seconds += seconds;
    // What has found no room is tried again at once.
    if (this.#seconds >= PATIENCE || this.#due.size > 0) this.#await();
    // Whoever plays on elsewhere isn't kept waiting.
    else if (this.#open) this.isLost();
  }

  /** Written when the tick ends, or the event that runs outside of one. */
  #await(): void {
    if (this.#awaited || !this.#open) return;
    this.#awaited = true;
    this.#host.atTickEnd(() => this.write());
    if (!this.#host.ticking()) queueMicrotask(() => this.write());
  }

  /** True when all that was marked is safe. */
  write(): boolean {
    this.#awaited = false;
    if (!this.#open || this.isLost()) return false;
    if (this.#due.size === 0 && this.#seconds === 0) return true;
    if (!this.#blind && (this.#owner !== undefined || this.#claim())) {
      const texts = new Map(this.#journal);
      for (const [key, text] of new Map([...this.#counted, ...this.#due])) texts.set(key, text());
      if (this.#store(texts) || (this.#makeRoom(texts) && this.#store(texts))) return true;
    }
    this.#refuse();
    return false;
  }

  #store(texts: Map<string, string>): boolean {
    const { storage } = this.#host;
    try {
      for (const key of texts.keys()) this.#putAside(key);
      if (texts.size === 1) {
        for (const [key, text] of texts) storage.set(key, text);
      } else {
        storage.set(JOURNAL, JSON.stringify(Object.fromEntries(texts)));
        // Safe from here on, wherever the page dies.
        this.#journal = texts;
      }
    } catch {
      return false;
    }
    this.#due.clear();
    this.#seconds = 0;
    try {
      if (this.#journal.size > 0) this.#settle();
    } catch {
      this.#log('the journal has to wait');
    }
    this.#host.safe?.(texts);
    return true;
  }

  #makeRoom(texts: Map<string, string>): boolean {
    const { storage } = this.#host;
    const key = this.#spare;
    if (key === undefined) return false;
    try {
      if (!texts.delete(key) && !storage.get(key)) return false;
      storage.set(key, '');
      this.#due.delete(key);
      this.#journal.delete(key);
      this.#log(`"${key}" has made room for the others`);
      return true;
    } catch {
      return false;
    }
  }

  /** Every key is emptied, and this page writes nothing more. False when there was no way to. */
  forget(keys: readonly string[]): boolean {
    if (!this.#open || this.isLost()) return false;
    const { storage } = this.#host;
    const empty = keys.flatMap((key) => [key, `${key}.damaged`, `${key}.damaged.last`]);
    const journal = JSON.stringify(Object.fromEntries(empty.map((key) => [key, ''])));
    try {
      try {
        // All at once, if there is room to write that down.
        storage.set(JOURNAL, journal);
      } catch {
        for (const key of [JOURNAL, ...empty]) storage.set(key, '');
      }
      this.#open = false;
      this.#recover();
      return true;
    } catch {
      return false;
    }
  }

  #refuse(): void {
    if (this.#refused) return;
    this.#refused = true;
    this.#log('the save has found no room and will be tried again');
    this.#host.refused?.();
  }
}
