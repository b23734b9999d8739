import { type AtlasData, addAtlas } from './atlas.ts';
import { display } from './display.ts';

/** A bundle of pictures and data. It never holds code. */
export interface Bundle {
  readonly name: string;
  /** Tables that travel with the pictures. */
  readonly data: Record<string, unknown>;
}

/** Where files come from; headless runs read them from the disk. */
let readJson = async (address: string): Promise<unknown> => {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`);
  return answer.json();
};

export function useJson(read: typeof readJson): void {
  readJson = read;
}

/** Loads a bundle from a folder; `progress` tells the share of its files that have arrived. */
export async function loadBundle(name: string, folder: string, progress?: (share: number) => void): Promise<Bundle> {
  const atlas = (await readJson(`${folder}${name}.json`)) as AtlasData & { data?: Record<string, unknown> };
  let arrived = 1;
  const files = atlas.pages.length + 1;
  progress?.(arrived / files);
  await Promise.all(
    atlas.pages.map(async (page) => {
      await display?.loadPage(folder + page);
      progress?.(++arrived / files);
    }),
  );
  addAtlas(atlas, folder);
  return { name, data: atlas.data ?? {} };
}
