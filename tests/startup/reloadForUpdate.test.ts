/*
 * Runs the reload script in an isolated context, where one fake page object serves as window,
 * clock, network and storage. The tests move the clock or make the network or storage fail, then
 * count the calls of location.reload.
 */
import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { expect, it } from 'vitest';

const MINUTE = 60_000;
const script = readFileSync('public/reloadForUpdate.js', 'utf8');

/** Creates a page that has run the script. Its network and storage are controlled by the test. */
function openPage({
  answer = async (_page: string, _how: RequestInit) => new Response(),
  beforeWrite = () => {},
} = {}) {
  const storage = new Map<string, string>();
  const page = {
    now: 1e12,
    reloads: 0,
    reloadForUpdate: async () => {},
    Date: { now: () => page.now },
    fetch: answer,
    AbortController,
    // The delay is dropped, so a timeout of the script fires at once and the test with a silent
    // server does not have to wait for it.
    setTimeout: (act: () => void) => setTimeout(act),
    location: { href: 'https://game.example/', reload: () => page.reloads++ },
    localStorage: {
      getItem: (key: string) => storage.get(key) ?? null,
      setItem(key: string, text: string) {
        beforeWrite();
        storage.set(key, text);
      },
    },
    addEventListener() {},
  };
  // The page is its own window, so what the script sets on window can be called on the returned
  // page.
  runInNewContext(script, Object.assign(page, { window: page }));
  return page;
}

it('reloads the page at most once a minute', async () => {
  const page = openPage();
  const reloads: number[] = [];
  // These calls come 0, 0, 59999, 60000 and 60001 ms after the start. The fourth reloads again, as
  // a full minute has passed since the first.
  for (const wait of [0, 0, MINUTE - 1, 1, 1]) {
    page.now += wait;
    await page.reloadForUpdate();
    reloads.push(page.reloads);
  }
  expect(reloads).toEqual([1, 1, 1, 2, 2]);
});

const fail = () => {
  throw new Error('refused');
};
const noAnswer = (_: string, { signal }: RequestInit) =>
  new Promise<Response>((_, reject) => signal!.addEventListener('abort', reject));
it.each([
  ['without a connection', { answer: async () => fail() }],
  ['if the server does not answer', { answer: noAnswer }],
  ['while the server answers with an error', { answer: async () => new Response('', { status: 503 }) }],
  ['if the storage is not available', { beforeWrite: fail }],
])('does not reload %s', async (_, options) => {
  const page = openPage(options);
  await page.reloadForUpdate();
  expect(page.reloads).toBe(0);
});
