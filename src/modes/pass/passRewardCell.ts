import type { ItemGain } from '../../data/gains.ts';
import { placeInGrid } from '../../engine/grid.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { ItemCell } from '../../ui/itemCell.ts';
import { onTap } from '../../ui/tap.ts';

/** Width of a cell on which the check mark has its original size. */
const CHECK_SIZE = 80;

/** Cell of a reward. A tap opens the details of the item. */
export class PassRewardCell extends Node {
  #id = 0;
  readonly #cell: ItemCell;

  constructor(size: number) {
    super();
    this.width = size;
    this.height = size;
    this.#cell = this.add(new ItemCell(size));
    onTap(this, () => Main.open('itemDetailsNode', this.#id));
  }

  show(gain: ItemGain): void {
    this.#id = gain.id;
    this.#cell.show(lookOf(gain));
  }

  set taken(taken: boolean) {
    this.#cell.taken = taken;
  }

  /** Animates the check mark of a claimed reward. */
  playCheckMark(): void {
    const check = this.add(new Sprite('ui/check'));
    const scale = this.width / CHECK_SIZE;
    check.scale = 1.6 * scale;
    tween(check)
      .to(0.22, { scale }, 'quadIn')
      .call(() => check.destroy())
      .start();
  }
}

/** Several rewards side by side. */
export class PassRewardRow extends Node {
  readonly #size: number;

  constructor(size: number) {
    super();
    this.#size = size;
  }

  set items(gains: readonly ItemGain[]) {
    for (const gain of gains) this.add(new PassRewardCell(this.#size)).show(gain);
    placeInGrid(this.children, gains.length, this.#size + 10);
  }
}
