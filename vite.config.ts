import { mkdirSync, readdirSync, readFileSync, renameSync } from 'node:fs';
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite';
import { filesOf, hashOf } from './scripts/buildCache.ts';
import { buildFonts } from './scripts/fonts.ts';
import { hashRules } from './scripts/hashRules.ts';
import { licenses } from './scripts/licenses.ts';
import { START_BUNDLES } from './src/core/startBundles.ts';
import type { AtlasData } from './src/engine/atlas.ts';
import { withVersion } from './src/engine/contentVersion.ts';
import { settings, settingsFromEnvironment } from './src/settings.ts';
// Imported only to make Vite restart when the match rules change, so that `hashRules()` below stays current.
import './src/matches/core/match.ts';

/** Settings that differ from the defaults. */
const changed = settingsFromEnvironment(process.env);
if (changed.contentServer && !/^https:\/\/./.test(changed.contentServer)) {
  throw new Error('DUDU_CONTENT_SERVER must be an address that begins with https://');
}

const jsonFiles = filesOf('public', /\.json$/).sort();
const contentVersion = hashOf(...jsonFiles, ...jsonFiles.map((file) => readFileSync(file)));

const name = changed.title ?? settings.title;

const title: Plugin = {
  name: 'title',
  transformIndexHtml: (html) => html.replaceAll('%TITLE%', name),
};

const MANIFEST = 'manifest.webmanifest';
const manifest = JSON.stringify({
  name,
  short_name: name,
  start_url: './',
  display: 'fullscreen',
  orientation: 'portrait',
  background_color: '#1E7FC2',
  theme_color: '#1E7FC2',
  icons: ['any', 'maskable'].map((purpose) => ({ src: 'icon.png', sizes: '512x512', type: 'image/png', purpose })),
});

/** Adds a web app manifest, so that the game can be installed on a phone's home screen. */
const homeScreen: Plugin = {
  name: 'home screen',
  transformIndexHtml: () => [{ tag: 'link', attrs: { rel: 'manifest', href: MANIFEST } }],
  configureServer({ middlewares }) {
    middlewares.use(`/${MANIFEST}`, (_, response) => {
      response.setHeader('Content-Type', 'application/manifest+json').end(manifest);
    });
  },
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: MANIFEST, source: manifest });
  },
};

const readJson = (file: string) => JSON.parse(readFileSync(`public/${file}`, 'utf8'));

/**
 * Preloads the files of the start screen, and with low priority the first pictures of the game. Code is not preloaded:
 * browsers cache a module that failed to load, and a preloaded one even across a reload.
 */
const preloads: Plugin = {
  name: 'preloads',
  apply: 'build',
  transformIndexHtml(): HtmlTagDescriptor[] {
    const preload = (href: string, attrs: Record<string, string>) => ({
      tag: 'link',
      attrs: { rel: 'preload', href, crossorigin: true, ...attrs },
      // Add them after the existing tags, because browsers look for the charset only in the first kilobyte.
      injectTo: 'head' as const,
    });
    const early = (href: string) => preload(href, { as: 'fetch' });
    const late = (href: string) => preload(href, { as: 'fetch', fetchpriority: 'low' });
    const versioned = (file: string) => withVersion(file, contentVersion);
    const start: AtlasData = readJson('bundles/start/start.json');
    const game: AtlasData = readJson('bundles/game/game.json');
    const fonts: { file: string; late?: true }[] = readJson('fonts/fonts.json');
    return [
      early(versioned('bundles/start/start.json')),
      early(versioned('fonts/fonts.json')),
      ...start.pages.map((page) => early(`bundles/start/${page}`)),
      ...fonts.filter((font) => !font.late).map(({ file }) => preload(`fonts/${file}`, { as: 'font' })),
      late(versioned('bundles/game/game.json')),
      ...game.pages.slice(0, game.late).map((page) => late(`bundles/game/${page}`)),
    ];
  },
};

/** Rebuilds the font subsets when a source file changes in development, so that new characters are shown. */
const fontSubsets: Plugin = {
  name: 'font subsets',
  apply: 'serve',
  configureServer({ watcher, ws }) {
    let previous = Promise.resolve();
    const rebuild = async () => {
      try {
        if (await buildFonts()) ws.send({ type: 'full-reload' });
      } catch (error) {
        // Git may be replacing source files right now. They change again when it is done.
        console.warn('Could not rebuild the fonts; the next change tries again.', error);
      }
    };
    watcher.on('change', () => {
      previous = previous.then(rebuild);
    });
  },
};

/** Moves the bundles for the content server to a folder of their own, ready to be copied there. */
const contentServer: Plugin = {
  name: 'content server',
  apply: 'build',
  writeBundle({ dir }) {
    if (!changed.contentServer) return;
    const folder = `${dir}/content/${contentVersion}`;
    mkdirSync(folder, { recursive: true });
    for (const name of readdirSync(`${dir}/bundles`)) {
      if (!START_BUNDLES.includes(name)) renameSync(`${dir}/bundles/${name}`, `${folder}/${name}`);
    }
  },
};

/** Removes unused parts of PixiJS from the build: its spritesheet loader and its canvas renderer. */
const smallerPixi: Plugin = {
  name: 'smaller PixiJS',
  apply: 'build',
  enforce: 'pre',
  transform(code, id) {
    if (!/pixi\.js\/lib\/.*init\.mjs/.test(id)) return undefined;
    return code.replace(/^(import|extensions\.add).*(spritesheetAsset|Canvas\w+(Pipe|System)).*$/gm, '');
  },
};

export default defineConfig({
  base: './',
  plugins: [title, homeScreen, preloads, fontSubsets, contentServer, smallerPixi, licenses],
  define: {
    __SETTINGS__: JSON.stringify(changed),
    __CONTENT_VERSION__: JSON.stringify(contentVersion),
    __RULES_HASH__: JSON.stringify(hashRules()),
  },
  build: {
    target: ['safari15.4', 'chrome90'],
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1200,
    modulePreload: false,
  },
  worker: { format: 'es' },
  server: { port: 5173 },
});
