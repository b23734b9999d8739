import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { type Browser, chromium, type LaunchOptions } from 'playwright-core';

/**
 * Returns the browsers to try, in this order. Playwright knows where Chrome and Edge are installed on each system, and
 * the Chromium that it has downloaded itself, but no other Chromium.
 */
function browsers(): LaunchOptions[] {
  if (process.env.CHROMIUM) return [{ executablePath: process.env.CHROMIUM }];
  const folders = (process.env.PATH ?? '').split(delimiter);
  const commands = ['chromium', 'chromium-browser'].flatMap((name) => folders.map((folder) => join(folder, name)));
  return [
    ...commands.filter((path) => existsSync(path)).map((executablePath) => ({ executablePath })),
    ...['chrome', 'msedge', 'chromium'].map((channel) => ({ channel })),
  ];
}

/** Starts a browser that can draw with WebGL even without a graphics card. */
export async function openBrowser(...more: string[]): Promise<Browser> {
  const args = [
    '--use-gl=angle',
    '--use-angle=swiftshader',
    '--enable-unsafe-swiftshader',
    '--disable-background-networking',
    ...more,
  ];
  let cause: unknown;
  for (const browser of browsers()) {
    try {
      return await chromium.launch({ ...browser, args });
    } catch (error) {
      cause ??= error;
    }
  }
  throw new Error(
    'No browser could be started. Install Chrome, or set the environment variable CHROMIUM to the path of a browser.',
    { cause },
  );
}
