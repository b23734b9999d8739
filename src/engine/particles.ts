/*
 * Moves and fades short-lived sprites once per tick. A burst takes sprites from the free list, or
 * adds new children, and converts its settings at 60 ticks a second; the step returns expired ones
 * to that list. Sprites stay children throughout, hidden by zero opacity, so a burst must reset
 * every property that an earlier one may have changed.
 */
import { eachTick } from './component.ts';
import { Node } from './node.ts';
import { Sprite } from './sprite.ts';

/** Settings of a burst of particles. Speeds in design units per second, times in seconds. */
export interface Burst {
  pictures: readonly string[];
  count: number;
  speed: readonly [number, number];
  life: readonly [number, number];
  /** Range of directions in degrees; all directions by default. */
  spread?: readonly [number, number];
  gravity?: number;
  scale?: readonly [from: number, to: number];
  /**
   * Degrees per second; successive particles turn opposite ways, and any value but 0 also gives a
   * random starting angle.
   */
  spin?: number;
  tints?: readonly number[];
}

/** A flying particle. Speeds per tick, times in ticks. */
interface Particle {
  sprite: Sprite;
  vx: number;
  vy: number;
  spin: number;
  age: number;
  life: number;
  burst: Burst;
}

const between = ([from, to]: readonly [number, number]): number => from + (to - from) * Math.random();

/** A layer that shows bursts of small pictures and reuses their sprites. */
export class Particles extends Node {
  readonly #flying: Particle[] = [];
  readonly #free: Sprite[] = [];

  constructor(name = '') {
    super(name);
    eachTick(this, () => this.#step());
  }

  burst(x: number, y: number, burst: Burst): void {
    for (let i = 0; i < burst.count; i++) {
      const sprite = this.#free.pop() ?? this.add(new Sprite());
      const direction = (between(burst.spread ?? [0, 360]) * Math.PI) / 180;
      const speed = between(burst.speed) / 60;
      sprite.picture = burst.pictures[Math.floor(Math.random() * burst.pictures.length)];
      sprite.tint = burst.tints?.[i % burst.tints.length] ?? 0xffffff;
      sprite.place(x, y);
      sprite.angle = burst.spin ? Math.random() * 360 : 0;
      sprite.scale = burst.scale?.[0] ?? 1;
      sprite.opacity = 255;
      this.#flying.push({
        sprite,
        vx: Math.cos(direction) * speed,
        vy: Math.sin(direction) * speed,
        spin: ((burst.spin ?? 0) / 60) * (i % 2 ? 1 : -1),
        age: 0,
        life: between(burst.life) * 60,
        burst,
      });
    }
  }

  #step(): void {
    let kept = 0;
    for (const particle of this.#flying) {
      const { sprite, burst } = particle;
      if (++particle.age >= particle.life) {
        sprite.opacity = 0;
        this.#free.push(sprite);
        continue;
      }
      const share = particle.age / particle.life;
      // Dividing by 60 twice gives units per tick squared: 360 becomes 0.1. Positive values pull
      // down, as y points up.
      particle.vy -= (burst.gravity ?? 0) / 3600;
      sprite.place(sprite.x + particle.vx, sprite.y + particle.vy);
      if (particle.spin) sprite.angle += particle.spin;
      if (burst.scale) sprite.scale = burst.scale[0] + (burst.scale[1] - burst.scale[0]) * share;
      // Opaque for the first 60% of its life, then a linear fade: a share of 0.8 gives 127.5.
      sprite.opacity = share < 0.6 ? 255 : 255 * (1 - (share - 0.6) / 0.4);
      // Survivors move up within the same array; `kept` never passes the read position, so no
      // unread particle is overwritten.
      this.#flying[kept++] = particle;
    }
    this.#flying.length = kept;
  }

  clear(): void {
    for (const { sprite } of this.#flying) {
      sprite.opacity = 0;
      this.#free.push(sprite);
    }
    this.#flying.length = 0;
  }
}
