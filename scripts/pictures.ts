import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { AtlasData } from '../src/engine/atlas.ts';
import { buildWhenChanged, filesOf, hashOf } from './buildCache.ts';

const OUTPUT = 'public/bundles';

function sources(): string {
  const drawings = filesOf('art', /^art\/(?!sound).*\.ts$/);
  const files = ['package-lock.json', ...drawings, ...filesOf('scripts', /\/(pictures|upToDate)/)].sort();
  return hashOf(...files, ...files.map((file) => readFileSync(file)));
}

/**
 * Draws the pictures that are shown outside of the page: icons for browser tabs and home screens, and pictures for
 * sharing.
 */
async function drawLoose(): Promise<string[]> {
  const [{ homeIcon }, { fieldCards }, { Resvg }] = await Promise.all([
    import('../art/homeIcon.ts'),
    import('../art/fieldCard.ts'),
    import('@resvg/resvg-js'),
  ]);
  const drawings = {
    icon: homeIcon(),
    share: fieldCards.game(),
    'share-own': fieldCards.own(),
    'share-other': fieldCards.other(),
  };
  const tab = 'public/icon.svg';
  writeFileSync(tab, `${drawings.icon}`);
  const others = Object.entries(drawings).map(([name, drawing]) => {
    const file = `public/${name}.png`;
    writeFileSync(file, new Resvg(`${drawing}`).render().asPng());
    return file;
  });
  return [tab, ...others];
}

const listOf = (bundle: string) => `${OUTPUT}/${bundle}/${bundle}.json`;

/**
 * Adds the sizes of all other pictures to the first bundle of the game. Screens need them for their layout while their
 * own pictures are still loading.
 */
function tellSizes(bundles: readonly string[]): void {
  const read = (name: string): AtlasData => JSON.parse(readFileSync(listOf(name), 'utf8'));
  const game = read('game');
  game.sizes = {};
  for (const { frames } of bundles.map(read)) {
    for (const [name, [, , , , , , , width, height, density]] of Object.entries(frames))
      if (!game.frames[name]) game.sizes[name] = [width / density, height / density];
  }
  writeFileSync(listOf('game'), JSON.stringify(game));
}

/** Draws the pictures of all asset bundles and packs them into atlases, unless they are up to date. */
export function buildPictures(): Promise<boolean> {
  return buildWhenChanged('pictures', sources(), async () => {
    console.log('Drawing the pictures. They are kept: next time this takes no time.');
    // Import these only when needed: the ready-made pictures alone take a second to load.
    const [{ BUNDLES }, { writeAtlas }] = await Promise.all([
      import('../art/bundles/index.ts'),
      import('./picturesAtlas.ts'),
    ]);
    const made = Object.entries(BUNDLES).map(async ([name, draw]) => {
      const folder = `${OUTPUT}/${name}`;
      return (await writeAtlas(name, draw(), folder)).map((file) => `${folder}/${file}`);
    });
    const files = (await Promise.all(made)).flat();
    tellSizes(Object.keys(BUNDLES));
    return [...files, ...(await drawLoose())];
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
