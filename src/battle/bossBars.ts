import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { HpBar } from '../ui/field/hpBar.ts';
import type { Monster } from './core/model.ts';

/** Length of the health bar of a single boss, and of each boss of a pair. */
const SINGLE_LENGTH = 300;
const PAIR_LENGTH = 150;
const PAIR_OFFSET = 102;
const FACE_SIZE = 52;
/** Opacity lost per tick after the boss is gone. */
const FADE_STEP = 12;

class BossBar extends Node {
  readonly #hp = this.add(new HpBar(24));
  readonly #face = this.add(new Sprite());
  boss: Monster | undefined;

  constructor() {
    super();
    this.opacity = 0;
  }

  show(boss: Monster, length: number): void {
    this.boss = boss;
    this.#hp.length = length;
    this.#hp.reset(0);
    this.#hp.x = FACE_SIZE / 4;
    this.#face.picture = `monster/${boss.look}`;
    this.#face.scale = FACE_SIZE / this.#face.height;
    this.#face.place(-length / 2, -3);
    this.opacity = 255;
    this.scale = 0.4;
    tween<Node>(this).to(0.3, { scale: 1 }, 'backOut').start();
  }

  draw(): void {
    const { boss } = this;
    if (!boss) return;
    this.#hp.follow(boss.hpPer);
    if (!boss.die && !boss.win) return;
    this.opacity = Math.max(0, this.opacity - FADE_STEP);
    if (this.opacity === 0) this.boss = undefined;
  }
}

/** Large health bars for bosses at the upper edge of the field, where no cannon covers them. */
export class BossBars extends Node {
  readonly #left = this.add(new BossBar());
  readonly #right = this.add(new BossBar());

  show(boss: Monster): void {
    const isTwin = boss.type === 3;
    const bar = isTwin && this.#left.boss ? this.#right : this.#left;
    if (isTwin) bar.x = bar === this.#left ? -PAIR_OFFSET : PAIR_OFFSET;
    else bar.x = 0;
    bar.show(boss, isTwin ? PAIR_LENGTH : SINGLE_LENGTH);
  }

  draw(): void {
    this.#left.draw();
    this.#right.draw();
  }
}
