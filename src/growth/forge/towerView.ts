import type { ListedPiece } from '../../contracts/battlePage.ts';
import { PieceView } from '../../ui/pieceView.ts';
import { towerOf } from './towers.ts';

/** Picture of a tower without its score, because the forge shows the score as text. */
export class TowerView extends PieceView {
  constructor(scale: number) {
    super();
    this.scale = scale;
  }

  set tower({ record }: ListedPiece) {
    this.show({ type: 3, lv: record.lv, star: 0, d: { ...towerOf(record), n: undefined } });
  }
}
