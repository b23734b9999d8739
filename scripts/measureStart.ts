import type { Browser } from 'playwright-core';
import { openBrowser } from './browser.ts';
import { serveBuild } from './serveBuild.ts';

/** Measures how long a new player waits for the start button, and how many bytes are loaded until then. */

const BYTES_A_SECOND = 4e6;
const LATENCY_MS = 20;
const ROUNDS = 5;

interface Round {
  scene: number;
  button: number;
  bytes: Record<string, number>;
}

async function measure(browser: Browser, address: string): Promise<Round> {
  const context = await browser.newContext({ viewport: { width: 375, height: 667 }, deviceScaleFactor: 2 });
  const page = await context.newPage();
  const network = await context.newCDPSession(page);
  await network.send('Network.enable');
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: LATENCY_MS,
    downloadThroughput: BYTES_A_SECOND,
    uploadThroughput: BYTES_A_SECOND,
  });
  const kinds = new Map<string, string>();
  const bytes: Record<string, number> = {};
  network.on('Network.responseReceived', ({ requestId, response }) => {
    kinds.set(requestId, new URL(response.url).pathname.match(/\.(\w+)$/)?.[1] ?? 'html');
  });
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const kind = kinds.get(requestId)!;
    bytes[kind] = (bytes[kind] ?? 0) + encodedDataLength;
  });
  await page.goto(address);
  await page.waitForFunction(() => performance.getEntriesByName('start button').length > 0);
  const [scene, button] = await page.evaluate(() =>
    ['start scene', 'start button'].map((name) => performance.getEntriesByName(name)[0].startTime / 1000),
  );
  await context.close();
  return { scene: scene!, button: button!, bytes };
}

const server = await serveBuild();
const browser = await openBrowser();
const rounds: Round[] = [];
for (let i = 0; i < ROUNDS; i++) rounds.push(await measure(browser, server.address));
await browser.close();
await server.close();

const { scene, button, bytes } = rounds.sort((a, b) => a.button - b.button)[Math.floor(ROUNDS / 2)];
const kilobytes = (count: number) => `${Math.round(count / 1000)} kB`;
console.log(`start-up scene after ${scene.toFixed(2)} s, start button after ${button.toFixed(2)} s`);
for (const [kind, count] of Object.entries(bytes)) console.log(`  ${kind.padEnd(6)}${kilobytes(count)}`);
console.log(`  ${'all'.padEnd(6)}${kilobytes(Object.values(bytes).reduce((sum, count) => sum + count, 0))}`);
