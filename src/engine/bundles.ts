import { type AtlasData, addAtlas } from './atlas.ts';
import { withVersion } from './contentVersion.ts';
import { display } from './display.ts';
import { FileGoneError, fetchFile } from './files.ts';
import { showLatePictures } from './sprite.ts';

/** A downloadable set of pictures and data tables. It never contains code. */
export interface Bundle {
  readonly name: string;
  /** Data tables that are delivered with the pictures. */
  readonly data: Record<string, unknown>;
  /** Loads the pictures that are not needed at the start. Until then, their sprites are empty. */
  loadLatePages?(onProgress?: (share: number) => void): Promise<void>;
  /** Frees the graphics memory of all pictures. They are uploaded again when they are next drawn. */
  unload?(): void;
}

/** Loads a JSON file over the network. Tests replace this function to read from the disk. */
let readJson = async (address: string, cache: RequestCache, version?: string): Promise<unknown> =>
  (await fetchFile(withVersion(address, version), { cache })).json();

export function useJsonReader(read: typeof readJson): void {
  readJson = read;
}

/** Bundles whose pictures are gone from the server after an update. Their cached JSON files are outdated, too. */
export const outdated = new Set<string>();

/**
 * Loads a bundle from a folder, without its late pages. `onProgress` receives the loaded share, from 0 to 1. Without
 * `version`, the version of this build is loaded.
 */
export async function loadBundle(
  name: string,
  folder: string,
  onProgress?: (share: number) => void,
  version?: string,
): Promise<Bundle> {
  const json = await readJson(`${folder}${name}.json`, outdated.has(name) ? 'reload' : 'default', version);
  outdated.delete(name);
  const atlas = json as AtlasData & { data?: Record<string, unknown> };
  const { pages, exact = [], late = pages.length } = atlas;
  const load = async (index: number, onProgress: (share: number) => void = () => {}) =>
    display?.loadPage(
      folder + pages[index],
      { mipmaps: !exact.includes(index), lowPriority: index >= late },
      onProgress,
    );
  /** Loads a range of pages in parallel. If one fails, the others are still loaded before the error is thrown. */
  const loadAll = async (from: number, to: number, onProgress?: (share: number) => void) => {
    /** Loaded share of each page. */
    const shares = new Array<number>(to - from).fill(0);
    const report = () => onProgress?.(shares.reduce((sum, share) => sum + share, 0) / (shares.length || 1));
    report();
    const results = await Promise.allSettled(
      shares.map((_, i) =>
        load(from + i, (share) => {
          shares[i] = share;
          report();
        }),
      ),
    );
    for (const result of results) {
      if (result.status === 'fulfilled') continue;
      if (result.reason instanceof FileGoneError) outdated.add(name);
      throw result.reason;
    }
  };
  await loadAll(0, late, onProgress);
  addAtlas(atlas, folder);
  showLatePictures();
  let latePages: Promise<void> | undefined;
  return {
    name,
    data: atlas.data ?? {},
    unload() {
      for (const page of pages) display?.unload(folder + page);
    },
    loadLatePages(onProgress) {
      /** After an update, the late pages have new names. Read them from the new JSON file. */
      const loadUpdated = async () => (await loadBundle(name, folder, undefined, version)).loadLatePages?.(onProgress);
      latePages ??= (outdated.has(name) ? loadUpdated() : loadAll(late, pages.length, onProgress))
        .catch((error) => {
          // Let the next call try again.
          latePages = undefined;
          throw error;
        })
        .finally(showLatePictures);
      return latePages;
    },
  };
}
