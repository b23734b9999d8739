import { askOnce } from './askOnce.ts';
import { services } from './services.ts';

/** Records that were read or written since the last copy was sent. The first copy therefore contains all records. */
const texts = new Map<string, string>();
let isQueued = false;

/** Adds records to the next copy. Called with the texts that have been read from the storage or written to it. */
export function addToSaveCopy(fresh: ReadonlyMap<string, string>): void {
  for (const [key, text] of fresh) texts.set(key, text);
}

function send(): void {
  isQueued = false;
  if (texts.size === 0) return;
  const copy = new Map(texts);
  texts.clear();
  // The service only answers if it fails. The next copy then contains these texts again.
  const putBack = () => {
    for (const [key, text] of copy) if (!texts.has(key)) texts.set(key, text);
  };
  askOnce(() => services.netSaveData(Object.fromEntries(copy)), putBack);
}

/**
 * Sends a copy of the save because something important has happened. It waits for the changes of this moment to be
 * written, and also works while the page is closing.
 */
export function queueSaveCopy(): void {
  if (isQueued) return;
  isQueued = true;
  queueMicrotask(send);
}
