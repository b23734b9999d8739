/*
 * Checks that the built fonts can draw the texts of the game. `missingIn` builds the fonts, cuts
 * each one down to the wanted characters and lets `charactersOf` read from the result which of
 * them it really has. One test collects its texts from running scenes and lessons and accepts just
 * the early fonts; the other takes the characters found in `src` and accepts all fonts.
 */
import { readFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import { expect, test } from 'vitest';
import { buildFonts, charactersIn } from '../../scripts/fonts.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { LESSONS } from '../../src/guide/lessons.ts';
import { startGame } from '../startGame.ts';

const FOLDER = 'public/fonts';

/** Returns the characters of a font. They are listed in its `cmap` table, in format 12 if they are beyond U+FFFF. */
function charactersOf(font: Buffer): Set<string> {
  // The table directory starts at byte 12 with 16 bytes per entry: the tag comes first, the
  // table's offset 8 bytes later.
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
      // Each group has 12 bytes: first character, last character, first glyph.
      for (let run = at + 16; run < end; run += 12) add(font.readUInt32BE(run), font.readUInt32BE(run + 4));
    } else if (format === 4) {
      // `size` is the byte length of the list of segment ends. The list of starts follows after 2
      // bytes of padding, hence `run + size + 2`.
      const size = font.readUInt16BE(at + 6);
      for (let run = at + 14; run < at + 14 + size; run += 2)
        add(font.readUInt16BE(run + size + 2), font.readUInt16BE(run));
    }
  }
  return found;
}

interface FontFile {
  file: string;
  late?: true;
}

/** Returns the characters that none of the fonts has. `isUsed` selects the fonts. */
async function missingIn(characters: string, isUsed: (font: FontFile) => boolean = () => true): Promise<string[]> {
  await buildFonts();
  const fonts = (JSON.parse(readFileSync(`${FOLDER}/fonts.json`, 'utf8')) as FontFile[]).filter(isUsed);
  // The conversion to TrueType gives uncompressed tables, which `charactersOf` needs.
  const drawn = await Promise.all(
    fonts.map(async ({ file }) =>
      charactersOf(await subsetFont(readFileSync(`${FOLDER}/${file}`), characters, { targetFormat: 'truetype' })),
    ),
  );
  // Spreading goes by code points, so characters beyond U+FFFF aren't split in half.
  return [...new Set(characters)].filter((character) => !drawn.some((font) => font.has(character)));
}

function textsOf(node: Node): string {
  if (!node.active) return '';
  return (node instanceof Label ? node.text : '') + node.children.map(textsOf).join('');
}

test('the first fonts contain all characters that a new player sees before the other fonts have loaded', async () => {
  const texts = (['start', 'game'] as const).map((scene) => {
    const { stage, seconds } = startGame({ scene, newcomer: true });
    seconds(3);
    return textsOf(stage.root);
  });
  // Added separately, since three seconds of play needn't show every line.
  const lines = LESSONS.firstGame().map(({ line }) => line);
  expect(await missingIn([...texts, ...lines].join('').replace(/\s/g, ''), ({ late }) => !late)).toEqual([]);
}, 120_000);

test('the fonts of the game contain all characters of its texts', async () => {
  expect(await missingIn(charactersIn(['src']))).toEqual([]);
}, 120_000);
