import { Sprite } from '../../engine/sprite.ts';

const MARK = 0.48;

/** A slot with its skill or technology. Empty slots show a plus, locked ones a lock. */
export class SlotIcon extends Sprite {
  readonly #mark = this.add(new Sprite());

  constructor(size: number) {
    super();
    this.width = size;
    this.height = size;
  }

  show(kind: 'skill' | 'tech', id: number, locked: boolean): void {
    this.picture = `match/${kind}/${id || 'none'}`;
    this.#mark.active = id === 0;
    this.#mark.picture = locked ? 'ui/lock' : 'icon/plus';
    this.#mark.scale = (MARK * this.width) / (this.#mark.width || 1);
    this.opacity = locked ? 110 : 255;
  }
}
