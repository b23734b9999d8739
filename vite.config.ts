import { readFileSync } from 'node:fs';
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite';
import { settingsFromEnvironment } from './src/settings.ts';

const changed = settingsFromEnvironment(process.env);

const title: Plugin = {
  name: 'title',
  transformIndexHtml: (html) => html.replace('%TITLE%', changed.title ?? '嘟嘟守殿'),
};

const readList = (file: string) => JSON.parse(readFileSync(`public/${file}`, 'utf8'));
const bundleFiles = (name: string): string[] =>
  [`${name}.json`, ...readList(`bundles/${name}/${name}.json`).pages].map((file) => `bundles/${name}/${file}`);

/** The first scene's files are on their way before the program asks for them, and the game's follow when it's quiet. */
const hints: Plugin = {
  name: 'hints',
  apply: 'build',
  transformIndexHtml(): HtmlTagDescriptor[] {
    const fonts: { file: string }[] = readList('fonts/fonts.json');
    const hint = (rel: 'preload' | 'prefetch', as: 'fetch' | 'font') => (href: string) => ({
      tag: 'link',
      attrs: { rel, href, as, crossorigin: true },
    });
    return [
      ...['fonts/fonts.json', ...bundleFiles('start')].map(hint('preload', 'fetch')),
      ...fonts.map(({ file }) => `fonts/${file}`).map(hint('preload', 'font')),
      ...bundleFiles('game').map(hint('prefetch', 'fetch')),
    ];
  },
};

export default defineConfig({
  base: './',
  plugins: [title, hints],
  define: { __SETTINGS__: JSON.stringify(changed) },
  build: { target: 'es2022', assetsInlineLimit: 0, chunkSizeWarningLimit: 1200 },
  worker: { format: 'es' },
  server: { port: 5173 },
});
