import { type AtlasData, addAtlas } from './atlas.ts';
import { withVersion } from './contentVersion.ts';
import { display, type PageOptions } from './display.ts';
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

interface Page extends PageOptions {
  address: string;
}

/** Loads pages in parallel. If one fails, the others are still loaded before the error is thrown. */
async function loadPages(pages: readonly Page[], onProgress?: (share: number) => void): Promise<void> {
  /** Loaded share of each page. */
  const shares = pages.map(() => 0);
  const report = () => onProgress?.(shares.reduce((sum, share) => sum + share, 0) / (pages.length || 1));
  report();
  const loading = pages.map(async (page, index) =>
    display?.loadPage(page.address, page, (share) => {
      shares[index] = share;
      report();
    }),
  );
  for (const result of await Promise.allSettled(loading)) if (result.status === 'rejected') throw result.reason;
}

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
  const { exact = [], late = atlas.pages.length } = atlas;
  const pages = atlas.pages.map(
    (file, index): Page => ({
      address: folder + file,
      mipmaps: !exact.includes(index),
      lowPriority: index >= late,
    }),
  );
  const load = async (wanted: readonly Page[], onProgress?: (share: number) => void) => {
    try {
      await loadPages(wanted, onProgress);
    } catch (error) {
      if (error instanceof FileGoneError) outdated.add(name);
      throw error;
    }
  };
  await load(pages.slice(0, late), onProgress);
  addAtlas(atlas, folder);
  showLatePictures();
  let latePages: Promise<void> | undefined;
  return {
    name,
    data: atlas.data ?? {},
    unload() {
      for (const { address } of pages) display?.unload(address);
    },
    loadLatePages(onProgress) {
      /** After an update, the late pages have new names. Read them from the new JSON file. */
      const loadUpdated = async () => (await loadBundle(name, folder, undefined, version)).loadLatePages?.(onProgress);
      latePages ??= (outdated.has(name) ? loadUpdated() : load(pages.slice(late), onProgress))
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
