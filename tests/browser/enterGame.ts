import type { Page } from 'playwright-core';

/** On a screen of 375 x 667. */
const START = [187, 556] as const;
/** In ms, for whatever a page is asked: a busy machine takes its time. */
export const PATIENCE = 120_000;
/** In frames, as long as each may take: the start button grows when it comes. */
const GROWN = 40;

export const reached = (page: Page, mark: string) =>
  page.waitForFunction((name) => performance.getEntriesByName(name).length > 0, mark);

/** From the first scene into the game, by a finger. */
export async function enterGame(page: Page): Promise<void> {
  await reached(page, 'start button');
  await page.evaluate(async (frames) => {
    for (let i = 0; i < frames; i++) await new Promise(requestAnimationFrame);
  }, GROWN);
  await page.touchscreen.tap(...START);
  await reached(page, 'game');
}
