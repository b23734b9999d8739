import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import type { LuckyParts } from './luckyLayout.ts';

/** Rotation of the halo, normally and during ten draws, in degrees per tick. */
const SLOW_TURN = 0.1;
const FAST_TURN = 3;

const SHAKE = { times: 4, angle: 3, seconds: 0.4, squash: 0.94 };
/** Position where the prize comes out. */
const PRIZE_START = { x: 52, y: 70 };
/** Position where the prize bursts. By then it is so large that it covers the house. */
const PRIZE_END = { x: 0, y: 250, scale: 2.1 };

/** Animates the house that the prizes come out of. */
export class LuckyHouseAnimation {
  readonly #parts: Pick<LuckyParts, 'houseNode' | 'house'>;
  readonly #lights = new MergeLights();
  #haloSpeed = SLOW_TURN;

  constructor({ houseNode, house, halo }: LuckyParts) {
    this.#parts = { houseNode, house };
    houseNode.add(this.#lights);
    eachTick(halo, () => {
      halo.angle -= this.#haloSpeed;
    });
  }

  /** Flips the house and changes its picture. */
  changePicture(picture: string): void {
    const { house } = this.#parts;
    stopTweens(house);
    tween(house)
      .to(0.12, { scaleX: 0 }, 'quadIn')
      .call(() => {
        house.picture = picture;
      })
      .to(0.12, { scaleX: 1 }, 'quadOut')
      .start();
  }

  /** Plays a draw: the house shakes, and the prize rolls out and bursts. Then calls `done`. */
  playDraw(prize: string, isTenDraws: boolean, done: () => void): void {
    this.#haloSpeed = isTenDraws ? FAST_TURN : SLOW_TURN;
    GameAudio?.playEff('add');
    this.#shake(() =>
      this.#rollOut(prize, () => {
        this.#haloSpeed = SLOW_TURN;
        GameAudio?.playEff('giftOut');
        this.#lights.flash(PRIZE_END.x, PRIZE_END.y);
        after(0.12, done);
      }),
    );
  }

  #shake(done: () => void): void {
    const { house } = this.#parts;
    const { times, angle, seconds, squash } = SHAKE;
    const step = seconds / times / 2;
    stopTweens(house);
    house.scaleX = 1;
    const swing = tween(house);
    for (let i = 0; i < times; i++) swing.to(step, { angle: -angle, scaleY: squash }).to(step, { angle, scaleY: 1 });
    swing.to(step, { angle: 0 }).call(done).start();
  }

  #rollOut(picture: string, done: () => void): void {
    const prize = this.#parts.houseNode.add(new Node('prize'));
    prize.place(PRIZE_START.x, PRIZE_START.y);
    prize.scale = 0.3;
    prize.add(new Sprite('fx/flash')).scale = 1.3;
    const item = prize.add(new Sprite(picture));
    item.scale = 84 / (item.width || 84);
    tween(item).to(0.46, { angle: -360 }, 'quadOut').start();
    tween(prize)
      .to(0.16, { y: PRIZE_START.y - 34, scale: 0.9 }, 'quadIn')
      .to(0.3, PRIZE_END, 'quadOut')
      .call(() => {
        prize.destroy();
        done();
      })
      .start();
  }
}
