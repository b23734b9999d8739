import { marked } from './contentMark.ts';
import { fetchFile } from './files.ts';
import { readAnew } from './label.ts';

interface FontFile {
  family: string;
  file: string;
  weight: string | number;
  /** Only small print and rare letters need it: until it comes, the system's own do. */
  late?: true;
}

/** Nobody waits longer for letters. */
const PATIENCE_MS = 5000;

/** One failed answer shall not cost a whole game its letters; but some browsers take no fonts at all. */
const TRIES = 3;
const AGAIN_MS = 500;

async function tried<T>(ask: () => Promise<T>, tries = TRIES): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (tries === 1) throw error;
    await new Promise((again) => setTimeout(again, AGAIN_MS));
    return tried(ask, tries - 1);
  }
}

async function load(folder: string, isLate: boolean): Promise<void> {
  // Nobody reads what runs without a page.
  if (typeof FontFace === 'undefined') return;
  try {
    const list: FontFile[] = await tried(async () => (await fetchFile(marked(`${folder}fonts.json`))).json());
    const files = list.filter(({ late = false }) => late === isLate);
    const loading = files.map(async ({ family, file, weight }) => {
      const face = () => new FontFace(family, `url(${folder}${file})`, { weight: String(weight) }).load();
      document.fonts.add(await tried(face));
    });
    for (const one of await Promise.allSettled(loading)) if (one.status === 'rejected') throw one.reason;
  } catch (error) {
    console.warn('fonts fail', error);
  }
}

const loading = new Map<string, Promise<void>>();

/** Fonts that come after all patience still take their place: what shows already is painted anew. */
function bring(folder: string, late: boolean): Promise<void> {
  const key = `${folder} ${late}`;
  const fonts = loading.get(key) ?? load(folder, late).then(readAnew);
  loading.set(key, fonts);
  return Promise.race([fonts, new Promise<void>((tired) => setTimeout(tired, PATIENCE_MS))]);
}

/**
 * Loads the fonts that a folder lists. Texts must wait for them: what is painted earlier has the wrong letters. A font
 * that can't be had is replaced by the system's.
 */
export const loadFonts = (folder: string): Promise<void> => bring(folder, false);

/** The others. */
export const loadLateFonts = (folder: string): Promise<void> => bring(folder, true);
