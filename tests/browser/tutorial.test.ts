/*
 * Plays the whole tutorial by touch, in a page whose animation clock is sped up. `playStep` reads
 * the saved records, looks up the current step in the lessons, makes one gesture and taps to
 * continue. Because it starts from the save every time, a gesture that had no effect is simply
 * repeated by the next poll.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { fromBase64 } from '../../src/core/encoding.ts';
import type { BoxData, UserData } from '../../src/core/records.ts';
import { LESSONS } from '../../src/guide/lessons.ts';
import { MERGE, MERGE_ON_FIELD } from '../../src/guide/moves.ts';
import { enterGame } from './enterGame.ts';
import { oldPhone } from './oldPhone.ts';

let browser: Browser;
beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser.close());

/** The page's clock runs this many times faster. */
const SPEED = 12;

type Place = readonly [x: number, y: number];

/* Positions on a screen of 375 x 667 */
const BUILD: Place = [187, 609];
/** Continues a dialog, or accepts a new cannon. */
const ANYWHERE: Place = [187, 501];
/**
 * Indexed by the number of cannons already on the field, so the first goes to entry 0 and the
 * second to entry 1.
 */
const FIELD: readonly Place[] = [
  [250, 171],
  [125, 233],
];
/**
 * Six slots form a row, 57 pixels apart, with 60 pixels between rows: slot 7 is at [102, 521].
 */
const slot = (index: number): Place => [45 + 57 * (index % 6), 461 + 60 * Math.floor(index / 6)];

/**
 * Sends raw touch events, as Playwright's touchscreen offers a tap but no drag.
 */
async function drag(page: Page, from: Place, to: Place): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Place[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y]) => ({ x, y })) });
  await send('touchStart', from);
  await send('touchMove', [from[0], from[1] - 20]);
  await send('touchMove', to);
  // Gives the page time to handle the move before the finger is lifted.
  await page.waitForTimeout(40);
  // A `touchEnd` must carry an empty list of points.
  await send('touchEnd');
  await finger.detach();
}

test('a new player can finish the tutorial by touch', async () => {
  const context = await oldPhone(browser);
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.message));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) errors.push(message.text());
  });
  // Scales the time passed to frame callbacks, not their number: a step of 16 ms looks like 192
  // ms. The speed is an argument because the function runs in the page and can't see `SPEED`.
  await page.addInitScript((speed) => {
    const next = window.requestAnimationFrame.bind(window);
    window.requestAnimationFrame = (draw) => next((time) => draw(speed * time));
  }, SPEED);
  /** Returns an empty record if nothing has been saved yet. */
  const saved = async <Record>(key: string): Promise<Partial<Record>> =>
    JSON.parse(fromBase64((await page.evaluate((name) => localStorage.getItem(name), key)) ?? '') || '{}');

  await page.goto(inject('address'));
  await enterGame(page);

  const steps = LESSONS.firstGame();
  /** Does what the current step of the tutorial asks for. Returns whether the tutorial is finished. */
  const playStep = async () => {
    const { firstGame, firstGameGuideStep: at = 0 } = await saved<UserData>('userData');
    // Compares with `false`, as the field is undefined before the first save.
    if (firstGame === false) return true;
    const { haveBoxType1: grid = [], mapBox = [] } = await saved<BoxData>('boxData');
    const { move, tap } = steps[at];
    if (tap) await page.touchscreen.tap(...BUILD);
    else if (move === MERGE) {
      // Finds the first level that occurs again, and its last occurrence. Levels 1, 2, 3, 2 give
      // `to` = 1 and `from` = 3; levels 1, 2, 3 give -1 for both, and nothing is dragged.
      const to = grid.findIndex(({ lv }, index) => grid.some((other, later) => later > index && other.lv === lv));
      const from = grid.findLastIndex(({ lv }) => lv === grid[to]?.lv);
      if (from > to) await drag(page, slot(from), slot(to));
    } else if (move) await drag(page, slot(0), FIELD[move === MERGE_ON_FIELD ? 0 : mapBox.length]);
    await page.touchscreen.tap(...ANYWHERE);
    return false;
  };
  await expect.poll(playStep, { timeout: 240_000, interval: 150 }).toBe(true);
  const { mapBox } = await saved<BoxData>('boxData');
  expect(mapBox?.map(({ lv }) => lv).sort()).toEqual([2, 4]);
  expect(errors).toEqual([]);
  await context.close();
});
