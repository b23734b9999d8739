interface FontFile {
  family: string;
  file: string;
  weight: string | number;
}

/** Loads the fonts that a folder lists. Texts must wait for them: what is painted earlier has the wrong letters. */
export async function loadFonts(folder: string): Promise<void> {
  const answer = await fetch(`${folder}fonts.json`);
  const files = (await answer.json()) as FontFile[];
  await Promise.all(
    files.map(async ({ family, file, weight }) => {
      const face = new FontFace(family, `url(${folder}${file})`, { weight: String(weight) });
      document.fonts.add(await face.load());
    }),
  );
}
