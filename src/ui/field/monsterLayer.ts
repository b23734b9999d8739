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

/** Number of ticks between two updates of the drawing order and of the visible health bars. */
const SORT_INTERVAL = 12;
/** Ordinary monsters that are closer to each other than this would cover each other's bars and marks. */
const CROWD_DISTANCE = 40;

const burstAt = (layer: Particles, { x, y }: MonsterLook, offsetY: number, burst: Burst): void =>
  layer.burst(x / layer.scale, y / layer.scale + offsetY, burst);

/** What the layer needs to know about the field that its monsters walk on. */
export interface MonsterField<M extends MonsterLook> {
  monsters: readonly M[];
  scale: number;
  cellSize: number;
  /** Scale of the bosses relative to their pictures. */
  bossScale: number;
  /** Progress of a monster's escape, from 0 to 1. */
  escapeProgress(monster: M): number;
}

/** Draws the monsters. The views of monsters that are gone are reused. */
export class MonsterLayer<M extends MonsterLook> extends Node {
  readonly #dust = this.add(new Particles('dust'));
  readonly #walkers = this.add(new Node('walkers'));
  readonly #clouds = this.add(new Particles('clouds'));
  readonly #views = new Map<M, MonsterView>();
  readonly #free: MonsterView[] = [];
  /** Positions of the monsters whose health bar and status mark are visible. */
  readonly #foremost = { x: [] as number[], y: [] as number[] };
  #ticks = 0;
  /** Called when a boss lands on the field. */
  onBossLanded: (boss: M) => void = () => {};
  /** Called when a defeated boss bursts. */
  onBossBurst: () => void = () => {};

  draw(field: MonsterField<M>): void {
    const { monsters, scale, cellSize, bossScale } = field;
    this.#dust.scale = scale;
    this.#clouds.scale = scale;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      const view = this.#views.get(monster) ?? this.#addView(monster, scale, bossScale);
      view.draw(monster, cellSize, monster.win ? field.escapeProgress(monster) : 0);
      if (monster.isBoss && view.lands) this.#landBoss(monster);
      if (view.bursts) this.#burstBoss(monster);
    }
    if (this.#views.size > monsters.length) this.#releaseViewsExcept(monsters);
    if (++this.#ticks % SORT_INTERVAL > 0) return;
    this.#sortOverlapping();
    this.#showForemostSigns(monsters);
  }

  /**
   * In each crowd, shows health bar and status mark only for the foremost monster. `monsters` must begin with the
   * one that is farthest along its road.
   */
  #showForemostSigns(monsters: readonly M[]): void {
    const { x, y } = this.#foremost;
    let count = 0;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      if (monster.isBoss || monster.die) continue;
      let other = 0;
      while (other < count && Math.hypot(x[other] - monster.x, y[other] - monster.y) >= CROWD_DISTANCE) other++;
      const foremost = other === count;
      this.#views.get(monster)!.signsVisible = foremost;
      if (!foremost) continue;
      x[count] = monster.x;
      y[count++] = monster.y;
    }
  }

  /**
   * Draws monsters that stand lower in front of those that they overlap. All others keep their place in the list,
   * because every change of the order makes the renderer rebuild this layer.
   */
  #sortOverlapping(): void {
    const children = this.#walkers.children as MonsterView[];
    for (let i = 1; i < children.length; i++) {
      const view = children[i];
      if (view.opacity === 0) continue;
      let hidden = 0;
      while (hidden < i && (children[hidden].opacity === 0 || !view.hides(children[hidden]))) hidden++;
      if (hidden < i) this.#walkers.add(view, hidden);
    }
  }

  #addView(monster: M, scale: number, bossScale: number): MonsterView {
    const view = this.#free.pop() ?? this.#walkers.add(new MonsterView());
    view.assign(monster, scale, bossScale);
    this.#views.set(monster, view);
    return view;
  }

  #landBoss(boss: M): void {
    for (const burst of [CRACK, SHOCK, DUST]) burstAt(this.#dust, boss, FEET, burst);
    this.onBossLanded(boss);
  }

  #burstBoss(boss: M): void {
    for (const burst of [SHOCK, BOSS_CLOUDS]) burstAt(this.#clouds, boss, 0, burst);
    burstAt(this.#dust, boss, FEET, DUST);
    this.onBossBurst();
  }

  #releaseViewsExcept(present: readonly M[]): void {
    for (const [monster, view] of this.#views) {
      if (present.includes(monster)) continue;
      this.#views.delete(monster);
      view.release();
      this.#free.push(view);
    }
  }

  /** Shakes a monster after a hit. `force` ranges from 0 to 1. */
  hurt(monster: M, force: number): void {
    this.#views.get(monster)?.shake(force);
  }

  /** Shows the clouds of an ordinary monster's death. A boss has a longer animation and bursts at its end. */
  died(monster: M): void {
    if (!monster.isBoss) burstAt(this.#clouds, monster, 0, CLOUDS);
  }
}
