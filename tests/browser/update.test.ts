import { cpSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import type { Browser } from 'playwright-core';
import type { Plugin } from 'vite';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openBrowser } from '../../scripts/browser.ts';
import { filesOf } from '../../scripts/buildCache.ts';
import { serveFolder } from '../../scripts/serveBuild.ts';
import { reached } from './enterGame.ts';
import { oldPhone } from './oldPhone.ts';

const TITLE = '新的版本';
/** Delay of the update. Everything else has loaded by then. */
const DELAY_MS = 1500;

/**
 * Creates a later build in which everything has changed: the names of all files with a hash, and the version of the
 * pictures and fonts.
 */
function makeNextBuild(first: string, next: string): void {
  cpSync(first, next, { recursive: true });
  const renamed = new Map<string, string>();
  for (const file of filesOf(next, /-[\w-]{8,}\.(js|webp|woff2)$/)) {
    const other = file.replace(/(?=\.\w+$)/, '-next');
    renameSync(file, other);
    renamed.set(basename(file), basename(other));
  }
  const page = join(next, 'index.html');
  const [, version] = readFileSync(page, 'utf8').match(/start\.json\?(\w+)/)!;
  renamed.set(version, 'next');
  for (const file of filesOf(next, /\.(html|js|json)$/)) {
    let text = readFileSync(file, 'utf8');
    for (const [name, other] of renamed) text = text.replaceAll(name, other);
    writeFileSync(file, text);
  }
  writeFileSync(page, readFileSync(page, 'utf8').replace(/(?<=<title>).*(?=<)/, TITLE));
}

let browser: Browser;
const folder = mkdtempSync(join(tmpdir(), 'dudu-update-'));
beforeAll(async () => {
  cpSync(inject('folder'), join(folder, 'first'), { recursive: true });
  makeNextBuild(join(folder, 'first'), join(folder, 'next'));
  browser = await openBrowser();
});
afterAll(async () => {
  await browser.close();
  rmSync(folder, { recursive: true });
});

/**
 * Serves the site at one address. The next build replaces the first one as soon as a page requests a file that matches
 * `until`.
 */
async function serveUpdate(until?: RegExp) {
  const site = { build: 'first' };
  const update: Plugin = {
    name: 'update',
    configurePreviewServer({ middlewares }) {
      middlewares.use(async (request, response, next) => {
        const file = request.url === '/' ? '/index.html' : request.url!;
        if (site.build === 'first' && until?.test(file)) {
          await new Promise((resolve) => setTimeout(resolve, DELAY_MS));
          site.build = 'next';
        }
        // Simulates a browser that caches files with constant names and has removed all others from its cache.
        response.setHeader('Cache-Control', /\.(html|json)/.test(file) ? 'max-age=86400' : 'no-store');
        request.url = `/${site.build}${file}`;
        next();
      });
    },
  };
  return { site, ...(await serveFolder(folder, { appType: 'mpa', preview: { cors: false }, plugins: [update] })) };
}

test.each([
  ['its program', /index-.*js/],
  ["the game's code", /gameScene-.*js/],
  ['its first pictures', /start-.*webp/],
  ["the game's pictures", /game-.*webp/],
])('a page that still has to load %s during an update reloads itself', async (_, until) => {
  const { address, close } = await serveUpdate(until);
  const context = await oldPhone(browser);
  const page = await context.newPage();
  await page.goto(address);
  await reached(page, 'start button');
  expect(await page.title()).toBe(TITLE);
  await context.close();
  await close();
});

test('a page that the browser cached before an update starts the new version', async () => {
  const { address, site, close } = await serveUpdate();
  const context = await oldPhone(browser);
  const page = await context.newPage();
  await page.goto(address);
  await reached(page, 'start button');
  site.build = 'next';
  await page.goto('about:blank');
  await page.goto(address);
  await reached(page, 'start button');
  expect(await page.title()).toBe(TITLE);
  await context.close();
  await close();
});
