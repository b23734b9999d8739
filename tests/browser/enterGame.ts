import type { Page } from 'playwright-core';

/** Position of the start button on a screen of 375 x 667. */
const START = [187, 556] as const;
/** Timeout for everything that a page has to do. It is long, because busy machines are slow. */
export const TIMEOUT_MS = 120_000;
/** Number of frames until the start button has reached its full size. */
const BUTTON_FRAMES = 40;

/** Waits for a performance mark, such as "start button" or "game". */
export const reached = (page: Page, mark: string) =>
  page.waitForFunction((name) => performance.getEntriesByName(name).length > 0, mark);

/** Taps the start button and waits until the game has started. */
export async function enterGame(page: Page): Promise<void> {
  await reached(page, 'start button');
  await page.evaluate(async (frames) => {
    for (let i = 0; i < frames; i++) await new Promise(requestAnimationFrame);
  }, BUTTON_FRAMES);
  await page.touchscreen.tap(...START);
  await reached(page, 'game');
}
