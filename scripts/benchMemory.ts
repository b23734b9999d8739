import { readFileSync } from 'node:fs';
import type { Browser, Page } from 'playwright-core';
import { enterGame } from '../tests/browser/enterGame.ts';
import { openBrowser } from './browser.ts';
import { serveBuild } from './serveBuild.ts';

/**
 * Measures the memory of the page's process after some minutes of play, and after every screen has been open. Linux
 * only.
 */

const MINUTES = Number(process.argv[2] ?? 5);
const PHONE = { viewport: { width: 375, height: 667 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true };
const BUILD = [187, 609] as const;

/**
 * Returns the private memory of the page's process in MB. The 160 MB that even an empty page shares with the browser
 * aren't included.
 */
async function memoryOf(browser: Browser): Promise<number> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  const sizes = processInfo
    .filter(({ type }) => type === 'renderer')
    .map(({ id }) => Number(/Private_Dirty:\s+(\d+)/.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8'))?.[1]));
  return Math.max(...sizes) / 1000;
}

/** Opens a page, runs `use` there, and measures its memory before and after garbage collection. */
async function measureMemory(address: string, use: (page: Page) => Promise<void>): Promise<string> {
  const browser = await openBrowser();
  const page = await browser.newPage(PHONE);
  page.setDefaultTimeout(120_000);
  await page.goto(address);
  await use(page);
  const size = await memoryOf(browser);
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  await page.waitForTimeout(3000);
  const inUse = await memoryOf(browser);
  await browser.close();
  return `${size.toFixed(0)} MB, ${inUse.toFixed(0)} of them in use`;
}

async function playBattle(page: Page): Promise<void> {
  await enterGame(page);
  for (const end = Date.now() + MINUTES * 60_000; Date.now() < end; ) {
    await page.touchscreen.tap(...BUILD);
    await page.waitForTimeout(1000);
  }
}

async function openEveryWindow(page: Page): Promise<void> {
  await page.waitForFunction(() => 'openAllWindows' in globalThis);
  const opened = await page.evaluate(() =>
    (globalThis as unknown as { openAllWindows(): Promise<string[]> }).openAllWindows(),
  );
  console.log(`opened: ${opened.join(' ')}`);
}

const server = await serveBuild('index.html', 'screens.html');
const [played, opened] = await Promise.all([
  measureMemory(server.address, playBattle),
  measureMemory(`${server.address}screens.html?stage=1201`, openEveryWindow),
]);
await server.close();
console.log(`after ${MINUTES} minutes of play: ${played}`);
console.log(`after every window: ${opened}`);
