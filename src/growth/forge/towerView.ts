import type { ListedPiece } from '../../contracts/board.ts';
import { PieceView } from '../../ui/piece.ts';
import { towerOf } from './towers.ts';

/** The picture of a tower; its score is told in words beside it. */
export class TowerView extends PieceView {
  constructor(scale: number) {
    super();
    this.scale = scale;
  }

  set tower({ record }: ListedPiece) {
    this.show({ type: 3, lv: record.lv, star: 0, d: { ...towerOf(record), n: undefined } });
  }
}
