import { expect, it, vi } from 'vitest';
import { resManager } from '../../src/core/resManager.ts';
import { useJson } from '../../src/engine/bundles.ts';
import { startGame } from '../startGame.ts';

it('answers at once when a bundle cannot be had, and asks for it until it has come', async () => {
  const { seconds } = startGame();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const fetched = vi.fn(async () => ({ pages: [], frames: {} }));
  for (let i = 0; i < 2; i++) fetched.mockRejectedValueOnce(new Error('lost'));
  useJson(fetched);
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

it('lets nobody wait twice for a bundle that is long in coming', async () => {
  const { seconds } = startGame();
  let come = (_: unknown) => {};
  useJson(() => new Promise((done) => (come = done)));
  const answers: unknown[] = [];
  const ask = () => resManager.loadRes('slow', (bundle) => answers.push(bundle?.name));
  ask();
  seconds(4);
  expect(answers).toEqual([]);
  seconds(2);
  ask();
  expect(answers).toEqual([undefined, undefined]);
  come({ pages: [], frames: {} });
  await new Promise((done) => setTimeout(done));
  ask();
  expect(answers).toEqual([undefined, undefined, 'slow']);
});

it('fetches from the content server all but what the start waits for', async () => {
  startGame({ settings: { contentServer: 'https://pictures.example/dudu' } });
  const asked: string[] = [];
  useJson(async (address) => {
    asked.push(address);
    return { pages: [], frames: {} };
  });
  for (const name of ['start', 'game', 'pets']) {
    delete resManager.bundles[name];
    await resManager.bundle(name);
  }
  expect(asked).toEqual([
    'bundles/start/start.json',
    'bundles/game/game.json',
    expect.stringMatching(/^https:\/\/pictures\.example\/dudu\/\w+\/pets\/pets\.json$/),
  ]);
});

it('has a bundle behind the name of every room', () => {
  startGame();
  const rooms = Object.entries(resManager).filter(([name]) => name.startsWith('loadRes_'));
  const missing = rooms.filter(([, load]) => {
    const answer = vi.fn();
    (load as (answer: () => void) => void)(answer);
    return !answer.mock.calls[0]?.[0];
  });
  expect([rooms.length, missing]).toEqual([9, []]);
});
