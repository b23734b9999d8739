import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { fromBase64 } from '../../src/core/encoding.ts';
import type { BoxData } from '../../src/core/records.ts';

let browser: Browser;
let context: BrowserContext;
let page: Page;
let complaints: string[];

beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser.close());

beforeEach(async () => {
  context = await browser.newContext({
    viewport: { width: 375, height: 667 },
    deviceScaleFactor: 1,
    hasTouch: true,
    isMobile: true,
  });
  page = await context.newPage();
  complaints = [];
  page.on('pageerror', (error) => complaints.push(error.message));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) complaints.push(message.text());
  });
});
afterEach(() => context.close());

const reached = (mark: string) =>
  page.waitForFunction((name) => performance.getEntriesByName(name).length > 0, mark, { timeout: 30_000 });

async function enterGame(): Promise<void> {
  await reached('start button');
  // It pops up first.
  await page.waitForTimeout(400);
  await page.touchscreen.tap(187, 556);
  await reached('game');
}

async function storedCannons(): Promise<BoxData['haveBoxType1']> {
  const text = await page.evaluate(() => localStorage.getItem('boxData'));
  return JSON.parse(fromBase64(text ?? '')).haveBoxType1;
}

test('a player starts the game, builds a cannon and finds it again', async () => {
  await page.goto(inject('address'));
  await enterGame();
  await page.touchscreen.tap(187, 609);
  await expect.poll(storedCannons, { timeout: 10_000 }).toHaveLength(2);

  await page.reload();
  await enterGame();
  expect(await storedCannons()).toHaveLength(2);
  expect(complaints).toEqual([]);
});

test('a connection that breaks while the game loads costs only time', async () => {
  for (const file of ['**/game.json', '**/gameScene*.js']) {
    await page.route(file, (route) => route.abort(), { times: 1 });
  }
  await page.goto(inject('address'));
  await enterGame();
});

test('a browser that cannot draw the game says so', async () => {
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.goto(inject('address'));
  await page.getByText('不支持 WebGL').waitFor();
});
