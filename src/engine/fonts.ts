import { withVersion } from './contentMark.ts';
import { fetchFile } from './files.ts';
import { refreshLabels } from './label.ts';

interface FontFile {
  family: string;
  file: string;
  weight: string | number;
  /** Only needed for small texts and rare characters; the system font is used until it is loaded. */
  late?: true;
}

/** Maximum time to wait for fonts. */
const TIMEOUT_MS = 5000;

/**
 * Attempts per file, so that one network error does not cost the game its fonts. The number is limited because some
 * browsers refuse all fonts.
 */
const ATTEMPTS = 3;
const RETRY_DELAY_MS = 500;

async function withRetries<T>(ask: () => Promise<T>, tries = ATTEMPTS): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (tries === 1) throw error;
    await new Promise((again) => setTimeout(again, RETRY_DELAY_MS));
    return withRetries(ask, tries - 1);
  }
}

async function load(folder: string, isLate: boolean): Promise<void> {
  // Headless runs show no texts.
  if (typeof FontFace === 'undefined') return;
  try {
    const list: FontFile[] = await withRetries(async () =>
      (await fetchFile(withVersion(`${folder}fonts.json`))).json(),
    );
    const files = list.filter(({ late = false }) => late === isLate);
    const loading = files.map(async ({ family, file, weight }) => {
      const face = () => new FontFace(family, `url(${folder}${file})`, { weight: String(weight) }).load();
      document.fonts.add(await withRetries(face));
    });
    for (const one of await Promise.allSettled(loading)) if (one.status === 'rejected') throw one.reason;
  } catch (error) {
    console.warn('fonts fail', error);
  }
}

const loading = new Map<string, Promise<void>>();

/** Loads fonts and waits up to `PATIENCE_MS` for them. If they arrive later, all visible texts are painted again. */
function loadWithTimeout(folder: string, late: boolean): Promise<void> {
  const key = `${folder} ${late}`;
  const fonts = loading.get(key) ?? load(folder, late).then(refreshLabels);
  loading.set(key, fonts);
  return Promise.race([fonts, new Promise<void>((tired) => setTimeout(tired, TIMEOUT_MS))]);
}

/**
 * Loads the fonts that are listed in a folder. Texts must wait for it, or they are painted in the wrong font. A font
 * that can't be loaded is replaced by the system font.
 */
export const loadFonts = (folder: string): Promise<void> => loadWithTimeout(folder, false);

/** Loads the fonts that are marked as `late`. */
export const loadLateFonts = (folder: string): Promise<void> => loadWithTimeout(folder, true);
