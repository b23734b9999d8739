/*
 * Serves the build, takes three phone-sized screenshots one after another in the same browser, and
 * joins them in a row as a WebP picture. For a battle, a generated save is written to local
 * storage before the page loads, and a tap then starts the game. Without a battle, the picture
 * shows the page as it is once the start button is there.
 */
import { mkdirSync } from 'node:fs';
import type { Browser } from 'playwright-core';
import sharp, { type OverlayOptions } from 'sharp';
import { encodeNum } from '../src/core/encoding.ts';
import { encodeGold } from '../src/core/gold.ts';
import type { PieceType } from '../src/core/records.ts';
import { mapList } from '../src/data/mapLayouts.ts';
import { storedTexts } from '../tests/core/memoryStore.ts';
import { openBrowser } from './browser.ts';
import { serveBuild } from './serveBuild.ts';

/** Takes the README's picture: the start and two battles side by side. */

const OUTPUT = 'docs/game.webp';
const [WIDTH, HEIGHT, GAP] = [340, 680, 16];

interface Battle {
  stage: number;
  layout: number;
  light: number[];
  shadow: number[];
  star: number;
}

const EARLY: Battle = { stage: 37, layout: 1, light: [6, 8, 7, 5], shadow: [7, 6, 5, 8], star: 0 };
const LATE: Battle = { stage: 2600, layout: 10, light: [14, 18, 16, 121, 13], shadow: [17, 13, 132, 15], star: 9 };

/** A player with a full field, of these levels in turn, and the same cannons on the grid. */
function save({ stage, layout, light, shadow, star }: Battle): [string, string][] {
  // Shared by the grids and the field, so no two detailed pieces of a save get the same number.
  let serial = 0;
  const piece = (type: PieceType, at: number) => {
    const levels = type === 1 ? light : shadow;
    // Levels repeat in turn, and only the last two digits count: 121 becomes 21. Levels up to 12
    // get no details.
    const lv = levels[at % levels.length] % 100;
    const d = lv > 12 ? { i: serial++, l: encodeNum(20), star: encodeNum(star), tf: encodeNum(0.5) } : undefined;
    return { lv, d };
  };
  const grid = (type: PieceType) => Array.from({ length: 9 }, (_, at) => piece(type, at));
  return storedTexts({
    userData: {
      firstGame: false,
      stageM: [encodeNum(stage), encodeNum(stage)],
      diamond: encodeNum(2480),
      monT: encodeGold({ value: 3.6 * stage, unit: 1 }),
    },
    boxData: {
      haveBoxType1: grid(1),
      haveBoxType2: grid(2),
      mapBox: mapList[layout].initialBoxs.map(({ type, x, y }, at) => ({ type, x, y, ...piece(type, at) })),
    },
    version: 2,
  });
}

async function take(browser: Browser, address: string, battle?: Battle): Promise<Buffer> {
  // A context of its own keeps the save of one battle out of the next picture's local storage.
  const context = await browser.newContext({
    viewport: { width: 375, height: 750 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
  });
  const page = await context.newPage();
  // Waits for a performance entry that the page records under this name, and fails after 60
  // seconds.
  const reached = (mark: string) =>
    page.waitForFunction((name) => performance.getEntriesByName(name).length > 0, mark, { timeout: 60_000 });
  if (battle) {
    // Has to be registered before the page is opened, as it runs ahead of the page's own scripts.
    await page.addInitScript((texts) => {
      for (const [key, text] of texts) localStorage.setItem(key, text);
    }, save(battle));
  }
  await page.goto(address);
  await reached('start button');
  await page.waitForTimeout(1200);
  if (battle) {
    await page.touchscreen.tap(187, 639);
    await reached('game');
    // Gives the battle time to get going before the screenshot.
    await page.waitForTimeout(14_000);
  }
  const shot = await page.screenshot();
  await context.close();
  // The screenshot has 750 by 1500 pixels, the same 1:2 shape as the target, so nothing is
  // cropped.
  return sharp(shot).resize(WIDTH, HEIGHT).toBuffer();
}

const server = await serveBuild();
const browser = await openBrowser();
const pictures: OverlayOptions[] = [];
for (const battle of [undefined, EARLY, LATE]) {
  // Pictures start at 0, 356 and 712 pixels.
  pictures.push({ input: await take(browser, server.address, battle), left: pictures.length * (WIDTH + GAP), top: 0 });
}
await browser.close();
await server.close();

mkdirSync('docs', { recursive: true });
/**
 * The last picture has no gap after it: 3 × 356 − 16 = 1052.
 */
const width = pictures.length * (WIDTH + GAP) - GAP;
await sharp({ create: { width, height: HEIGHT, channels: 4, background: '#0000' } })
  .composite(pictures)
  .webp({ quality: 88 })
  .toFile(OUTPUT);
