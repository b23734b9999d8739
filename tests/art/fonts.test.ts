import { readFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import { expect, test } from 'vitest';
import { buildFonts, charactersIn } from '../../scripts/fonts.ts';

const FOLDER = 'public/fonts';

/** What a font can draw: its `cmap` table lists runs of characters, those beyond the first 65536 in format 12 only. */
function charactersOf(font: Buffer): Set<string> {
  const tables = Array.from({ length: font.readUInt16BE(4) }, (_, at) => 12 + 16 * at);
  const cmap = font.readUInt32BE(tables.find((at) => font.toString('latin1', at, at + 4) === 'cmap')! + 8);
  const found = new Set<string>();
  const add = (from: number, to: number) => {
    for (let code = from; code <= to; code++) found.add(String.fromCodePoint(code));
  };
  for (let i = 0; i < font.readUInt16BE(cmap + 2); i++) {
    const at = cmap + font.readUInt32BE(cmap + 8 + 8 * i);
    const format = font.readUInt16BE(at);
    if (format === 12) {
      const end = at + 16 + 12 * font.readUInt32BE(at + 12);
      for (let run = at + 16; run < end; run += 12) add(font.readUInt32BE(run), font.readUInt32BE(run + 4));
    } else if (format === 4) {
      const size = font.readUInt16BE(at + 6);
      for (let run = at + 14; run < at + 14 + size; run += 2)
        add(font.readUInt16BE(run + size + 2), font.readUInt16BE(run));
    }
  }
  return found;
}

test('every letter of the texts is in a font that the game ships', async () => {
  await buildFonts();
  const characters = charactersIn(['src']);
  const fonts: { file: string }[] = JSON.parse(readFileSync(`${FOLDER}/fonts.json`, 'utf8'));
  const drawn = await Promise.all(
    fonts.map(async ({ file }) =>
      charactersOf(await subsetFont(readFileSync(`${FOLDER}/${file}`), characters, { targetFormat: 'truetype' })),
    ),
  );
  expect([...characters].filter((character) => !drawn.some((font) => font.has(character)))).toEqual([]);
}, 120_000);
