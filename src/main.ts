// First of all: what follows already uses it.
import './oldPhones.ts';

import { readTime } from './core/now.ts';
import { resManager } from './core/resManager.ts';
import { outdated } from './engine/bundles.ts';
import { loadFonts, loadLateFonts } from './engine/fonts.ts';
import { Screen } from './engine/screen.ts';
import { host } from './host/index.ts';
import { openDoors } from './operator.ts';
import { Download } from './startup/download.ts';
import { startServices } from './startup/services.ts';
import { createStartScene } from './startup/startScene.ts';

const canvas = document.querySelector('canvas')!;

const timeIsKnown = new Promise<void>(readTime);

/** Loads the game. It must not begin before the time is known: its days and seasons depend on it. */
async function gameScene() {
  const { createGameScene } = await import('./gameScene.ts');
  await timeIsKnown;
  return createGameScene;
}

/** Without its pictures the game can only go on asking for them, and for the new page that comes with others. */
async function bundle(name: string): Promise<void> {
  while (!(await resManager.bundle(name))) {
    if (outdated.has(name)) await host.renew();
    await new Promise((again) => setTimeout(again, 1000));
  }
}

async function openScreen(): Promise<Screen | undefined> {
  try {
    return await Screen.open(canvas);
  } catch (error) {
    console.warn('no screen', error);
    const words = document.createElement('p');
    words.textContent = '您的浏览器不支持 WebGL，无法显示游戏画面。请更新浏览器，或换一个再试。';
    document.body.replaceChildren(words);
    return undefined;
  }
}

async function open(): Promise<void> {
  const fonts = loadFonts('fonts/');
  // Under way beside them; who needs it asks again.
  void gameScene().catch(() => {});
  const screen = await openScreen();
  if (!screen) return;
  const { stage } = screen;
  openDoors();
  startServices(stage);
  const isDirect = import.meta.env.DEV && new URLSearchParams(location.search).get('scene') === 'game';
  // The game unpacks while the first scene still waits for its own pictures.
  const download = isDirect ? undefined : new Download(gameScene);
  await Promise.all([fonts, bundle('start')]);
  if (import.meta.env.DEV) Object.assign(globalThis, { screen });
  if (!download) {
    await bundle('game');
    await Promise.all([resManager.bundles.game?.rest?.(), loadLateFonts('fonts/')]);
    stage.play((await gameScene())(stage));
  } else stage.play(createStartScene(stage, download));
  screen.run();
  canvas.style.opacity = '1';
  performance.mark('start scene');
}

void open();
