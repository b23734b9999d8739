import { readFileSync } from 'node:fs';
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite';
import { buildFonts } from './scripts/fonts.ts';
import { settingsFromEnvironment } from './src/settings.ts';

const changed = settingsFromEnvironment(process.env);

const title: Plugin = {
  name: 'title',
  transformIndexHtml: (html) => html.replaceAll('%TITLE%', changed.title ?? '嘟嘟守殿'),
};

const readList = (file: string) => JSON.parse(readFileSync(`public/${file}`, 'utf8'));

/** The first scene's files are on their way before the program asks for them. */
const hints: Plugin = {
  name: 'hints',
  apply: 'build',
  transformIndexHtml(): HtmlTagDescriptor[] {
    const preload = (as: 'fetch' | 'font') => (href: string) => ({
      tag: 'link',
      attrs: { rel: 'preload', href, as, crossorigin: true },
    });
    const pages: string[] = readList('bundles/start/start.json').pages;
    const fonts: { file: string }[] = readList('fonts/fonts.json');
    const lists = ['bundles/start/start.json', 'fonts/fonts.json', 'bundles/game/game.json'];
    return [
      ...[...lists, ...pages.map((page) => `bundles/start/${page}`)].map(preload('fetch')),
      ...fonts.map(({ file }) => `fonts/${file}`).map(preload('font')),
    ];
  },
};

/** A character that is new to the texts joins the fonts while the development server runs. */
const letters: Plugin = {
  name: 'letters',
  apply: 'serve',
  configureServer({ watcher, ws }) {
    let last: Promise<unknown> = Promise.resolve();
    watcher.on('change', () => {
      last = last.then(async () => {
        if (await buildFonts()) ws.send({ type: 'full-reload' });
      });
    });
  },
};

/** The licences of others travel with the game. */
const notices: Plugin = {
  name: 'notices',
  apply: 'build',
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: 'NOTICES.md', source: readFileSync('NOTICES.md') });
  },
};

export default defineConfig({
  base: './',
  plugins: [title, hints, letters, notices],
  define: { __SETTINGS__: JSON.stringify(changed) },
  build: { target: 'es2022', assetsInlineLimit: 0, chunkSizeWarningLimit: 1200 },
  worker: { format: 'es' },
  server: { port: 5173 },
});
