import { type AtlasData, addAtlas } from './atlas.ts';
import { withVersion } from './contentMark.ts';
import { display } from './display.ts';
import { FileGoneError, fetchFile } from './files.ts';
import { showLatePictures } from './sprite.ts';

/** A downloadable set of pictures and data tables. It never contains code. */
export interface Bundle {
  readonly name: string;
  /** Data tables that are delivered with the pictures. */
  readonly data: Record<string, unknown>;
  /** Loads the pictures that are not needed at the start. Until then, their sprites are empty. */
  rest?(progress?: (share: number) => void): Promise<void>;
  /** Frees the graphics memory of all pictures. They are uploaded again when they are next drawn. */
  unload?(): void;
}

/** Loads a JSON file over the network. Headless runs replace this function to read from the disk. */
let readJson = async (address: string, cache: RequestCache, version?: string): Promise<unknown> =>
  (await fetchFile(withVersion(address, version), { cache })).json();

export function useJson(read: typeof readJson): void {
  readJson = read;
}

/** Bundles whose pictures are gone from the server after an update. Their cached JSON files are outdated, too. */
export const outdated = new Set<string>();

/**
 * Loads a bundle from a folder. `progress` receives the loaded share of the first pages, from 0 to 1. Without
 * `version`, the version of this build is loaded.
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
    display?.loadPage(folder + pages[index], { mipmaps: !exact.includes(index), lowPriority: index >= late }, told);
  /** Loads a range of pages in parallel. If one fails, the others are still loaded before the error is thrown. */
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
      if (answer.reason instanceof FileGoneError) outdated.add(name);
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
          // Let the next call try again.
          rest = undefined;
          throw error;
        })
        .finally(showLatePictures);
      return rest;
    },
  };
}
