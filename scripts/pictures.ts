import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { buildWhenChanged, filesOf, hashOf } from './upToDate.ts';

const OUTPUT = 'public/bundles';

function sources(): string {
  const drawings = filesOf('art', /^art\/(?!sound).*\.ts$/);
  const files = ['package-lock.json', ...drawings, ...filesOf('scripts', /\/(pictures|upToDate)/)].sort();
  return hashOf(...files, ...files.map((file) => readFileSync(file)));
}

/** Draws the pictures of every asset bundle and packs them into atlases, unless all of them are up to date. */
export function buildPictures(): Promise<boolean> {
  return buildWhenChanged('pictures', sources(), async () => {
    // loaded late: the ready-made pictures alone take a second
    const [{ BUNDLES }, { writeAtlas }] = await Promise.all([
      import('../art/bundles/index.ts'),
      import('./picturesAtlas.ts'),
    ]);
    const made = Object.entries(BUNDLES).map(async ([name, draw]) => {
      const folder = `${OUTPUT}/${name}`;
      return (await writeAtlas(name, draw(), folder)).map((file) => `${folder}/${file}`);
    });
    return (await Promise.all(made)).flat();
  });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await buildPictures();
  const sheets = process.argv.indexOf('--sheet');
  if (sheets > 0) {
    const { writeSheets } = await import('./picturesSheet.ts');
    await writeSheets(OUTPUT, process.argv[sheets + 1]);
  }
}
