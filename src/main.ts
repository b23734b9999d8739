// Must come first: the other modules already use the polyfills while they load.
import './polyfills.ts';

import { readTime } from './core/now.ts';
import { resManager } from './core/resManager.ts';
import { outdated } from './engine/bundles.ts';
import { loadFonts, loadLateFonts } from './engine/fonts.ts';
import { Screen } from './engine/screen.ts';
import { host } from './host/index.ts';
import { registerServices } from './integrations.ts';
import { Download } from './startup/download.ts';
import { RetryNotice } from './startup/retryNotice.ts';
import { startServices } from './startup/services.ts';
import { createStartScene } from './startup/startScene.ts';

const canvas = document.querySelector('canvas')!;

/**
 * Longest wait for the server's time, in ms. It can be long, because the game is still being downloaded from the same
 * server.
 */
const TIME_TIMEOUT = 10_000;

const timeIsKnown = new Promise<void>((done) => readTime(done, TIME_TIMEOUT));

/**
 * Loads the game's code. The game must not start before the time is known, because its days and seasons depend on it.
 */
async function loadGameScene() {
  const { createGameScene } = await import('./gameScene.ts');
  await timeIsKnown;
  return createGameScene;
}

/** Loads a bundle, and retries until it succeeds. If an update has removed it from the server, the page is reloaded. */
async function loadBundle(name: string): Promise<void> {
  const notice = new RetryNotice();
  while (!(await resManager.bundle(name))) {
    notice.countFailure();
    if (outdated.has(name)) await host.reloadForUpdate();
    await new Promise((resolve) => setTimeout(resolve, 1000));
  }
  notice.end();
}

/** Opens the screen, or shows a message if the browser has no WebGL. */
async function openScreen(): Promise<Screen | undefined> {
  try {
    return await Screen.open(canvas);
  } catch (error) {
    console.warn('Could not open the screen', error);
    const message = document.createElement('p');
    message.textContent = '您的浏览器不支持 WebGL，无法显示游戏画面。请更新浏览器，或换一个再试。';
    document.body.replaceChildren(message);
    return undefined;
  }
}

async function start(): Promise<void> {
  const fonts = loadFonts('fonts/');
  // Start loading the game's code early. Errors are ignored here, because the code is requested again later.
  void loadGameScene().catch(() => {});
  const screen = await openScreen();
  if (!screen) return;
  const { stage } = screen;
  registerServices();
  startServices(stage);
  const skipsStartScene = import.meta.env.DEV && new URLSearchParams(location.search).get('scene') === 'game';
  // Download the game while the start scene still waits for its own pictures.
  const download = skipsStartScene ? undefined : new Download(loadGameScene);
  await Promise.all([fonts, loadBundle('start')]);
  if (import.meta.env.DEV) Object.assign(globalThis, { screen });
  if (download) {
    stage.play(createStartScene(stage, download));
  } else {
    await loadBundle('game');
    await Promise.all([resManager.bundles.game?.loadLatePages?.(), loadLateFonts('fonts/')]);
    const createGameScene = await loadGameScene();
    stage.play(createGameScene(stage));
  }
  screen.run();
  canvas.style.opacity = '1';
  performance.mark('start scene');
}

void start();
