import { execFileSync } from 'node:child_process';
import { type Browser, chromium } from 'playwright-core';

/** Commands that start the browser. `setup.mjs` has the same list. */
const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function findBrowser(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of NAMES) {
    try {
      return execFileSync('which', [name], { encoding: 'utf8' }).trim();
    } catch {
      // Try the next name.
    }
  }
  throw new Error('Chromium not found. Install it, or set the environment variable CHROMIUM to its path.');
}

/** Starts a browser that can draw with WebGL even without a graphics card. */
export const openBrowser = (...more: string[]): Promise<Browser> =>
  chromium.launch({
    executablePath: findBrowser(),
    args: [
      '--use-gl=angle',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--disable-background-networking',
      ...more,
    ],
  });
