/*
 * Serves the project with Vite, opens the engine's benchmark page in a browser and prints the
 * frame times that the page leaves in a global variable.
 */
import { createServer } from 'vite';
import { openBrowser } from './browser.ts';

/**
 * Port 0 picks a free port, so the address is read from the server later.
 */
const server = await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'error' });
await server.listen();
const browser = await openBrowser();
const page = await browser.newPage({ viewport: { width: 750, height: 1334 } });
page.on('pageerror', (error) => console.error(error));
page.on('console', (line) => line.type() === 'error' && console.error(line.text()));
await page.goto(`${server.resolvedUrls!.local[0]}scripts/bench/engine.html`);
const { layer, pixi, ratio } = (await page.evaluate('globalThis.result')) as Record<string, number>;
console.log(
  `engine layer ${layer!.toFixed(2)} ms, bare PixiJS ${pixi!.toFixed(2)} ms a frame: ${ratio!.toFixed(2)} times`,
);
await browser.close();
await server.close();
