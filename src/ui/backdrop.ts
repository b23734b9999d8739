import { visibleSkin } from '../core/skins.ts';
import { eachTick } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import type { Stage } from '../engine/stage.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** `height` is the distance from the upper edge as a share of the screen height, `speed` is in units per tick. */
const CLOUDS = [
  { picture: 'page/cloud1', height: 0.12, speed: 0.1, size: 1 },
  { picture: 'page/cloud2', height: 0.34, speed: 0.06, size: 0.8 },
  { picture: 'page/cloud1', height: 0.42, speed: 0.08, size: 0.62 },
];
/** Opacity of the clouds, from 0 to 255. */
const CLOUD_OPACITY = 200;
/** Duration of the cross-fade between two skins, in seconds. */
const FADE_SECONDS = 0.25;

/** A sky with light rays and drifting clouds. Each skin has its own pictures. */
export class Sky extends Node {
  readonly #sky = this.add(new Sprite());
  /** The previous sky, while it fades out. */
  readonly #previousSky = this.add(new Sprite());
  readonly #rays = this.add(new Sprite('page/rays'));
  readonly #clouds = CLOUDS.map(() => this.add(new Sprite()));
  readonly #cloudHeights: readonly number[];
  #skin = -1;

  /** `heights`: distance of each cloud from the upper edge, as a share of the screen height. */
  constructor(name: string, heights: readonly number[] = CLOUDS.map(({ height }) => height)) {
    super(name);
    this.#cloudHeights = heights;
    this.#previousSky.active = false;
    this.#clouds.forEach((cloud, index) => {
      cloud.x = (index - 1) * 340;
      cloud.opacity = CLOUD_OPACITY;
    });
    eachTick(this, () => this.#drift());
  }

  /** `middle` is the y position from which the light rays start. */
  fit(width: number, height: number, middle = height * 0.2): void {
    for (const sky of [this.#sky, this.#previousSky]) {
      sky.width = width + 4;
      sky.height = height + 4;
    }
    this.width = width;
    this.#rays.y = middle;
    // The rays fade out towards the edges of their picture, so make it wider than the screen.
    this.#rays.scale = Math.max(1, (1.2 * width) / this.#rays.width);
    for (const [index, cloud] of this.#clouds.entries()) cloud.y = height * (0.5 - this.#cloudHeights[index]);
  }

  /** Shows the pictures of a skin. The previous ones fade out. */
  wear(skin: number): void {
    if (skin === this.#skin) return;
    const first = this.#skin < 0;
    this.#skin = skin;
    this.#previousSky.picture = this.#sky.picture;
    this.#sky.picture = skin ? `page/sky-${skin}` : 'page/sky';
    this.#clouds.forEach((cloud, index) => {
      const { picture, size } = CLOUDS[index];
      cloud.picture = skin ? `page/drift-${skin}` : picture;
      cloud.scale = skin ? size : 1;
    });
    if (first) return;
    for (const part of [this.#previousSky, ...this.#clouds]) stopTweens(part);
    this.#previousSky.active = true;
    this.#previousSky.opacity = 255;
    tween(this.#previousSky).to(FADE_SECONDS, { opacity: 0 }).set({ active: false }).start();
    for (const cloud of this.#clouds) {
      cloud.opacity = 0;
      tween(cloud).to(FADE_SECONDS, { opacity: CLOUD_OPACITY }).start();
    }
  }

  #drift(): void {
    const edge = this.width / 2 + 160;
    for (let i = 0; i < CLOUDS.length; i++) {
      const cloud = this.#clouds[i];
      cloud.x = cloud.x > edge ? -edge : cloud.x + CLOUDS[i].speed;
    }
  }
}

/** Creates the sky behind all pages. It fills the screen and follows the background skin that the player has chosen. */
export function backdrop(stage: Stage): Node {
  const sky = new Sky('bgSp');
  const fitToScreen = () => sky.fit(stage.root.width, stage.root.height);
  fitToScreen();
  stage.onResize(sky, fitToScreen);
  sky.wear(visibleSkin('bg'));
  eachTick(sky, () => sky.wear(visibleSkin('bg')));
  return sky;
}
