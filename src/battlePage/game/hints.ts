import type { BoxData, GridRecord, UserData } from '../../core/records.ts';
import { mapList } from '../../data/mapLayouts.ts';
import { PAGE } from '../../data/pages.ts';
import { Component } from '../../engine/component.ts';
import type { Point } from '../../engine/node.ts';
import { boxsMap, composeBoxs, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { Hand } from '../../ui/hand.ts';
import type { BattlePage } from '../battlePage.ts';
import type { BuildButton } from '../bottom/buildButton.ts';
import { pieceAt } from '../rules/field.ts';

/** The next step to show to a new player. The pieces are light cannons in the merge grid. */
export type Hint =
  { do: 'place'; piece: GridRecord } | { do: 'merge'; piece: GridRecord; into: GridRecord } | { do: 'build' };

const NOVICE_STAGES = 5;

/**
 * Returns the next step for a new player: place one cannon, build, merge, then fill the recommended cells of the field.
 */
export function nextHint(
  { mapBox, haveBoxType1: grid }: BoxData,
  { bestStage, addNum }: Pick<UserData, 'bestStage' | 'addNum'>,
  hasMerged: boolean,
  places: number,
): Hint | undefined {
  if (bestStage >= NOVICE_STAGES) return undefined;
  const strongest = [...grid].sort((a, b) => b.lv - a.lv)[0];
  if (strongest && mapBox.length < (hasMerged ? places : 1)) return { do: 'place', piece: strongest };
  if (hasMerged && (strongest || mapBox.length >= places)) return undefined;
  const into = grid.find((other) => grid.some((more) => more !== other && more.lv === other.lv));
  if (into) return { do: 'merge', piece: grid.findLast((other) => other !== into && other.lv === into.lv)!, into };
  return addNum > 0 ? { do: 'build' } : undefined;
}

/** Delay before a hint, in seconds. */
const HINT_DELAY = 1.5;
const CHECK_INTERVAL = 0.25;

/** Shows new players the next step with a moving hand, until they have taken it. */
export class Hints extends Component {
  readonly #buildBtn: BuildButton;
  readonly #hand = new Hand();
  /** The last hint and the numbers of pieces. */
  #situation = '';
  #waited = 0;

  constructor(page: BattlePage, buildBtn: BuildButton) {
    super();
    this.#buildBtn = buildBtn;
    page.flyNode.add(this.#hand);
  }

  protected override load(): void {
    this.every(CHECK_INTERVAL, () => this.#check());
  }

  #check(): void {
    const { boxData, userData, researchData } = PlayerInfo;
    const hasMerged = researchData.research1.length > 1;
    const busy =
      Guide?.node.active ||
      composeBoxs.selectBox ||
      composeBoxs.nowTypeIndex !== 1 ||
      Main.nowIndex !== PAGE.battle ||
      Main.covered;
    const hint = busy ? undefined : nextHint(boxData, userData, hasMerged, this.#places.length);
    // If the number of pieces has changed, the player is active: start the delay again.
    const situation = hint ? `${hint.do} ${boxData.haveBoxType1.length} ${boxData.mapBox.length}` : '';
    if (situation !== this.#situation) {
      this.#situation = situation;
      this.#waited = 0;
      this.#hide();
    }
    this.#waited += CHECK_INTERVAL;
    if (hint && this.#waited === HINT_DELAY) this.#show(hint);
  }

  #hide(): void {
    this.#hand.hide();
    this.#buildBtn.showsHand = false;
  }

  #show(hint: Hint): void {
    if (hint.do === 'build') {
      this.#buildBtn.showsHand = true;
      return;
    }
    const from = composeBoxs.placeOf(hint.piece);
    const to = hint.do === 'merge' ? composeBoxs.placeOf(hint.into) : this.#freeCell();
    if (from && to) this.#hand.drag([from, to]);
  }

  /** Recommended cells for cannons. */
  get #places() {
    return mapList[boxsMap.mapIndex].initialBoxs;
  }

  #freeCell(): Point | undefined {
    const cell = this.#places.find((place) => !pieceAt(PlayerInfo.boxData.mapBox, place));
    return cell && boxsMap.getPosByColRow(cell.x, cell.y);
  }
}
