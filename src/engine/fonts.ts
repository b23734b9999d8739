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

async function load(folder: string, isLate: boolean): Promise<void> {
  // Nobody reads what runs without a page.
  if (typeof FontFace === 'undefined') return;
  try {
    const answer = await fetch(`${folder}fonts.json`);
    const files = ((await answer.json()) as FontFile[]).filter(({ late = false }) => late === isLate);
    const loading = files.map(async ({ family, file, weight }) => {
      const face = new FontFace(family, `url(${folder}${file})`, { weight: String(weight) });
      document.fonts.add(await face.load());
    });
    for (const one of await Promise.allSettled(loading)) if (one.status === 'rejected') throw one.reason;
  } catch (error) {
    console.warn('fonts fail', error);
  }
}

/**
 * Loads the fonts that a folder lists. Texts must wait for them: what is painted earlier has the wrong letters. A font
 * that can't be had is replaced by the system's.
 */
export async function loadFonts(folder: string): Promise<void> {
  let tired = false;
  const fonts = load(folder, false).then(() => {
    if (tired) readAnew();
  });
  const patience = new Promise<void>((done) => {
    setTimeout(() => {
      tired = true;
      done();
    }, PATIENCE_MS);
  });
  await Promise.race([fonts, patience]);
}

/** The others; what shows already is painted anew. */
export async function loadLateFonts(folder: string): Promise<void> {
  await load(folder, true);
  readAnew();
}
