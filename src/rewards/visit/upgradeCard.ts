import { Label } from '../../engine/label.ts';
import { Sprite } from '../../engine/sprite.ts';
import type { CellContent } from '../../ui/itemCell.ts';
import { RewardCell } from '../../ui/rewardCell.ts';
import { COLOUR, onColour } from '../../ui/style.ts';

export interface UpgradeLook {
  prize: CellContent;
  name: string;
  level: string;
  /** Damage of a cannon, or effect of a technology or rune. */
  effect: string;
  /** Description of the effect. It takes the place of the level, which moves beside the name. */
  description?: string;
}

const SIZE = { width: 336, height: 124 };

/** A card with an upgrade of another player: a cannon, a technology or a rune. */
export class UpgradeCard extends Sprite {
  readonly #prize = new RewardCell({}, 92);
  readonly #name: Label;
  readonly #level: Label;
  readonly #effect: Label;
  readonly #description: Label;

  constructor() {
    super('ui/card-blue');
    this.width = SIZE.width;
    this.height = SIZE.height;
    this.add(this.#prize).place(-108, 3);
    const addLabel = (y: number, size: number, colour: string) => {
      const label = this.add(new Label('', onColour(size, colour), { align: 'left', fitWidth: 200 }));
      label.place(-50, y);
      return label;
    };
    this.#name = addLabel(35, 27, COLOUR.white);
    this.#level = addLabel(2, 24, COLOUR.gold);
    this.#effect = addLabel(-30, 26, COLOUR.diamond);
    this.#description = addLabel(3, 22, COLOUR.secondaryOnDark);
  }

  show({ prize, name, level, effect, description = '' }: UpgradeLook): void {
    this.#prize.show(prize);
    this.#name.text = name;
    this.#level.text = level;
    this.#level.place(description ? this.#name.width - 40 : -50, description ? 34 : 2);
    this.#description.text = description;
    this.#effect.text = effect;
  }
}
