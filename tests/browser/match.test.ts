import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { serveBuild } from '../../scripts/serveBuild.ts';
import { startServer } from '../../server/server.ts';
import { newRecords } from '../../src/core/defaults.ts';
import { decodeTagNum, encodeTagNum, fromBase64 } from '../../src/core/encoding.ts';
import { matchSetup } from '../../src/data/matches.ts';
import { storedTexts } from '../core/memoryStore.ts';
import { TIMEOUT_MS } from './enterGame.ts';
import { oldPhone } from './oldPhone.ts';

const STARS = 5;

type Place = readonly [x: number, y: number];

/* Positions on a screen of 375 x 667 */
const CHALLENGES: Place = [277, 640];
const MATCHES: Place = [160, 242];
const START_SEARCH: Place = [187, 617];
const CONFIRM: Place = [187, 595];
const YES: Place = [247, 378];

function save(name: string) {
  const { userData } = newRecords(Date.now());
  const { guide: _, ...pvpData } = userData.pvpData;
  const reached = { firstGame: false, stage: 260, bestStage: 260, todySigned: true, userName: name };
  return storedTexts({
    userData: { ...userData, ...reached, pvpData: { ...pvpData, dwLv: encodeTagNum('dw', STARS) } },
    version: 2,
  });
}

const starsOf = (page: Page) =>
  page
    .evaluate(() => localStorage.getItem('userData'))
    .then((text) => decodeTagNum(JSON.parse(fromBase64(text!)).pvpData.dwLv));

test('two players are matched, and one surrenders', async () => {
  // Monsters do no damage, so that the match lasts until the player surrenders, even if a busy machine taps late.
  matchSetup.monsterData.damage = 0;
  const server = await startServer({ port: 0 });
  process.env.DUDU_PVP_SERVER = `ws://localhost:${server.port}`;
  process.env.DUDU_TEST_PVP = '1';
  const game = await serveBuild();
  const browser = await openBrowser();
  const errors: string[] = [];

  const enter = async (name: string): Promise<Page> => {
    const context = await oldPhone(browser);
    const page = await context.newPage();
    page.on('pageerror', (error) => errors.push(error.message));
    await page.addInitScript((texts) => {
      for (const [key, text] of texts) localStorage.setItem(key, text);
    }, save(name));
    await page.goto(`${game.address}?scene=game`);
    await page.waitForFunction(() => performance.getEntriesByName('game').length > 0);
    return page;
  };
  /** Taps several places in turn. The callers repeat this in case a tap comes too early. */
  const tapOn = async (page: Page, ...places: Place[]) => {
    for (const place of places) {
      await page.touchscreen.tap(...place);
      await page.waitForTimeout(500);
    }
  };

  const players = await Promise.all(['甲', '乙'].map(enter));
  const [loser, winner] = players;
  const startSearch = async () => {
    await Promise.all(players.map((page) => tapOn(page, CHALLENGES, MATCHES, START_SEARCH)));
    return server.rooms;
  };
  const confirmBans = async () => {
    await Promise.all(players.map((page) => tapOn(page, CONFIRM)));
    return Promise.all(players.map((page) => page.evaluate(() => history.state !== null)));
  };
  const surrender = async () => {
    await tapOn(loser, YES);
    return server.rooms;
  };
  await expect.poll(startSearch, { timeout: TIMEOUT_MS }).toBe(1);
  await expect.poll(confirmBans, { timeout: TIMEOUT_MS }).toEqual([true, true]);
  // The battle has begun. The browser's back gesture doesn't leave it, but asks whether to surrender.
  for (const page of [winner, loser]) await page.goBack();
  await expect.poll(surrender, { timeout: TIMEOUT_MS }).toBe(0);
  await expect.poll(() => Promise.all(players.map(starsOf)), { timeout: TIMEOUT_MS }).toEqual([STARS - 1, STARS + 1]);
  expect(errors).toEqual([]);

  await browser.close();
  await game.close();
  await server.close();
});
