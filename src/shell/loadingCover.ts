import { eachTick } from '../engine/component.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import type { Stage } from '../engine/stage.ts';
import { TEXT } from '../ui/style.ts';

/** Covers the game while it comes up: the portal turns before the sky. */
export function loadingCover(stage: Stage): Node {
  const cover = new Node('loadingNode');
  cover.order = 100;
  const sky = cover.add(new Sprite('page/sky'));
  sky.width = stage.root.width + 4;
  sky.height = stage.root.height + 4;
  sky.touch = {};
  const portal = cover.add(new Sprite('portal'));
  portal.y = 40;
  cover.add(new Label('正在进入战场', TEXT.button)).y = -80;
  eachTick(portal, () => (portal.angle -= 3));
  return cover;
}
