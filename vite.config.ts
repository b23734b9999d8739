import { defineConfig, type Plugin } from 'vite';
import { settingsFromEnvironment } from './src/settings.ts';

const changed = settingsFromEnvironment(process.env);

const title: Plugin = {
  name: 'title',
  transformIndexHtml: (html) => html.replace('%TITLE%', changed.title ?? '嘟嘟守殿'),
};

export default defineConfig({
  base: './',
  plugins: [title],
  define: { __SETTINGS__: JSON.stringify(changed) },
  build: { target: 'es2022', assetsInlineLimit: 0, chunkSizeWarningLimit: 1200 },
  worker: { format: 'es' },
  server: { port: 5173 },
});
