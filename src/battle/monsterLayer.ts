import { Node } from '../engine/node.ts';
import { type Burst, Particles } from '../engine/particles.ts';
import type { Battle, Monster } from './core/model.ts';
import { MonsterView } from './monsterView.ts';

const CLOUDS: Burst = { pictures: ['fx/cloud'], count: 3, speed: [40, 110], life: [0.3, 0.42], scale: [0.45, 0.9] };
const BOSS_CLOUDS: Burst = { ...CLOUDS, count: 7, speed: [60, 240], life: [0.4, 0.7], scale: [0.6, 1.4] };
const DUST: Burst = {
  pictures: ['fx/smoke'],
  count: 10,
  speed: [60, 130],
  life: [0.35, 0.6],
  scale: [0.4, 1.2],
  tints: [0xf7dda0, 0xd9b98c],
};

/** Another order costs a new list of everything drawn here. In ticks; smaller differences of height don't count. */
const ORDERED_EVERY = 12;
const LOWER = 8;

/** Draws the monsters. Their pictures are used again by those who come later. */
export class MonsterLayer extends Node {
  readonly #walkers = this.add(new Node('walkers'));
  readonly #clouds = this.add(new Particles('clouds'));
  readonly #views = new Map<Monster, MonsterView>();
  readonly #free: MonsterView[] = [];
  #ticks = 0;
  /** A boss sets foot on the field. */
  bossCame: () => void = () => {};

  draw({ wave, field }: Battle): void {
    const { monstersJs } = wave;
    this.#clouds.scale = field.scale;
    for (let i = 0; i < monstersJs.length; i++) {
      const monster = monstersJs[i]!;
      const view = this.#views.get(monster) ?? this.#welcome(monster, field.scale);
      view.draw(monster, field.cellSize, wave.escapeTime);
    }
    if (this.#views.size > monstersJs.length) this.#dismiss(monstersJs);
    if (++this.#ticks % ORDERED_EVERY === 0) this.#order();
  }

  /** Who stands lower stands in front. */
  #order(): void {
    const { children } = this.#walkers;
    for (let i = 1; i < children.length; i++) {
      const view = children[i]!;
      let at = i;
      while (at > 0 && children[at - 1]!.y < view.y - LOWER) at--;
      if (at < i) this.#walkers.add(view, at);
    }
  }

  #welcome(monster: Monster, scale: number): MonsterView {
    const view = this.#free.pop() ?? this.#walkers.add(new MonsterView());
    view.take(monster, scale);
    this.#views.set(monster, view);
    if (monster.isBoss) {
      this.#burst(monster, DUST);
      this.bossCame();
    }
    return view;
  }

  #dismiss(present: readonly Monster[]): void {
    for (const [monster, view] of this.#views) {
      if (present.includes(monster)) continue;
      this.#views.delete(monster);
      view.release();
      this.#free.push(view);
    }
  }

  #burst({ x, y }: Monster, burst: Burst): void {
    const { scale } = this.#clouds;
    this.#clouds.burst(x / scale, y / scale, burst);
  }

  hurt(monster: Monster, force: number): void {
    this.#views.get(monster)?.hurt(force);
  }

  died(monster: Monster): void {
    this.#burst(monster, monster.isBoss ? BOSS_CLOUDS : CLOUDS);
  }
}
