import { expect, it } from 'vitest';
import type { LeftMenu, MenuEntry } from '../../src/battlePage/game/leftMenu.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { CHALLENGES } from '../../src/data/challenge.ts';
import type { Node } from '../../src/engine/node.ts';
import { Capsule } from '../../src/ui/capsule.ts';
import { startGame } from '../startGame.ts';

function begin(bestStage = 120) {
  const world = startGame({ save: { userData: { bestStage, stage: bestStage, todyShared: true } } });
  world.seconds(2);
  const menu = world.Main.node.find('leftMenu') as LeftMenu;
  const enter = (entry: string) => {
    menu.slideOut();
    world.seconds(0.5);
    world.tap(menu.find(entry)!);
    world.seconds(0.5);
  };
  return Object.assign(world, { menu, enter });
}

it('an entry of the menu opens its window and closes the menu', () => {
  const { enter, menu, game } = begin();
  enter('share');
  expect([menu.isOut, game.shareNode?.live]).toEqual([false, true]);
});

it("the Fun Challenge can't be opened during rainbow time, and no window in the formation editor", () => {
  const { enter, menu, game, bottom, tips, seconds } = begin();
  bottom.startRainbowTIme();
  enter('tiaozhan');
  expect([tips.at(-1), menu.isOut]).toEqual(['请先等待彩虹时刻结束', true]);
  game.editing = true;
  enter('share');
  seconds(1);
  expect(game.shareNode).toBeUndefined();
});

it('the Fun Challenge shows the number of the next puzzle, as long as there is one', () => {
  const { menu, PlayerInfo, seconds } = begin();
  menu.slideOut();
  const notes = [3, 4, CHALLENGES.length].map((solved) => {
    PlayerInfo.userData.tiaozhan.stage = encodeNum(solved);
    PlayerInfo.saveUserData('userData');
    seconds(0.1);
    const note = menu.buttons.tiaozhan.children.find((part) => part instanceof Capsule)!;
    return note.active && note.text;
  });
  expect(notes).toEqual(['4关', '5关', false]);
});

it.each([3, 60, 120, 240])('at stage %i the menu button has a red dot exactly if a visible entry has one', (stage) => {
  const { menu, game, seconds } = begin(stage);
  menu.slideOut();
  seconds(0.5);
  const hasRedDot = (button: Node) => button.live && button.find('redPoint')?.active === true;
  const entries = Object.values(menu.buttons).filter(({ name }) => menu.repeatsRedDot(name as MenuEntry));
  const menuHasRedDot = hasRedDot(game.node.find('menuBtn')!);
  expect(menuHasRedDot).toBe(entries.some(hasRedDot));
  if (stage > 100) expect(menuHasRedDot).toBe(true);
});
