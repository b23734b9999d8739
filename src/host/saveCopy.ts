import { tell } from './services.ts';

/** A copy of the save for whoever keeps one: it leaves with the next write after something that matters. */
const texts = new Map<string, string>();
let due = false;

export function dueCopy(): void {
  due = true;
}

/** These have just been written. */
export function written(fresh: ReadonlyMap<string, string>): void {
  for (const [key, text] of fresh) texts.set(key, text);
  if (!due) return;
  due = false;
  const copy = Object.fromEntries(texts);
  texts.clear();
  tell((to) => to.netSaveData(copy));
}
