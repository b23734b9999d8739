import { placeInGrid } from '../engine/grid.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { custom, label, sprite } from '../engine/tree.ts';
import { MAIN } from '../ui/button.ts';
import { BuyButton } from '../ui/buyButton.ts';
import { ItemCell } from '../ui/itemCell.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { COLOUR, onPaper } from '../ui/style.ts';
import { onTap } from '../ui/tap.ts';

const CELL = 132;
const STEP = { x: 184, y: 196 };

interface Candidate {
  name: string;
  picture: string;
}

/** Options to choose from. The chosen one has a frame. */
class Candidates extends Node {
  tapped: (index: number) => void = () => {};
  readonly #cells: readonly { cell: ItemCell; name: Label }[];

  constructor(count: number) {
    super();
    this.#cells = Array.from({ length: count }, (_, index) => {
      const cell = this.add(new ItemCell(CELL));
      const name = cell.add(new Label('', onPaper(29), { fitWidth: STEP.x - 10 }));
      name.y = -CELL / 2 - 24;
      name.touchPad = 14;
      for (const part of [cell, name]) onTap(part, () => this.tapped(index));
      return { cell, name };
    });
    placeInGrid(
      this.#cells.map(({ cell }) => cell),
      3,
      STEP.x,
      STEP.y,
    );
  }

  show(candidates: readonly Candidate[], grade: 0 | 1): void {
    candidates.forEach(({ name, picture }, index) => {
      this.#cells[index].cell.show({ picture, grade });
      this.#cells[index].name.text = name;
    });
  }

  set chosen(index: number) {
    this.#cells.forEach(({ cell }, at) => {
      cell.chosen = at === index;
    });
  }
}

/** Layout of the popup for choosing a fragment to exchange for points. */
export const fragmentChoiceLayout = (title: string) =>
  onPanel(
    'popup',
    new Popup({ width: 640, height: 700, title }),
    label('about', '任选1个碎片', onPaper(27, COLOUR.secondary), { y: 262 }),
    sprite('', 'ui/row', { y: 36, width: 572, height: 408 }),
    custom('candidates', new Candidates(5), { y: 54 }),
    custom('okBtn', new BuyButton('point', '15 兑换', MAIN), { y: -240 }),
  );
