import { withVersion } from './contentVersion.ts';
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

async function withRetries<T>(request: () => Promise<T>, attempts = ATTEMPTS): Promise<T> {
  try {
    return await request();
  } catch (error) {
    if (attempts === 1) throw error;
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    return withRetries(request, attempts - 1);
  }
}

async function load(folder: string, isLate: boolean): Promise<void> {
  // Tests outside a browser show no texts.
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
    // If one font fails, still wait for the others.
    for (const result of await Promise.allSettled(loading)) if (result.status === 'rejected') throw result.reason;
  } catch (error) {
    console.warn('Could not load a font; using the system font', error);
  }
}

/** Requested fonts. Each set is loaded only once. */
const requested = new Map<string, Promise<void>>();

/** Loads fonts and waits up to `TIMEOUT_MS` for them. When they have arrived, all visible texts are painted again. */
function loadWithTimeout(folder: string, late: boolean): Promise<void> {
  const key = `${folder} ${late}`;
  const fonts = requested.get(key) ?? load(folder, late).then(refreshLabels);
  requested.set(key, fonts);
  return Promise.race([fonts, new Promise<void>((resolve) => setTimeout(resolve, TIMEOUT_MS))]);
}

/**
 * Loads the fonts that are listed in a folder. Texts must wait for it, or they are painted in the wrong font. A font
 * that can't be loaded is replaced by the system font.
 */
export const loadFonts = (folder: string): Promise<void> => loadWithTimeout(folder, false);

/** Loads the fonts that are marked as `late`. */
export const loadLateFonts = (folder: string): Promise<void> => loadWithTimeout(folder, true);
