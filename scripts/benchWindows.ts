import type { Page } from 'playwright-core';
import { openBrowser } from './browser.ts';
import { serveBuild } from './serveBuild.ts';

/** Measures how long a screen blocks the page when it first opens: the longest task of the main thread. */

const ROUNDS = 5;
/** How many times slower a phone is. */
const PHONE_SLOWDOWN = 4;
const SCREENS =
  process.argv.length > 2
    ? process.argv.slice(2)
    : ['match-skills', 'star-cannon-level', 'store-vip', 'bounty-board', 'store-skins', 'reward-new-cannon'];

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** CPU time in microseconds. It doesn't include other programs on this machine. */
  tdur?: number;
  args: { name?: string };
}

async function longestTask(page: Page, name: string): Promise<number> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] });
  await page.evaluate((screen) => (globalThis as unknown as { show(name: string): Promise<void> }).show(screen), name);
  await page.waitForTimeout(700);
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  const mainThreads = traceEvents.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain');
  const times = traceEvents
    .filter(({ pid, tid, tdur }) => tdur && mainThreads.some((main) => main.pid === pid && main.tid === tid))
    .map(({ tdur }) => tdur! / 1000);
  return Math.max(...times);
}

const server = await serveBuild('index.html', 'screens.html');
const times = new Map<string, number[]>(SCREENS.map((name) => [name, []]));
for (let i = 0; i < ROUNDS; i++) {
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 375, height: 667 }, deviceScaleFactor: 2 });
  page.setDefaultTimeout(120_000);
  await page.goto(`${server.address}screens.html?screen=yes-no`);
  await page.waitForFunction(() => 'show' in globalThis);
  // Wait until the game has finished its start.
  await page.waitForTimeout(6000);
  for (const [name, all] of times) all.push(await longestTask(page, name));
  await browser.close();
}
await server.close();
for (const [name, all] of times) {
  const median = all.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)];
  console.log(
    `${name.padEnd(20)}${median.toFixed(0).padStart(4)} ms, on a phone ${(median * PHONE_SLOWDOWN).toFixed(0)} ms`,
  );
}
