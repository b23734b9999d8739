import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { newSeason } from '../../src/core/defaults.ts';
import { encodeNum, fromBase64 } from '../../src/core/encoding.ts';
import type { TimeData, UserData } from '../../src/core/records.ts';
import { storedTexts } from '../core/memoryStore.ts';
import { enterGame, TIMEOUT_MS } from './enterGame.ts';
import { oldPhone } from './oldPhone.ts';

const DAY = 24 * 3600 * 1000;
const HOUR = 3600;

let browser: Browser;
beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser.close());

declare global {
  /** How far the page's device clock is ahead, in ms. */
  var ahead: number;
}

/** Runs in the page: shifts the device clock. */
function shiftClock(by: number): void {
  const { now } = Date;
  globalThis.ahead = by;
  globalThis.Date = new Proxy(Date, {
    construct: (RealDate, args) => new RealDate(...((args.length > 0 ? args : [now() + ahead]) as [number])),
    get: (RealDate, key) => (key === 'now' ? () => now() + ahead : Reflect.get(RealDate, key)),
  });
}

const midnight = (ms: number) => new Date(ms).setHours(0, 0, 0, 0);

/** Returns the save of a player who has already played today and made progress in the battle pass. */
function save() {
  const present = Date.now();
  const reached = { firstGame: false, stage: 300, bestStage: 300, dieTipClosed: 1 };
  const day = { lastLoginDayTime: midnight(present), todySigned: true, doubleMoney: 5 * HOUR };
  const zhanling = { ...newSeason(present - 10 * DAY, 3), lv: encodeNum(20) };
  return storedTexts({
    userData: { ...reached, ...day, zhanling },
    timeData: { lastDate: present, todyOpenTimes: 1, todyPlayTime: 0 },
    version: 2,
  });
}

const stored = async <Record>(page: Page, key: string): Promise<Record> =>
  JSON.parse(fromBase64((await page.evaluate((name) => localStorage.getItem(name), key))!));

/** Waits until the game has saved a time other than `since`. Returns the new time and the player's record. */
async function nextSave(page: Page, since: number) {
  const lastDate = async () => (await stored<TimeData>(page, 'timeData')).lastDate!;
  await expect.poll(lastDate, { timeout: TIMEOUT_MS }).not.toBe(since);
  return { time: await lastDate(), user: await stored<UserData>(page, 'userData') };
}

/** Starts the game on a device whose clock is some days ahead. `prepare` can change the page before it loads. */
async function start(days: number, texts: [string, string][], prepare?: (page: Page) => Promise<unknown>) {
  const context = await oldPhone(browser);
  const page = await context.newPage();
  await page.addInitScript(shiftClock, days * DAY);
  await page.addInitScript((all) => {
    for (const [key, text] of all) if (!localStorage.getItem(key)) localStorage.setItem(key, text);
  }, texts);
  await prepare?.(page);
  await page.goto(inject('address'));
  await enterGame(page);
  return page;
}

test.each([40, -40])('a device clock that is %i days ahead changes neither day nor records', async (days) => {
  const texts = save();
  const page = await start(days, texts);
  const first = await nextSave(page, JSON.parse(fromBase64(texts[1][1])).lastDate);
  // The player changes the clock, with the game in the foreground or in the background.
  await page.evaluate((by) => {
    globalThis.ahead += by;
    if (by < 0) document.dispatchEvent(new Event('visibilitychange'));
  }, days * DAY);
  const second = await nextSave(page, first.time);
  for (const { time, user } of [first, second]) {
    expect(Math.abs(time - Date.now())).toBeLessThan(TIMEOUT_MS);
    expect(user).toMatchObject({ lastLoginDayTime: midnight(Date.now()), todySigned: true });
    expect([user.zhanling.index, user.zhanling.lv]).toEqual([3, encodeNum(20)]);
    expect(user.doubleMoney).toBeGreaterThan(4 * HOUR);
  }
  await page.context().close();
});

test('without the time of a server, the game uses the device clock', async () => {
  const texts = save();
  const page = await start(40, texts, (newPage) =>
    newPage.route('**/*', (route) => (route.request().method() === 'HEAD' ? route.abort() : route.continue())),
  );
  const { user } = await nextSave(page, JSON.parse(fromBase64(texts[1][1])).lastDate);
  expect(user).toMatchObject({ lastLoginDayTime: midnight(Date.now() + 40 * DAY), todySigned: false });
  await page.context().close();
});
