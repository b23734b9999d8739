import { asked } from './asked.ts';
import { services } from './services.ts';

/** What has been read or written since the last copy of the save left: the first one is whole. */
const texts = new Map<string, string>();
let due = false;

export function safe(fresh: ReadonlyMap<string, string>): void {
  for (const [key, text] of fresh) texts.set(key, text);
}

function send(): void {
  due = false;
  if (texts.size === 0) return;
  const copy = new Map(texts);
  texts.clear();
  // Nobody answers it but by failing. Then the next one brings what is missing.
  const putBack = () => {
    for (const [key, text] of copy) if (!texts.has(key)) texts.set(key, text);
  };
  asked(() => services.netSaveData(Object.fromEntries(copy)), putBack);
}

/** Something that matters has happened: a copy leaves once this moment has been written, also when the page is left. */
export function dueCopy(): void {
  if (due) return;
  due = true;
  queueMicrotask(send);
}
