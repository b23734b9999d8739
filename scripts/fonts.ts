import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { buildWhenChanged, filesOf, hashOf } from './upToDate.ts';

const OUTPUT = 'public/fonts';
const PACKAGES = 'node_modules/@fontsource';

/** Punctuation and signs that numbers and composed texts bring in without standing in a source file. */
const ALWAYS = '，。！？、：；（）《》【】“”‘’…—·～％＋－×÷→←↑↓∞￥℃●○★☆';

interface Font {
  family: string;
  weight: number;
  /** Below the packages' folder, without its ending. */
  source: string;
  /** Lilita One's name is reserved for the original, so that one ships as it is. */
  whole?: boolean;
}

const FONTS: Font[] = [
  { family: 'Lilita One', weight: 400, source: 'lilita-one/files/lilita-one-latin-400-normal', whole: true },
  { family: 'ZCOOL KuaiLe', weight: 400, source: 'zcool-kuaile/files/zcool-kuaile-chinese-simplified-400-normal' },
  { family: 'Noto Sans SC', weight: 500, source: 'noto-sans-sc/files/noto-sans-sc-chinese-simplified-500-normal' },
  { family: 'Noto Sans SC', weight: 700, source: 'noto-sans-sc/files/noto-sans-sc-chinese-simplified-700-normal' },
];

/** Every character that the game's texts and tables use; their comments are English and add nothing. */
function charactersInUse(): string {
  const texts = filesOf('src', /\.(ts|json)$/).map((file) => readFileSync(file, 'utf8'));
  const ascii = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i));
  const others = texts.join('').match(/[^\0-\x7f]/gu) ?? [];
  return [...new Set([...ascii, ...ALWAYS, ...others])].sort().join('');
}

/** Cuts the Chinese fonts down to the characters in use, unless they are up to date. */
export function buildFonts(): Promise<void> {
  const characters = charactersInUse();
  const sources = hashOf(characters, readFileSync('scripts/fonts.ts'), readFileSync('package-lock.json'));
  return buildWhenChanged('fonts', sources, async () => {
    const { default: subsetFont } = await import('subset-font');
    mkdirSync(OUTPUT, { recursive: true });
    const list = await Promise.all(
      FONTS.map(async ({ family, weight, source, whole }) => {
        const original = readFileSync(`${PACKAGES}/${source}.woff2`);
        const font = whole ? original : await subsetFont(original, characters, { targetFormat: 'woff2' });
        const file = `${family.toLowerCase().replaceAll(' ', '-')}-${weight}-${hashOf(font)}.woff2`;
        writeFileSync(`${OUTPUT}/${file}`, font);
        return { family, file, weight };
      }),
    );
    writeFileSync(`${OUTPUT}/fonts.json`, JSON.stringify(list));
    const current = [...list.map(({ file }) => file), 'fonts.json'];
    for (const file of readdirSync(OUTPUT)) if (!current.includes(file)) rmSync(`${OUTPUT}/${file}`);
    return current.map((file) => `${OUTPUT}/${file}`);
  });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildFonts();
