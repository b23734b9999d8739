import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { AtlasData } from '../src/engine/atlas.ts';
import { buildWhenChanged, filesOf, hashOf } from './buildCache.ts';

const OUTPUT = 'public/bundles';

/** Returns a hash of everything that affects the pictures. */
function hashSources(): string {
  const files = [
    'package-lock.json',
    'src/core/startBundles.ts',
    ...filesOf('art', /\.ts$/),
    ...filesOf('scripts', /\/(pictures|buildCache)\w*\.ts$/),
  ].sort();
  return hashOf(...files, ...files.map((file) => readFileSync(file)));
}

/** Draws the pictures that other apps show: icons for browser tabs and home screens, and pictures for shared links. */
async function drawStandalonePictures(): Promise<string[]> {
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
  const tabIcon = 'public/icon.svg';
  writeFileSync(tabIcon, `${drawings.icon}`);
  const others = Object.entries(drawings).map(([name, drawing]) => {
    const file = `public/${name}.png`;
    writeFileSync(file, new Resvg(`${drawing}`).render().asPng());
    return file;
  });
  return [tabIcon, ...others];
}

const descriptionFile = (bundle: string) => `${OUTPUT}/${bundle}/${bundle}.json`;

/**
 * Adds the sizes of all other pictures to the first bundle of the game. Screens need them for their layout while their
 * own pictures are still loading.
 */
function addSizes(bundles: readonly string[]): void {
  const read = (name: string): AtlasData => JSON.parse(readFileSync(descriptionFile(name), 'utf8'));
  const game = read('game');
  game.sizes = {};
  for (const { frames } of bundles.map(read)) {
    for (const [name, [, , , , , , , width, height, density]] of Object.entries(frames))
      if (!game.frames[name]) game.sizes[name] = [width / density, height / density];
  }
  writeFileSync(descriptionFile('game'), JSON.stringify(game));
}

/** Draws the pictures of all asset bundles and packs them into atlases, unless they are up to date. */
export function buildPictures(): Promise<boolean> {
  return buildWhenChanged('pictures', hashSources(), async () => {
    console.log('Drawing the pictures. This happens only when their sources have changed.');
    // Import these only when needed: the icon set alone takes a second to load.
    const [{ BUNDLES }, { writeAtlas }] = await Promise.all([
      import('../art/bundles/index.ts'),
      import('./picturesAtlas.ts'),
    ]);
    const atlases = Object.entries(BUNDLES).map(async ([name, draw]) => {
      const folder = `${OUTPUT}/${name}`;
      return (await writeAtlas(name, draw(), folder)).map((file) => `${folder}/${file}`);
    });
    const files = (await Promise.all(atlases)).flat();
    addSizes(Object.keys(BUNDLES));
    return [...files, ...(await drawStandalonePictures())];
  });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await buildPictures();
  const sheetOption = process.argv.indexOf('--sheet');
  if (sheetOption > 0) {
    const { writeSheets } = await import('./picturesSheet.ts');
    await writeSheets(OUTPUT, process.argv[sheetOption + 1]);
  }
}
