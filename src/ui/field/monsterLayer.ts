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

/** Height of a boss's feet relative to its centre. */
const FEET = -40;

/** Number of ticks between two updates of the drawing order and of the visible hit point bars. */
const ORDERED_EVERY = 12;
/** Ordinary monsters that are closer to each other than this would cover each other's bars and marks. */
const CROWDED = 40;

const throwAt = (layer: Particles, { x, y }: MonsterLook, above: number, burst: Burst): void =>
  layer.burst(x / layer.scale, y / layer.scale + above, burst);

/** What the layer needs to know about the field that its monsters walk on. */
export interface MonsterField<M extends MonsterLook> {
  monsters: readonly M[];
  scale: number;
  cellSize: number;
  /** Scale of the bosses, compared with their pictures. */
  bosses: number;
  /** Progress of a monster's escape, from 0 to 1. */
  escaped(monster: M): number;
}

/** Draws the monsters. The views of monsters that are gone are reused. */
export class MonsterLayer<M extends MonsterLook> extends Node {
  readonly #dust = this.add(new Particles('dust'));
  readonly #walkers = this.add(new Node('walkers'));
  readonly #clouds = this.add(new Particles('clouds'));
  readonly #views = new Map<M, MonsterView>();
  readonly #free: MonsterView[] = [];
  /** Positions of the monsters whose hit point bar and status mark are visible. */
  readonly #foremost = { x: [] as number[], y: [] as number[] };
  #ticks = 0;
  /** Called when a boss lands on the field. */
  bossCame: (boss: M) => void = () => {};
  /** Called when a defeated boss bursts. */
  bossFell: () => void = () => {};

  draw(field: MonsterField<M>): void {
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

  /**
   * In each crowd, shows hit point bar and status mark only for the foremost monster. `monsters` must begin with the
   * one that is farthest along its road.
   */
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
   * Draws monsters that stand lower in front of those that they overlap. All others keep their place in the list,
   * because every change of the order makes the renderer rebuild this layer.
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

  /** Shows the clouds of an ordinary monster's death. A boss has a longer animation and bursts at its end. */
  died(monster: M): void {
    if (!monster.isBoss) throwAt(this.#clouds, monster, 0, CLOUDS);
  }
}
