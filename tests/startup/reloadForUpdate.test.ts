import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { expect, it } from 'vitest';

const MINUTE = 60_000;
const script = readFileSync('public/reloadForUpdate.js', 'utf8');

/** Creates a page that has run the script. Its network and storage are controlled by the test. */
function openPage({
  answer = async (_page: string, _how: RequestInit) => new Response(),
  note = (_key: string, _text: string) => {},
} = {}) {
  const notes = new Map<string, string>();
  const page = {
    now: 1e12,
    reloads: 0,
    reloadForUpdate: async () => {},
    Date: { now: () => page.now },
    fetch: answer,
    AbortController,
    setTimeout: (act: () => void) => setTimeout(act),
    location: { href: 'https://game.example/', reload: () => page.reloads++ },
    localStorage: {
      getItem: (key: string) => notes.get(key) ?? null,
      setItem(key: string, text: string) {
        note(key, text);
        notes.set(key, text);
      },
    },
    addEventListener() {},
  };
  runInNewContext(script, Object.assign(page, { window: page }));
  return page;
}

it('reloads the page at most once a minute', async () => {
  const page = openPage();
  const reloads: number[] = [];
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
const silence = (_: string, { signal }: RequestInit) =>
  new Promise<Response>((_, tired) => signal!.addEventListener('abort', tired));
it.each([
  ['without a connection', { answer: async () => fail() }],
  ['after a while without an answer', { answer: silence }],
  ['while the server has no page', { answer: async () => new Response('', { status: 503 }) }],
  ['where nothing can be noted', { note: fail }],
])('does not reload %s', async (_, world) => {
  const page = openPage(world);
  await page.reloadForUpdate();
  expect(page.reloads).toBe(0);
});
