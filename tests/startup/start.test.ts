/*
 * Plays through the start scene, from the first percent to the running game. The bundle request is
 * replaced by promises that a test settles by hand, while frames and seconds advance the game
 * time. A test usually answers a request, calls settle so that the promises and then the scene
 * react, and taps a button. Kits and services are replaced before the scene is created, and the
 * defaults return after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { resManager } from '../../src/core/resManager.ts';
import type { Bundle } from '../../src/engine/bundles.ts';
import type { Label } from '../../src/engine/label.ts';
import { defaultKit, useKit } from '../../src/host/kit.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import { PlayerInfo } from '../../src/singletons.ts';
import { Download } from '../../src/startup/download.ts';
import { type StartOptions, startGame } from '../startGame.ts';

// Kit and services are shared by the whole module, so a replacement would otherwise leak into the
// next test.
afterEach(() => {
  useKit();
  useServices();
  vi.restoreAllMocks();
});

/** Starts with the start scene and a network whose answers are controlled by the test. */
function begin(save: StartOptions['save'] = {}, settings: StartOptions['settings'] = {}) {
  const requests: { progress: (share: number) => void; answer: (bundle?: Bundle) => void }[] = [];
  // Replaced before the game starts, because the start scene requests the bundle at once. Each
  // request waits in the list until the test answers it.
  vi.spyOn(resManager, 'bundle').mockImplementation(
    (_name, progress = () => {}) => new Promise((answer) => requests.push({ progress, answer })),
  );
  const world = startGame({ scene: 'start', save, settings });
  const part = (name: string) => world.stage.root.find(name)!;
  const percent = () => (part('percent') as Label).text;
  /** Waits until the answers have taken effect. */
  const settle = async () => {
    // A timer runs after all promise callbacks that are already queued. Only then can a frame show
    // their effect.
    await new Promise((done) => setTimeout(done));
    world.frames(1);
  };
  return { ...world, requests, part, percent, settle };
}

it('shows the progress in whole percent, and then the start button', async () => {
  const { requests, part, percent, settle, frames, seconds, tap, stage } = begin();
  const shown: string[] = [];
  const read = () => shown.push(percent());
  read();
  frames(6);
  read();
  seconds(5);
  read();
  // The bar has reached 25% without any progress from the network. From there the values fit 25 +
  // 75 × share, rounded down: 0.2 gives 40 and 0.57 gives 67. The share 0.4 would give 55, but the
  // bar does not go back from 62.
  for (const share of [0.2, 0.5, 0.4, 0.57]) {
    requests[0]!.progress(share);
    frames(1);
    read();
  }
  seconds(1);
  read();
  expect(shown).toEqual(['1%', '3%', '25%', '40%', '62%', '62%', '67%', '67%']);
  expect(part('startBtn').active).toBe(false);

  requests[0]!.answer({ name: 'game', data: {} });
  await settle();
  expect(part('progress').active).toBe(false);
  seconds(0.5);
  tap(part('startBtn'));
  expect(stage.scene?.name).toBe('game');
});

it('requests the game again every second until it arrives, and tells the player after three failures', async () => {
  const { host, requests, part, settle, seconds } = begin();
  for (const times of [1, 2, 3]) {
    expect([requests.length, host.notice]).toEqual([times, undefined]);
    // An answer without a bundle counts as a failure. The next request is still missing after 0.9
    // seconds and is there after 1.1.
    requests.at(-1)!.answer();
    await settle();
    seconds(0.9);
    expect(requests).toHaveLength(times);
    seconds(0.2);
  }
  // This is the third failure. The loop has checked that there was no notice after the first and
  // second.
  expect(host.notice).toContain('正在重试');
  requests.at(-1)!.answer({ name: 'game', data: {} });
  await settle();
  expect([part('startBtn').active, host.notice]).toEqual([true, undefined]);
});

it('reloads the page if only the code keeps failing', async () => {
  const { host, seconds, settle } = begin();
  // From now on the bundle arrives at once, so the second download can only fail because of its
  // code. The request of the scene itself stays unanswered.
  vi.spyOn(resManager, 'bundle').mockResolvedValue({ name: 'game', data: {} });
  new Download(() => Promise.reject(new Error('503')));
  const reloads: number[] = [];
  for (let i = 0; i < 3; i++) {
    await settle();
    reloads.push(host.reloads);
    seconds(1.1);
  }
  // The count is read after each settle: there is no reload after the first failure, then one more
  // per round.
  expect(reloads).toEqual([0, 1, 2]);
});

it.each([true, false])('a tap makes a sound if effects are on: %s', async (b_effect) => {
  const { requests, part, settle, seconds, tap, audio } = begin({ gameSet: { b_effect } });
  requests[0]!.answer({ name: 'game', data: {} });
  await settle();
  seconds(0.5);
  tap(part('startBtn'));
  expect(audio.effects.btn).toBe(b_effect ? 1 : undefined);
});

it('opens a legal text as soon as its pictures are loaded, and only one after several taps', async () => {
  const { requests, part, settle, seconds, tap, stage } = begin();
  tap(part('privacy'));
  tap(part('agreement'));
  // Both taps came while the pictures were loading, so all open requests are answered together. A
  // second text would still show its close button after the first is closed.
  for (const { answer } of requests) answer({ name: 'game', data: {} });
  await settle();
  seconds(0.5);
  tap(part('close'));
  seconds(0.5);
  expect(stage.root.find('close')).toBeUndefined();
});

it('promises a gift for the shortcut only if the kit has one, and otherwise explains the home screen of this device', () => {
  const offer = () => {
    const { host, part, tap } = begin();
    const mentionsNewGame = (ios: boolean) => {
      // The same host switches between the devices, so the explanation has to be chosen at the
      // time of the tap.
      Object.assign(host.system, { ios });
      tap(part('shortCut'));
      return host.toasts.at(-1)?.includes('新的游戏');
    };
    return [(part('shortCutLb') as Label).text, mentionsNewGame(false), mentionsNewGame(true)];
  };
  expect(offer()).toEqual(['放到桌面', false, true]);
  useKit({ ...defaultKit, shortCut() {}, isShortCutGift: () => true });
  // Undefined means that no toast was shown, as the kit handles the shortcut itself.
  expect(offer()).toEqual(['入口有礼', undefined, undefined]);
});

// The columns are the seconds until the answer, the answered id and the id the player ends up
// with. The saved id 4321 remains if there is no answer or if it is not a number.
it.each([
  ['before the game is loaded', 0, 77, 77],
  ['late', 5, 77, 77],
  ['never', 99, 0, 4321],
  ['with nonsense', 0, '77; --', 4321],
])('the game can start although the account service answers %s', async (_, after, openId, expected) => {
  let answer = (_openId?: number) => {};
  useServices({
    ...defaultServices,
    login(callback) {
      answer = callback;
    },
  });
  const save = { userData: { openId: 4321 } };
  const { requests, part, percent, settle, seconds, tap, stage } = begin(save, { test: false });
  // Works only because the service has been asked during the start. Until then, answer does
  // nothing.
  if (after === 0) answer(openId as number);
  requests[0]!.answer({ name: 'game', data: {} });
  await settle();
  if (after === 0) tap(part('startBtn'));
  else {
    expect([percent(), part('startBtn').active]).toEqual(['账号登录中', false]);
    seconds(1);
    expect(percent()).toBe('账号登录中');
    // For 5, this makes 5 seconds before the answer comes. For 99, it stops at 10 seconds in
    // total, and the game has to start without an answer.
    seconds(Math.min(after, 10) - 1);
    if (after < 10) answer(openId as number);
  }
  expect(stage.scene?.name).toBe('game');
  seconds(2);
  // An import is a live binding, so this reads the player of the current game.
  expect(PlayerInfo.userData.openId).toBe(expected);
});

it('before the player has accepted the legal texts of a kit, the game does not start and requests no account', async () => {
  const showText = vi.fn();
  const login = vi.fn<typeof defaultServices.login>((answer) => answer(5));
  useKit({ ...defaultKit, isStartYszc: () => true, showQXTxtNode: showText });
  useServices({ ...defaultServices, login });
  const { requests, part, settle, seconds, tap, stage } = begin({}, { test: false });
  requests[0]!.answer({ name: 'game', data: {} });
  await settle();
  for (const name of ['chooseAgreement', 'choosePrivacy', 'decline', 'startBtn']) {
    seconds(0.5);
    tap(part(name));
  }
  seconds(0.5);
  // The two choices open the texts 1 and 0. Declining and the start button lead nowhere, and no
  // login has been requested.
  expect([showText.mock.calls, login.mock.calls, stage.scene?.name]).toEqual([[[1], [0]], [], 'start']);
  tap(part('agree'));
  seconds(0.5);
  expect([PlayerInfo.openId, stage.scene?.name]).toEqual([5, 'game']);
});
