import { tell } from './services.ts';

/** What has been written since the last copy of the save left. */
const texts = new Map<string, string>();
let due = false;

export function written(fresh: ReadonlyMap<string, string>): void {
  for (const [key, text] of fresh) texts.set(key, text);
}

function send(): void {
  due = false;
  if (texts.size === 0) return;
  const copy = Object.fromEntries(texts);
  texts.clear();
  tell((to) => to.netSaveData(copy));
}

/** Something that matters has happened: a copy leaves once this moment has been written, also when the page is left. */
export function dueCopy(): void {
  if (due) return;
  due = true;
  queueMicrotask(send);
}
