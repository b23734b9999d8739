interface FontFile {
  family: string;
  file: string;
  weight: string | number;
}

/**
 * Loads the fonts that a folder lists. Texts must wait for them: what is painted earlier has the wrong letters. A font
 * that can't be had is replaced by the system's.
 */
export async function loadFonts(folder: string): Promise<void> {
  try {
    const answer = await fetch(`${folder}fonts.json`);
    const files = (await answer.json()) as FontFile[];
    const loading = files.map(async ({ family, file, weight }) => {
      const face = new FontFace(family, `url(${folder}${file})`, { weight: String(weight) });
      document.fonts.add(await face.load());
    });
    for (const one of await Promise.allSettled(loading)) if (one.status === 'rejected') throw one.reason;
  } catch (error) {
    console.warn('fonts fail', error);
  }
}
