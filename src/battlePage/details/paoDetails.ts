import type { PlacedPiece } from '../../contracts/battlePage.ts';
import { cannonId, starDetail } from '../../core/cannonKinds.ts';
import { getPaoBgSpf, getPaoTypeIndex, getZhanLi } from '../../core/cannonRules.ts';
import { isOpen } from '../../core/features.ts';
import type { GridRecord, TowerRecord } from '../../core/records.ts';
import { resManager } from '../../core/resManager.ts';
import { tip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { boxsMap, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { currentBoard, listWith } from '../rules/board.ts';
import { starsOf } from '../rules/merging.ts';
import { arrangeDetails, detailsHeight, detailsLayout, detailsTop } from './detailsLayout.ts';
import { type PieceTexts, pieceTexts } from './pieceTexts.ts';

const FADE = 0.1;

function createCard(piece: PlacedPiece) {
  const { node, parts } = detailsLayout();
  const { type, lv, d } = piece;
  const star = starsOf({ type, record: piece });
  const power = Global.tiaozhaning ? getZhanLi(cannonId(type, lv)) : undefined;
  // A tower's score is shown below its picture instead.
  parts.piece.show({ type, lv, star, d: type === 3 ? { ...(d as TowerRecord), n: 0 } : d, power });
  parts.bgSp.picture = `ui/cell-${getPaoBgSpf(type, star)}`;
  parts.typeSp.picture = `ui/type-${getPaoTypeIndex(type, lv)}`;
  const texts = pieceTexts(piece, () => boxsMap.getPaoStats(piece));
  for (const key of Object.keys(texts) as (keyof PieceTexts)[]) parts[key].text = texts[key];
  // Cannons can't be strengthened during a special fight.
  parts.qianghua.active = star > 0 && !game.sltBoxs && !Global.tiaozhaning;
  parts.qianghua.tapped = () => {
    if (!isOpen('strengthening')) tip('强化暂未解锁');
    else Main.open('starCannon', starDetail(d)!);
  };
  const height = detailsHeight(parts);
  arrangeDetails(parts, height);
  return { node, parts, height };
}

/** Returns the level and stars of a piece, which change in a merge. Undefined once the piece is gone. */
function stateOf(record: GridRecord): string | undefined {
  // The shown tab doesn't matter, because all lists are searched.
  const board = currentBoard(game, Global, PlayerInfo.boxData, 1);
  const exists = listWith(board, record) ?? board.map.find((other) => other === record);
  return exists && `${record.lv} ${starDetail(record.d)?.star}`;
}

/**
 * Shows a card that describes a tapped piece. It closes at the next touch, and when the piece changes or disappears.
 */
export class PaoDetails {
  readonly #layer: Node;
  /** The row of tabs between field and grid. */
  readonly #tabs: Node;
  #piece: PlacedPiece | undefined;
  #card: Node | undefined;

  /** `layer` has to be above the page and the bottom bar. */
  constructor(layer: Node, tabs: Node) {
    this.#layer = layer;
    this.#tabs = tabs;
  }

  show(piece: PlacedPiece, record?: GridRecord): void {
    this.hide();
    this.#piece = piece;
    const state = record && stateOf(record);
    resManager.loadRes('shared', () => {
      if (this.#piece !== piece) return;
      const card = this.#openCard(piece);
      if (!record) return;
      watchRecords(
        card,
        () => stateOf(record) !== state,
        (changed) => changed && this.hide(),
      );
    });
  }

  #openCard(piece: PlacedPiece): Node {
    const { node, parts, height } = createCard(piece);
    // A tap on the card closes it, but doesn't reach what is below.
    onTap(parts.background, () => this.hide(), { pressed() {}, sound: null });
    const { x, y } = piece;
    const onField = x !== undefined && y !== undefined;
    node.y = this.#tabs.y + detailsTop(onField ? 'map' : 'compose', height);
    if (onField) boxsMap.showRange(piece, boxsMap.getPosByColRow(x, y));
    node.active = true;
    node.opacity = 0;
    tween(node).to(FADE, { opacity: 255 }).start();
    this.#card = this.#layer.add(node);
    return node;
  }

  hide(): void {
    this.#piece = undefined;
    if (!this.#card) return;
    this.#card.destroy();
    this.#card = undefined;
    boxsMap.hideRange();
  }
}
