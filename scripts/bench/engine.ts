import { Container, Sprite as PixiSprite, Rectangle, Texture } from 'pixi.js';
import { frameOf } from '../../src/engine/atlas.ts';
import { loadBundle } from '../../src/engine/bundles.ts';
import { eachTick } from '../../src/engine/component.ts';
import { Digits } from '../../src/engine/digits.ts';
import { display } from '../../src/engine/display.ts';
import { Node } from '../../src/engine/node.ts';
import { Screen } from '../../src/engine/screen.ts';
import { Sprite } from '../../src/engine/sprite.ts';
import { tween } from '../../src/engine/tween.ts';

/**
 * Measures what the engine layer costs on top of PixiJS: 600 moving sprites, 100 changing numbers and 50 tweens,
 * compared with the same sprites and digits moved directly. Both take turns within one run, because timings vary.
 */

const SPRITES = 600;
const NUMBERS = 100;
const TWEENS = 50;
const ROUNDS = 60;
const WARM_UP = 10;
const FRAMES = 8;
/** Time limit in ms. A busy machine measures fewer rounds. */
const MAX_MS = 15_000;
const PICTURE = 'monster/00';

const placeX = (i: number, time: number): number => 340 * Math.sin(i * 0.37 + time * 0.01);
const placeY = (i: number, time: number): number => 600 * Math.cos(i * 0.73 + time * 0.013);

function engineScene(): { root: Node; tick(time: number): void } {
  const root = new Node();
  const sprites = Array.from({ length: SPRITES }, () => root.add(new Sprite(PICTURE)));
  const numbers = Array.from({ length: NUMBERS }, () =>
    root.add(new Digits(0, { size: 24, colour: '#fff', stroke: '#231F45' })),
  );
  for (let i = 0; i < NUMBERS; i++) numbers[i].place((i % 10) * 70 - 315, Math.floor(i / 10) * 60 - 270);
  for (const sprite of sprites.slice(0, TWEENS)) {
    tween(sprite).to(0.5, { scale: 1.2 }, 'quadOut').to(0.5, { scale: 1 }, 'quadIn').repeat().start();
  }
  let time = 0;
  eachTick(root, () => {
    for (let i = 0; i < SPRITES; i++) sprites[i].place(placeX(i, time), placeY(i, time));
    for (let i = 0; i < NUMBERS; i++) numbers[i].text = 1000 + ((time * 7 + i * 13) % 9000);
  });
  return {
    root,
    tick(now) {
      time = now;
    },
  };
}

function pixiScene(): { root: Container; tick(time: number): void } {
  const texture = display!.texture(frameOf(PICTURE)!);
  const root = new Container();
  const sprites = Array.from({ length: SPRITES }, () => {
    const sprite = new PixiSprite(texture);
    sprite.anchor.set(0.5);
    return root.addChild(sprite);
  });
  const glyphs = Array.from(
    { length: 10 },
    (_, i) => new Texture({ source: texture.source, frame: new Rectangle(i * 20, 0, 20, 30) }),
  );
  const numbers = Array.from({ length: NUMBERS }, (_, i) => {
    const holder = root.addChild(new Container());
    holder.position.set((i % 10) * 70 - 315, Math.floor(i / 10) * 60 - 270);
    return Array.from({ length: 4 }, (_, at) => {
      const glyph = holder.addChild(new PixiSprite(glyphs[0]));
      glyph.x = at * 14;
      return glyph;
    });
  });
  return {
    root,
    tick(time) {
      for (let i = 0; i < SPRITES; i++) sprites[i].position.set(placeX(i, time), -placeY(i, time));
      numbers.forEach((number, i) => {
        let value = 1000 + ((time * 7 + i * 13) % 9000);
        for (let at = 3; at >= 0; at--) {
          number[at].texture = glyphs[value % 10];
          value = Math.floor(value / 10);
        }
      });
    },
  };
}

const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1];

async function run(): Promise<{ layer: number; pixi: number; ratio: number }> {
  const screen = await Screen.open(document.querySelector('canvas')!);
  await (await loadBundle('game', '/bundles/game/')).loadLatePages?.();
  const { renderer } = screen.display;
  const ours = engineScene();
  screen.stage.play(ours.root);
  const theirs = pixiScene();
  theirs.root.position.set(375, 667);
  const layer: number[] = [];
  const pixi: number[] = [];
  let time = 0;
  const until = performance.now() + MAX_MS;
  // Browser timers are imprecise, so several frames are measured together.
  const block = (frame: () => void): number => {
    const from = performance.now();
    for (let i = 0; i < FRAMES; i++) {
      time++;
      frame();
    }
    return (performance.now() - from) / FRAMES;
  };
  for (let round = 0; round < ROUNDS && (layer.length === 0 || performance.now() < until); round++) {
    const ourTime = block(() => {
      ours.tick(time);
      screen.stage.tick();
      screen.draw();
    });
    await new Promise(requestAnimationFrame);
    const theirTime = block(() => {
      theirs.tick(time);
      renderer.render(theirs.root);
    });
    await new Promise(requestAnimationFrame);
    if (round < WARM_UP) continue;
    layer.push(ourTime);
    pixi.push(theirTime);
  }
  const result = { layer: median(layer), pixi: median(pixi) };
  return { ...result, ratio: result.layer / result.pixi };
}

Object.assign(globalThis, { result: run() });
