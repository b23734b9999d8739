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

/** Loads a bundle from a folder; `progress` tells how much of its pages has arrived, 0 to 1. */
export async function loadBundle(name: string, folder: string, progress?: (share: number) => void): Promise<Bundle> {
  const atlas = (await readJson(`${folder}${name}.json`)) as AtlasData & { data?: Record<string, unknown> };
  const arrived = atlas.pages.map(() => 0);
  const report = () => progress?.(arrived.reduce((sum, share) => sum + share, 0) / arrived.length);
  report();
  await Promise.all(
    atlas.pages.map((page, index) =>
      display?.loadPage(folder + page, index >= (atlas.exact ?? 0), (share) => {
        arrived[index] = share;
        report();
      }),
    ),
  );
  addAtlas(atlas, folder);
  return { name, data: atlas.data ?? {} };
}
