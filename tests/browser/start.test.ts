/*
 * Plays the built game in a real browser, against the address that the global setup provides. The
 * tests share one browser, but `beforeEach` opens a fresh context and page, so no save or route
 * passes from one test to the next. Page errors and console warnings gather in `errors`, which the
 * first test expects to stay empty; the others provoke failures and don't check it. Routes and
 * init scripts have to be set before `goto`, since they act on the first load.
 */
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { fromBase64 } from '../../src/core/encoding.ts';
import type { BoxData } from '../../src/core/records.ts';
import { enterGame, TIMEOUT_MS } from './enterGame.ts';
import { oldPhone } from './oldPhone.ts';

let browser: Browser;
let context: BrowserContext;
let page: Page;
let errors: string[];

beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser.close());

beforeEach(async () => {
  context = await oldPhone(browser);
  page = await context.newPage();
  errors = [];
  page.on('pageerror', (error) => errors.push(error.message));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) errors.push(message.text());
  });
});
afterEach(() => context.close());

/**
 * Reads the save itself instead of the screen: the text under `boxData` is Base64 around JSON.
 */
async function storedCannons(): Promise<BoxData['haveBoxType1']> {
  const text = await page.evaluate(() => localStorage.getItem('boxData'));
  return JSON.parse(fromBase64(text ?? '')).haveBoxType1;
}

test('a player starts the game, builds a cannon and still has it after a reload', async () => {
  await page.goto(inject('address'));
  await enterGame(page);
  // Tap again if nothing was built: the tutorial may have started to speak and taken the tap.
  const build = async () => {
    await page.touchscreen.tap(187, 609);
    return (await storedCannons()).length;
  };
  // Each poll taps first and counts afterwards, so a lost tap is made up for half a second later.
  await expect.poll(build, { timeout: TIMEOUT_MS, interval: 500 }).toBeGreaterThan(1);

  await page.reload();
  await enterGame(page);
  expect((await storedCannons()).length).toBeGreaterThan(1);
  expect(errors).toEqual([]);
});

test('the game starts even if some files fail to load at first, and shows a message if that takes longer', async () => {
  // `times: 1` fails the first request for each file, and a repeated request gets through.
  for (const file of ['**/game.json?*', '**/gameScene*.js', '**/fonts.json?*', '**/lilita*.woff2']) {
    await page.route(file, (route) => route.abort(), { times: 1 });
  }
  // This file keeps failing until `unroute`, which leaves the message time to appear.
  await page.route('**/start.json?*', (route) => route.fulfill({ status: 503 }));
  await page.goto(inject('address'));
  const message = page.getByText('正在重试');
  await message.waitFor();
  await page.unroute('**/start.json?*');
  await enterGame(page);
  expect(await message.count()).toBe(0);
  expect(await page.evaluate(() => [...document.fonts].map(({ family }) => family).join())).toContain('Lilita One');
});

test('the page reloads itself if the browser remembers that code has failed to load', async () => {
  let pages = 0;
  // The route below reads this counter: code fails while it is 0 or 1, and loads once the second
  // page has been parsed.
  page.on('domcontentloaded', () => pages++);
  // If a module fails to load once, old browsers don't request it again until the page is reloaded.
  await page.route('**/gameScene*.js', (route) => (pages > 1 ? route.continue() : route.fulfill({ status: 503 })));
  await page.goto(inject('address'));
  await expect.poll(() => pages, { timeout: TIMEOUT_MS }).toBe(2);
  await enterGame(page);
});

test('a browser that cannot draw the game shows a message', async () => {
  // Runs before the page's own scripts, so the game gets no context on its first try.
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.goto(inject('address'));
  await page.getByText('不支持 WebGL').waitFor();
});
