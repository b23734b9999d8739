import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, preview } from 'vite';

/** Builds the game as players get it, beside any other build, and serves it on a free port; `pages` may add others. */
export async function serveBuild(...pages: string[]): Promise<{ address: string; close(): Promise<void> }> {
  const outDir = await mkdtemp(join(tmpdir(), 'dudu-'));
  await build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, ...(pages.length && { rollupOptions: { input: pages } }) },
  });
  const server = await preview({ build: { outDir }, preview: { port: 0, host: '127.0.0.1', open: false } });
  return {
    address: server.resolvedUrls!.local[0],
    async close() {
      await server.close();
      await rm(outDir, { recursive: true });
    },
  };
}
