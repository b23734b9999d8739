import { Digits } from '../engine/digits.ts';
import { Label } from '../engine/label.ts';
import type { Node, Point } from '../engine/node.ts';
import { Main } from '../singletons.ts';
import { Button } from '../ui/button.ts';
import { GameWindow } from '../ui/gameWindow.ts';

/** A rectangle on the screen. `x` and `y` are its centre. */
export interface Area extends Point {
  width: number;
  height: number;
}

/** Returns the area of a node without its own scale, because buttons shrink when pressed and grow when highlighted. */
export function areaOf(node: Node): Area {
  const { width, height, anchorX, anchorY } = node;
  return { ...node.toWorld({ x: (0.5 - anchorX) * width, y: (0.5 - anchorY) * height }), width, height };
}

export const contains = ({ x, y, width, height }: Area, at: Point, pad = 0): boolean =>
  Math.abs(at.x - x) <= width / 2 + pad && Math.abs(at.y - y) <= height / 2 + pad;

export const overlap = (a: Area, b: Area): boolean =>
  Math.abs(a.x - b.x) < (a.width + b.width) / 2 && Math.abs(a.y - b.y) < (a.height + b.height) / 2;

function textsIn(node: Node): Area[] {
  if (!node.live) return [];
  if (node instanceof Label || node instanceof Digits || node instanceof Button) return [areaOf(node)];
  const texts = node.children.flatMap(textsIn);
  return node.clips ? texts.filter((text) => contains(areaOf(node), text)) : texts;
}

/** Returns the areas of all texts, and of buttons with texts: in the front window, or else on the page. */
export function textsInFront(): Area[] {
  const front = Main.node.find('windows')!.children.findLast((node) => node instanceof GameWindow);
  return textsIn(front ?? Main.node.find('pages')!);
}
