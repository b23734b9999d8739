import { defineConfig } from 'vite';
import { hashRules } from '../scripts/hashRules.ts';
import { licenses } from '../scripts/licenses.ts';

/** Builds the match server as a single file that needs no packages. */
export default defineConfig({
  plugins: [licenses],
  define: { __RULES_HASH__: JSON.stringify(hashRules()) },
  publicDir: false,
  ssr: { noExternal: true },
  build: {
    ssr: 'server/index.ts',
    outDir: 'dist-server',
    target: 'node20.19',
    rolldownOptions: { output: { entryFileNames: 'server.mjs' } },
  },
});
