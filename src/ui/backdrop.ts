import { eachTick } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import type { Stage } from '../engine/stage.ts';

/** The sky behind all pages; it fills any screen, and its clouds drift. */
export function backdrop(stage: Stage): Node {
  const node = new Node('bgSp');
  const sky = node.add(new Sprite('page/sky'));
  const rays = node.add(new Sprite('page/rays'));
  const clouds = [
    { picture: 'page/cloud1', height: 0.12, speed: 0.1 },
    { picture: 'page/cloud2', height: 0.34, speed: 0.06 },
    { picture: 'page/cloud1', height: 0.42, speed: 0.08 },
  ].map(({ picture, height, speed }, index) => {
    const cloud = node.add(new Sprite(picture));
    cloud.x = (index - 1) * 340;
    cloud.opacity = 200;
    return { cloud, height, speed };
  });
  const arrange = () => {
    const { width, height } = stage.root;
    sky.width = width + 4;
    sky.height = height + 4;
    rays.y = height * 0.2;
    // They fade out before their ends; on a wide screen that would show.
    rays.scale = Math.max(1, (1.2 * width) / rays.width);
    for (const { cloud, height: share } of clouds) cloud.y = height * (0.5 - share);
  };
  arrange();
  stage.onResize(node, arrange);
  eachTick(node, () => {
    const edge = stage.root.width / 2 + 160;
    for (const { cloud, speed } of clouds) cloud.x = cloud.x > edge ? -edge : cloud.x + speed;
  });
  return node;
}
