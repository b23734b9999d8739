import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { DESIGN, type Stage } from '../engine/stage.ts';
import { tween } from '../engine/tween.ts';
import { host } from '../host/index.ts';
import type { Download } from './download.ts';
import { Loading } from './loading.ts';
import { type Cannon, type Monster, Siege } from './siege.ts';
import { type StartParts, startLayout } from './startLayout.ts';

/** Distance between two stones of the wall. */
const WALL_STEP = 84;
/** Height above the lower edge at which the colours of the sky end, hidden behind the land. */
const SKY_END = 474;

/** Adapts the scene to the screen size. More height shows more sky, and more width shows more land and wall. */
function arrange(parts: StartParts, { width, height }: Node): void {
  const { sky, hanging, rays, land, wall, leftTower, rightTower, portal, logo } = parts;
  hanging.y = -height / 2 + host.system.bottomInset(height);
  const skyEnd = hanging.y + SKY_END;
  sky.width = width + 4;
  sky.height = height / 2 - skyEnd + 4;
  sky.y = (height / 2 + skyEnd) / 2;
  const highest = height / 2 - hanging.y - rays.y;
  rays.scale = (2 * Math.hypot(width / 2, Math.max(highest, 884))) / rays.width;
  land.width = Math.max(1100, width + 4);
  rightTower.x = Math.min(width / 2 - 60, 420);
  leftTower.x = -rightTower.x;
  // Stones are added alternately on the left and on the right of the middle one.
  const stonesPerSide = Math.ceil((width / WALL_STEP - 1) / 2);
  while (wall.children.length < 2 * stonesPerSide + 1) {
    const index = wall.children.length;
    const stone = wall.add(new Sprite('start/wall'));
    stone.place((index % 2 ? 1 : -1) * Math.ceil(index / 2) * WALL_STEP, DESIGN.height - 872 - stone.height / 2);
  }
  const top = height / 2 - host.system.topInset(height);
  logo.y = (top + hanging.y + portal.y) / 2;
}

function drift(clouds: Node, root: Node): void {
  clouds.children.forEach((cloud, index) => {
    const speed = 0.08 + 0.03 * index;
    eachTick(cloud, () => {
      const edge = root.width / 2 + 110;
      cloud.x = cloud.x > edge ? -edge : cloud.x + speed;
    });
  });
}

function twinkle(gleam: Node, wait: number): void {
  gleam.scale = 0;
  tween(gleam)
    .wait(wait)
    .to(0.3, { scale: 1.7, angle: 45 }, 'quadOut')
    .to(0.4, { scale: 0, angle: 100 }, 'quadIn')
    .wait(3.4 - wait)
    .set({ angle: 0 })
    .repeat()
    .start();
}

/** Creates the start scene: the palace is under attack while the game loads, and then the start button appears. */
export function createStartScene(stage: Stage, download: Download): Node {
  const { node, parts } = startLayout();
  const resize = () => arrange(parts, stage.root);
  resize();
  stage.onResize(node, resize);
  drift(parts.clouds, stage.root);
  twinkle(parts.gleam1, 0.8);
  twinkle(parts.gleam2, 2);
  tween(parts.portal).by(6, { angle: -360 }).repeat().start();
  tween(parts.rays).by(90, { angle: -360 }).repeat().start();
  const { cannons, monsters, shots } = parts;
  node.addComponent(new Siege(cannons.children as Cannon[], monsters.children as Monster[], shots));
  node.addComponent(new Loading(parts, stage, download));
  return node;
}
