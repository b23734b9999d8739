import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, type InlineConfig, preview } from 'vite';

interface PreviewServer {
  address: string;
  /** Folder with the served files. */
  folder: string;
  close(): Promise<void>;
}

/**
 * Returns the strictest Content Security Policy that the game supports. It allows the match server that the build uses.
 */
const contentSecurityPolicy = () =>
  [
    "default-src 'self'",
    `connect-src 'self' ${process.env.DUDU_PVP_SERVER ?? ''}`,
    "style-src 'unsafe-inline'",
    "img-src 'self' data:",
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');

/** Serves a folder on a free port. */
export async function serveFolder(folder: string, config: InlineConfig = {}): Promise<PreviewServer> {
  const server = await preview({
    ...config,
    build: { outDir: folder },
    preview: {
      port: 0,
      host: '127.0.0.1',
      open: false,
      headers: { 'Content-Security-Policy': contentSecurityPolicy() },
      ...config.preview,
    },
  });
  return { address: server.resolvedUrls!.local[0], folder, close: () => server.close() };
}

/**
 * Builds the game for players in a temporary folder and serves it on a free port. `pages`: HTML files to build, by
 * default only `index.html`.
 */
export async function serveBuild(...pages: string[]): Promise<PreviewServer> {
  const outDir = await mkdtemp(join(tmpdir(), 'dudu-'));
  await build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, ...(pages.length && { rollupOptions: { input: pages } }) },
  });
  const server = await serveFolder(outDir);
  return {
    ...server,
    async close() {
      await server.close();
      await rm(outDir, { recursive: true });
    },
  };
}
