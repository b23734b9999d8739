import { Node } from '../../engine/node.ts';
import { type Burst, Particles } from '../../engine/particles.ts';
import { type MonsterLook, MonsterView } from './monsterView.ts';

const CLOUDS: Burst = { pictures: ['fx/cloud'], count: 3, speed: [40, 110], life: [0.3, 0.42], scale: [0.45, 0.9] };
const BOSS_CLOUDS: Burst = { ...CLOUDS, count: 7, speed: [60, 240], life: [0.4, 0.7], scale: [0.9, 1.5] };
const DUST: Burst = {
  pictures: ['fx/smoke'],
  count: 14,
  speed: [90, 210],
  life: [0.35, 0.6],
  scale: [0.4, 1.2],
  tints: [0xf7dda0, 0xd9b98c],
};
const CRACK: Burst = { pictures: ['fx/crack'], count: 1, speed: [0, 0], life: [3, 3], scale: [0.62, 0.62] };
const SHOCK: Burst = { pictures: ['fx/ring'], count: 1, speed: [0, 0], life: [0.4, 0.4], scale: [0.4, 2.6] };

/** Where a boss sets foot, from its middle. */
const FEET = -40;

/** In ticks. */
const ORDERED_EVERY = 12;
/** Bars and marks of ordinary monsters who are nearer to each other would cover one another. */
const CROWDED = 40;

const throwAt = (layer: Particles, { x, y }: MonsterLook, above: number, burst: Burst): void =>
  layer.burst(x / layer.scale, y / layer.scale + above, burst);

/** A field as its monsters see it. */
export interface Walked<M extends MonsterLook> {
  monsters: readonly M[];
  scale: number;
  cellSize: number;
  /** Bosses are larger than their pictures. */
  bosses: number;
  /** How much of its escape lies behind a monster. */
  escaped(monster: M): number;
}

/** Draws the monsters. Their pictures are used again by those who come later. */
export class MonsterLayer<M extends MonsterLook> extends Node {
  readonly #dust = this.add(new Particles('dust'));
  readonly #walkers = this.add(new Node('walkers'));
  readonly #clouds = this.add(new Particles('clouds'));
  readonly #views = new Map<M, MonsterView>();
  readonly #free: MonsterView[] = [];
  /** Places of those who show bar and mark. */
  readonly #foremost = { x: [] as number[], y: [] as number[] };
  #ticks = 0;
  /** A boss sets foot on the field. */
  bossCame: (boss: M) => void = () => {};
  /** A boss that was struck down bursts. */
  bossFell: () => void = () => {};

  draw(field: Walked<M>): void {
    const { monsters, scale, cellSize, bosses } = field;
    this.#dust.scale = scale;
    this.#clouds.scale = scale;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      const view = this.#views.get(monster) ?? this.#welcome(monster, scale, bosses);
      view.draw(monster, cellSize, monster.win ? field.escaped(monster) : 0);
      if (monster.isBoss && view.lands) this.#land(monster);
      if (view.bursts) this.#burst(monster);
    }
    if (this.#views.size > monsters.length) this.#dismiss(monsters);
    if (++this.#ticks % ORDERED_EVERY > 0) return;
    this.#order();
    this.#clear(monsters);
  }

  /** Of those who walk in a crowd only the foremost shows how it fares. The list begins with whoever is farthest on. */
  #clear(monsters: readonly M[]): void {
    const { x, y } = this.#foremost;
    let count = 0;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      if (monster.isBoss || monster.die) continue;
      let at = 0;
      while (at < count && Math.hypot(x[at] - monster.x, y[at] - monster.y) >= CROWDED) at++;
      const clear = at === count;
      this.#views.get(monster)!.clear = clear;
      if (!clear) continue;
      x[count] = monster.x;
      y[count++] = monster.y;
    }
  }

  /**
   * Who stands lower stands in front of those whom it touches. Everybody else stays in place: another order costs a new
   * list of all that is drawn here.
   */
  #order(): void {
    const children = this.#walkers.children as MonsterView[];
    for (let i = 1; i < children.length; i++) {
      const view = children[i];
      if (view.opacity === 0) continue;
      let at = 0;
      while (at < i && (children[at].opacity === 0 || !view.hides(children[at]))) at++;
      if (at < i) this.#walkers.add(view, at);
    }
  }

  #welcome(monster: M, scale: number, bosses: number): MonsterView {
    const view = this.#free.pop() ?? this.#walkers.add(new MonsterView());
    view.take(monster, scale, bosses);
    this.#views.set(monster, view);
    return view;
  }

  #land(boss: M): void {
    for (const burst of [CRACK, SHOCK, DUST]) throwAt(this.#dust, boss, FEET, burst);
    this.bossCame(boss);
  }

  #burst(boss: M): void {
    for (const burst of [SHOCK, BOSS_CLOUDS]) throwAt(this.#clouds, boss, 0, burst);
    throwAt(this.#dust, boss, FEET, DUST);
    this.bossFell();
  }

  #dismiss(present: readonly M[]): void {
    for (const [monster, view] of this.#views) {
      if (present.includes(monster)) continue;
      this.#views.delete(monster);
      view.release();
      this.#free.push(view);
    }
  }

  hurt(monster: M, force: number): void {
    this.#views.get(monster)?.hurt(force);
  }

  /** A boss takes his time. */
  died(monster: M): void {
    if (!monster.isBoss) throwAt(this.#clouds, monster, 0, CLOUDS);
  }
}
