import { createRequire } from 'node:module';
import type { CompatStatement, Identifier, SimpleSupportStatement } from '@mdn/browser-compat-data';
import type { Browser, BrowserContext } from 'playwright-core';
import { TIMEOUT_MS } from './enterGame.ts';

const known: { api: Identifier; javascript: Identifier } = createRequire(import.meta.url)('@mdn/browser-compat-data');

/** The oldest browsers that the game supports. */
const OLDEST = { safari_ios: 15.4, chrome_android: 90 } as const;

/** Versions can also be written as "≤80". */
const isBy = (version: string | false | undefined, newest: number) =>
  typeof version === 'string' && Number.parseFloat(version.replace('≤', '')) <= newest;

function isEverywhere({ support }: CompatStatement): boolean {
  return Object.entries(OLDEST).every(([browser, version]) => {
    const statements = [support[browser as keyof typeof OLDEST] ?? []].flat() as SimpleSupportStatement[];
    return statements.some(
      ({ version_added, version_removed, flags, prefix, alternative_name }) =>
        isBy(version_added, version) && !isBy(version_removed, version) && !flags && !prefix && !alternative_name,
    );
  });
}

/** Returns paths such as `Array.findLast` of everything that one of these browsers lacks. */
function lacking(group: Identifier, path = ''): string[] {
  return Object.entries(group).flatMap(([name, entry]) => {
    if (name === '__compat') return [];
    const { __compat: compat } = entry as Identifier;
    if (compat && !isEverywhere(compat)) return [path + name];
    return lacking(entry as Identifier, `${path}${name}.`);
  });
}

const LACKING = [...lacking(known.api), ...lacking(known.javascript.builtins as Identifier)].filter((path) =>
  // Deeper paths and those with other characters describe single behaviours, which can't be removed by name.
  /^([A-Za-z]\w*\.){0,2}[A-Za-z][A-Za-z0-9]*(_static)?$/.test(path),
);

/** Removes features from a page. Runs before all other scripts. */
function forget(paths: readonly string[]): void {
  type Owner = Record<string, unknown> | undefined;
  const page = globalThis as unknown as Record<string, unknown>;
  const others: Record<string, unknown> = { Window: page, TypedArray: Object.getPrototypeOf(Int8Array) };
  // Find everything before removing anything, because some paths lead through others.
  const found = paths.map((path) => {
    const steps = path.replace('_static', '').split('.');
    const name = steps.pop()!;
    const owner = steps.reduce<Owner>((from, step) => (others[step] ?? from?.[step]) as Owner, page);
    return { name, places: path.endsWith('_static') ? [owner] : [owner, owner?.prototype] };
  });
  for (const { name, places } of found) {
    for (const place of places) if (place) Reflect.deleteProperty(place, name);
  }
}

/** Opens a simulated phone whose pages only have the features of the oldest supported browsers. */
export async function oldPhone(browser: Browser): Promise<BrowserContext> {
  const context = await browser.newContext({
    viewport: { width: 375, height: 667 },
    deviceScaleFactor: 1,
    hasTouch: true,
    isMobile: true,
  });
  context.setDefaultTimeout(TIMEOUT_MS);
  await context.addInitScript(forget, LACKING);
  return context;
}
