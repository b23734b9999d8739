/*
 * Checks where bundles are requested from and what a caller gets when they are late or lost.
 * `useJsonReader` replaces the network, so each test decides whether a request succeeds, fails or
 * stays open. Game time passes only through `seconds`, while promises need a real turn of the
 * event loop, so tests that retry alternate between the two.
 */
import { expect, it, vi } from 'vitest';
import { resManager } from '../../src/core/resManager.ts';
import { useJsonReader } from '../../src/engine/bundles.ts';
import { contentVersion } from '../../src/engine/contentVersion.ts';
import { startGame } from '../startGame.ts';

it('a failed bundle is answered at once and requested again until it arrives', async () => {
  const { seconds } = startGame();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const fetched = vi.fn(async () => ({ pages: [], frames: {} }));
  // The first two requests fail and the third succeeds. Four rounds of waiting follow, so a count
  // of exactly 3 also shows that requests end once the bundle has arrived.
  for (let i = 0; i < 2; i++) fetched.mockRejectedValueOnce(new Error('lost'));
  useJsonReader(fetched);
  const answer = vi.fn();
  const settle = () => new Promise((done) => setTimeout(done));

  resManager.loadRes('late', answer);
  await settle();
  expect(answer.mock.calls).toEqual([[undefined]]);
  for (let i = 0; i < 4; i++) {
    seconds(3);
    await settle();
  }
  expect([fetched.mock.calls.length, resManager.bundles.late?.name]).toEqual([3, 'late']);
});

it('only the first request waits for a slow bundle', async () => {
  const { seconds } = startGame();
  let respond = (_: unknown) => {};
  useJsonReader(() => new Promise((done) => (respond = done)));
  const answers: unknown[] = [];
  const load = () => resManager.loadRes('slow', (bundle) => answers.push(bundle?.name));
  // The first request is still open after 4 seconds and is answered with undefined by the sixth.
  // The second call gets undefined at once instead of waiting again. Once the bundle has arrived,
  // the third call gets it.
  load();
  seconds(4);
  expect(answers).toEqual([]);
  seconds(2);
  load();
  expect(answers).toEqual([undefined, undefined]);
  respond({ pages: [], frames: {} });
  await new Promise((done) => setTimeout(done));
  load();
  expect(answers).toEqual([undefined, undefined, 'slow']);
});

it('the content server provides all bundles except those that the start needs', async () => {
  startGame({ settings: { contentServer: 'https://pictures.example/dudu' } });
  const requested: string[] = [];
  useJsonReader(async (address) => {
    requested.push(address);
    return { pages: [], frames: {} };
  });
  for (const name of ['start', 'game', 'pets']) {
    // A bundle that is already loaded would be returned without a request, so it is removed first.
    delete resManager.bundles[name];
    await resManager.bundle(name);
  }
  expect(requested).toEqual([
    'bundles/start/start.json',
    'bundles/game/game.json',
    expect.stringMatching(/^https:\/\/pictures\.example\/dudu\/\w+\/pets\/pets\.json$/),
  ]);
});

// The page's release is used only if it has a number for this bundle and a name that can't lead to
// another folder. Otherwise the first request already goes to the build's own release.
it.each([
  [{ name: 'r7', pets: 3 }, ['r7/pets/pets.json?3', 'own/pets/pets.json']],
  [{ name: 'r7' }, ['own/pets/pets.json']],
  [{ name: '../r7', pets: 3 }, ['own/pets/pets.json']],
  ['nonsense', ['own/pets/pets.json']],
])(
  "the release that the page asks for is tried before the build's own one: %o",
  async (gameVesionConfig, addresses) => {
    startGame({ settings: { contentServer: 'https://pictures.example' } });
    vi.stubGlobal('gameVesionConfig', gameVesionConfig);
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const requested: string[] = [];
    useJsonReader(async (address, _cache, version) => {
      // The build's version is replaced by a fixed word, so the expected addresses don't change
      // with the content. Requests with a version number fail, which forces the second attempt.
      requested.push(address.replace(contentVersion, 'own') + (version ? `?${version}` : ''));
      if (version) throw new Error('lost');
      return { pages: [], frames: {} };
    });
    delete resManager.bundles.pets;
    expect((await resManager.bundle('pets'))?.name).toBe('pets');
    vi.unstubAllGlobals();
    expect(requested).toEqual(addresses.map((address) => `https://pictures.example/${address}`));
  },
);

it('every load function has a bundle', () => {
  startGame();
  const loaders = Object.entries(resManager).filter(([name]) => name.startsWith('loadRes_'));
  const missing = loaders.filter(([, load]) => {
    const answer = vi.fn();
    (load as (answer: () => void) => void)(answer);
    // The answer is looked up right after the call, so a bundle has to be there already and not
    // arrive later.
    return !answer.mock.calls[0]?.[0];
  });
  // The count keeps the test from passing with an empty list if the functions get another prefix.
  expect([loaders.length, missing]).toEqual([9, []]);
});
