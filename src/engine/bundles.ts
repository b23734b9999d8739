import { type AtlasData, addAtlas } from './atlas.ts';
import { marked } from './contentMark.ts';
import { display } from './display.ts';
import { fetchFile, Gone } from './files.ts';
import { showLatePictures } from './sprite.ts';

/** A bundle of pictures and data. It never holds code. */
export interface Bundle {
  readonly name: string;
  /** Tables that travel with the pictures. */
  readonly data: Record<string, unknown>;
  /** Fetches the pictures that nobody needs at first. Until they come, their places are empty. */
  rest?(progress?: (share: number) => void): Promise<void>;
  /** Frees the graphics card of what won't be seen for long. */
  unload?(): void;
}

/** Where files come from; headless runs read them from the disk. */
let readJson = async (address: string, cache: RequestCache, version?: string): Promise<unknown> =>
  (await fetchFile(marked(address, version), { cache })).json();

export function useJson(read: typeof readJson): void {
  readJson = read;
}

/** Bundles whose pictures an update has taken away. The browser's copy of their lists is no good any more. */
export const outdated = new Set<string>();

/**
 * Loads a bundle from a folder; `progress` tells how much of its first pages has arrived, 0 to 1. Without a version it is
 * that of the build.
 */
export async function loadBundle(
  name: string,
  folder: string,
  progress?: (share: number) => void,
  version?: string,
): Promise<Bundle> {
  const list = await readJson(`${folder}${name}.json`, outdated.has(name) ? 'reload' : 'default', version);
  outdated.delete(name);
  const atlas = list as AtlasData & { data?: Record<string, unknown> };
  const { pages, exact = [], late = pages.length } = atlas;
  const load = async (index: number, told: (share: number) => void = () => {}) =>
    display?.loadPage(folder + pages[index], { shrinks: !exact.includes(index), waits: index >= late }, told);
  /** Some of the pages at a time; all of them get their chance, even if one fails. */
  const loadAll = async (from: number, to: number, told?: (share: number) => void) => {
    const arrived = new Array<number>(to - from).fill(0);
    const report = () => told?.(arrived.reduce((sum, share) => sum + share, 0) / (arrived.length || 1));
    report();
    const answers = await Promise.allSettled(
      arrived.map((_, at) =>
        load(from + at, (share) => {
          arrived[at] = share;
          report();
        }),
      ),
    );
    for (const answer of answers) {
      if (answer.status === 'fulfilled') continue;
      if (answer.reason instanceof Gone) outdated.add(name);
      throw answer.reason;
    }
  };
  await loadAll(0, late, progress);
  addAtlas(atlas, folder);
  showLatePictures();
  let rest: Promise<void> | undefined;
  return {
    name,
    data: atlas.data ?? {},
    unload() {
      for (const page of pages) display?.unload(folder + page);
    },
    rest(told) {
      const newer = async () => (await loadBundle(name, folder, undefined, version)).rest?.(told);
      rest ??= (outdated.has(name) ? newer() : loadAll(late, pages.length, told))
        .catch((error) => {
          // The next one who asks tries again.
          rest = undefined;
          throw error;
        })
        .finally(showLatePictures);
      return rest;
    },
  };
}
