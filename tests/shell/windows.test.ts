import { expect, it, vi } from 'vitest';
import { resManager } from '../../src/core/resManager.ts';
import { Node } from '../../src/engine/node.ts';
import { ScrollList } from '../../src/engine/scroll.ts';
import { lazyWindows } from '../../src/shell/windows/lazyWindows.ts';
import { Button } from '../../src/ui/button.ts';
import { FullScreenWindow } from '../../src/ui/fullScreenWindow.ts';
import type { GameWindow } from '../../src/ui/gameWindow.ts';
import { Popup } from '../../src/ui/popup.ts';
import { WINDOWS } from '../../src/windows.ts';
import { startGame } from '../startGame.ts';

/** Starts a game in which the windows "sign" (queued) and "pvpWindow" (full screen) are empty, and collects them. */
function begin() {
  const made: GameWindow[] = [];
  const keep = <W extends GameWindow>(window: W): W => {
    made.push(window);
    return window;
  };
  vi.spyOn(WINDOWS.sign, 'make').mockImplementation(() => keep(new Popup({ width: 400, height: 300 })));
  vi.spyOn(WINDOWS.pvpWindow, 'make').mockImplementation(() =>
    keep(new FullScreenWindow(new Node('pvpWindow'), () => {})),
  );
  Object.assign(WINDOWS.sign, { single: undefined });
  Object.assign(WINDOWS.pvpWindow, { battlePageOnly: undefined, fullScreen: true });
  const world = startGame();
  world.seconds(1.5);
  const closeBy = (how: (window: Popup) => void) => {
    how(made.at(-1) as Popup);
    world.seconds(1.5);
  };
  return Object.assign(world, { made, closeBy });
}

it('queued windows open one after the other, no matter how each is closed', () => {
  const { Main, game, made, closeBy, seconds, tap } = begin();
  for (let i = 0; i < 4; i++) Main.open('sign');
  seconds(1);
  expect(made).toHaveLength(1);
  closeBy((popup) => tap(popup.cross));
  expect(made).toHaveLength(2);
  closeBy(() => Main.hidePop(true));
  expect(made).toHaveLength(3);
  closeBy((popup) => popup.close());
  expect(made).toHaveLength(4);
  closeBy((popup) => tap(popup.cross));
  expect([Main.covered, Main.popTarget, game.sign, made.every((window) => window.destroyed)]).toEqual([
    false,
    undefined,
    undefined,
    true,
  ]);
});

it('a window ignores taps while it opens or closes', () => {
  const { Main, made, frames, seconds, tap } = begin();
  Main.open('sign');
  const { cross } = made[0] as Popup;
  frames(14);
  tap(cross);
  seconds(1);
  expect(Main.covered).toBe(true);
  tap(cross);
  seconds(1);
  expect(Main.covered).toBe(false);
});

it('queued windows wait on other pages and below other windows', () => {
  const { Main, bottom, made, seconds } = begin();
  bottom.btnEvent(undefined, 1);
  seconds(1);
  Main.open('sign');
  seconds(1);
  expect([made.length, Main.isHavePop('sign')]).toEqual([0, true]);
  bottom.btnEvent(undefined, 2);
  Main.open('pvpWindow');
  seconds(1);
  expect([made.length, Main.hidden]).toEqual([1, true]);
  made[0].close();
  seconds(1);
  expect([made.length, Main.hidden]).toEqual([2, false]);
});

it('the page is drawn until a full-screen window has opened completely, and again as soon as it closes', () => {
  const { Main, made, frames } = begin();
  const shown: boolean[] = [];
  const look = (count: number) => {
    frames(count);
    shown.push(!Main.hidden);
  };
  Main.open('pvpWindow');
  look(8);
  look(20);
  made[0].close();
  look(2);
  look(20);
  expect(shown).toEqual([true, false, true, true]);
});

it('several taps open a window only once, and it opens without pictures if they cannot be loaded', () => {
  const { Main, bottom, made, frames, seconds, tap } = begin();
  let answer = () => {};
  const kind = Object.assign(WINDOWS.pvpWindow, { bundles: ['nowhere'] });
  const load = vi.spyOn(resManager, 'loadRes').mockImplementation((_name, done) => {
    answer = () => done!();
  });
  Main.open('pvpWindow');
  Main.open('pvpWindow');
  frames(1);
  tap(bottom.node.find('store')!);
  expect([load.mock.calls.length, made.length, Main.covered, bottom.nowPage]).toEqual([1, 0, true, 2]);
  answer();
  seconds(0.5);
  expect([made.length, made[0].busy]).toEqual([1, false]);
  kind.bundles = [];
  load.mockRestore();
});

it('a window with slow code does not block the player, and opens once its code is there', async () => {
  const { Main, game, seconds } = begin();
  let finishLoading = (_: { pvpWindow: () => GameWindow }) => {};
  const kind = lazyWindows(() => new Promise<{ pvpWindow: () => GameWindow }>((done) => (finishLoading = done)))(
    'pvpWindow',
  );
  const { pvpWindow } = WINDOWS;
  const { code } = pvpWindow;
  vi.spyOn(pvpWindow, 'make').mockImplementation(kind.make);
  Object.assign(pvpWindow, { code: kind.code });
  const settle = () => new Promise((done) => setTimeout(done));
  Main.open('pvpWindow');
  seconds(4);
  expect(Main.covered).toBe(true);
  seconds(2);
  await settle();
  expect(Main.covered).toBe(false);
  finishLoading({ pvpWindow: () => new FullScreenWindow(new Node('pvpWindow'), () => {}) });
  await settle();
  Main.open('pvpWindow');
  expect(game.pvpWindow).toBeDefined();
  Object.assign(pvpWindow, { code });
});

it('a reload is offered if the code of a window fails again while the device is online', async () => {
  const { game, host, tips, seconds, tap } = begin();
  let fetched = 0;
  const kind = lazyWindows(async (): Promise<{ pvpWindow: () => GameWindow }> => {
    throw new Error(`503 ${++fetched}`);
  })('pvpWindow');
  for (const [online, questions] of [
    [true, false],
    [false, false],
    [true, true],
  ]) {
    host.online = online;
    await kind.code?.load();
    seconds(1);
    expect(game.yesOrNo !== undefined).toBe(questions);
  }
  expect([fetched, tips]).toEqual([3, Array(2).fill('网络状态异常，请检查网络')]);
  tap(game.yesOrNo!.find('yes')!);
  seconds(1);
  expect(host.restarts).toBe(1);
});

it('a question is only asked once, whether it is queued or open', () => {
  const { Main, bottom, seconds } = begin();
  const make = vi.spyOn(WINDOWS.yesOrNo, 'make');
  const question = { title: '提示', text: '?' };
  bottom.btnEvent(undefined, 1);
  Main.regPopFunc('yesOrNo', [question]);
  Main.regPopFunc('yesOrNo', [question]);
  seconds(1);
  bottom.btnEvent(undefined, 2);
  seconds(1);
  Main.open('yesOrNo', question);
  Main.hidePop();
  seconds(1);
  expect(make).toHaveBeenCalledTimes(1);
});

it('a window can be closed while it opens, and two fingers tap a button only once', () => {
  const { Main, made, frames, seconds, stage } = begin();
  Main.open('sign');
  frames(3);
  made[0].close();
  seconds(1);
  expect(Main.covered).toBe(false);

  Main.open('sign');
  seconds(1);
  const popup = made[1] as Popup;
  const button = popup.bg.add(new Button('买'));
  const bought = vi.fn(() => popup.close());
  button.tapped = bought;
  const { x, y } = button.toWorld();
  for (const finger of [0, 1]) stage.touches.start(finger, x, y);
  for (const finger of [0, 1]) stage.touches.end(finger);
  expect(bought).toHaveBeenCalledTimes(1);
});

it('the queue continues after a window has failed', () => {
  const { Main, made, seconds } = begin();
  vi.spyOn(WINDOWS.sign, 'make').mockImplementationOnce(() => {
    throw new Error('broken');
  });
  expect(() => Main.open('sign')).toThrow('broken');
  Main.open('sign');
  seconds(1);
  expect(made).toHaveLength(1);
});

it('a window that opens by itself ignores taps that were meant for the page', () => {
  const { Main, made, stage, frames, seconds } = begin();
  const { touches } = stage;
  /** Swipes over this distance to the close button, and returns whether the window is still open. */
  const staysOpen = (id: number, distance = 0) => {
    const { x, y } = (made[0] as Popup).cross.toWorld();
    touches.start(id, x - distance, y);
    touches.move(id, x, y);
    touches.end(id);
    seconds(0.5);
    return Main.covered;
  };
  // This finger is dragging a cannon while the window opens.
  touches.start(0, 0, -300);
  Main.open('sign');
  seconds(2);
  expect(staysOpen(1)).toBe(true);
  touches.end(0);
  frames(1);
  expect([staysOpen(0, 30), staysOpen(0, 10)]).toEqual([true, false]);
});

it('a list in such a window can be scrolled', () => {
  const { Main, made, stage, seconds } = begin();
  Main.open('sign');
  seconds(2);
  const rows = { width: 300, height: 200, rowHeight: 100, make: () => new Node(), fill() {} };
  const list = made[0].add(new ScrollList<number>(rows));
  list.items = [1, 2, 3, 4, 5, 6];
  stage.touches.start(0, 0, 0);
  for (const y of [30, 60, 200]) stage.touches.move(0, 0, y);
  expect(list.offset).toBe(200);
});
