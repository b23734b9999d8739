import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Includes the licenses of third-party work in a build. */
export const licenses: Plugin = {
  name: 'licenses',
  apply: 'build',
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: 'NOTICES.md', source: readFileSync('NOTICES.md') });
  },
};
