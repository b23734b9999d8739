import type { Page } from 'playwright-core';

/** Position of the start button on a screen of 375 x 667. */
const START = [187, 556] as const;
/** Timeout in ms for everything that a page has to do. Busy machines are slow. */
export const PATIENCE = 120_000;
/** Frames until the start button has reached its full size. */
const GROWN = 40;

export const reached = (page: Page, mark: string) =>
  page.waitForFunction((name) => performance.getEntriesByName(name).length > 0, mark);

/** Taps the start button and waits until the game has started. */
export async function enterGame(page: Page): Promise<void> {
  await reached(page, 'start button');
  await page.evaluate(async (frames) => {
    for (let i = 0; i < frames; i++) await new Promise(requestAnimationFrame);
  }, GROWN);
  await page.touchscreen.tap(...START);
  await reached(page, 'game');
}
