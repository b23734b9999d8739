import { PAGE } from '../src/data/pages.ts';
import type { Label } from '../src/engine/label.ts';
import type { Point } from '../src/engine/node.ts';
import { GameWindow } from '../src/ui/gameWindow.ts';
import type { startGame } from './startGame.ts';

type World = ReturnType<typeof startGame>;

/** Watches the tutorial's hand. If it shows a drag, it jumps back to the start each time, and `from` is that start. */
function watchHand({ frames }: World, hand: Point): { at: Point; from?: Point } {
  let at = { x: hand.x, y: hand.y };
  for (let i = 0; i < 110; i++) {
    frames(1);
    const { x, y } = hand;
    if (Math.hypot(x - at.x, y - at.y) > 60) return { at, from: { x, y } };
    at = { x, y };
  }
  return { at };
}

/** Plays a tutorial to its end by reading the king's texts and touching what the hand shows. Returns the texts. */
export function playTutorial(world: World, maxSteps = 400): string[] {
  const { stage, frames, game } = world;
  const { node } = world.Guide!;
  const find = (name: string) => node.find(name)!;
  const lines: string[] = [];
  const read = (name: string) => {
    const text = (find(name) as Label).text.replace(/<.*?>/g, '');
    if (text && lines.at(-1) !== text) lines.push(text);
  };
  const touch = (from: Point, to = from) => {
    stage.touches.start(0, from.x, from.y);
    if (to !== from) {
      stage.touches.move(0, from.x, from.y + 30);
      frames(10);
      stage.touches.move(0, to.x, to.y);
      frames(2);
    }
    stage.touches.end(0);
  };
  for (let i = 0; i < maxSteps && node.active; i++) {
    const card = world.Main.node.find('researchPage')!.find('tips');
    const news = game.getNewPao?.find('btn');
    if (find('speech').active) {
      read('words');
      frames(55);
      touch({ x: 0, y: 0 });
    } else if (find('hand').active) {
      read('line');
      const { at, from } = watchHand(world, find('hand'));
      if (find('hand').active) touch(from ?? at, at);
    } else if (news) world.tap(news);
    else if (card?.active) {
      frames(55);
      touch({ x: 0, y: 0 });
    }
    frames(20);
  }
  return lines;
}

/** Closes all windows and returns to the battle page. */
export function goHome({ Main, bottom, seconds }: World): void {
  for (const window of [...Main.node.find('windows')!.children]) if (window instanceof GameWindow) window.close();
  seconds(1);
  if (Main.nowIndex !== PAGE.battle) bottom.btnEvent(undefined, PAGE.battle);
  seconds(1);
}
