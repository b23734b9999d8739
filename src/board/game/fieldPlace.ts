import { Component } from '../../engine/component.ts';
import { Global, Main } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import { SIDE } from './fieldButton.ts';

/** Between the field and whatever is next to it. */
const GAP = 20;
/** From the rows' middles: lower edge of the stage strip, upper edge of the tabs, where the ground begins below them. */
const EDGE = { strip: -42, tabs: 13, ground: -29 };
/** Half of a button beside the field, with its caption. */
const BUTTON = 50;
/** From the edges of the screen: what stands above and below the field while a trial runs. */
const TRIAL = { top: 138, bottom: 310, side: 8 };

const between = (from: number, to: number, share: number): number => from + (to - from) * share;

/**
 * Puts the field on the page. Small ones grow into the room that high screens leave them, and all of them into the room
 * of the board while that is away.
 */
export class FieldPlace extends Component {
  /** From 0, above the board, to 1, when it has the board's room, too. */
  share = 0;
  readonly #page: BattlePage;

  constructor(page: BattlePage) {
    super();
    this.#page = page;
  }

  /** As large as a room allows, in its middle; what is too large for it stays as it was drawn. */
  #fit(top: number, bottom: number, width: number) {
    const { width: plate, height } = this.#page.mapBgNode;
    // Before it is first drawn it has no size.
    const scale = plate > 0 ? Math.min(width / plate, (top - bottom - 2 * GAP) / height) : 1;
    return scale > 1 ? { y: (top + bottom) / 2, scale } : { y: this.#page.sideNode.y, scale: 1 };
  }

  protected override update(): void {
    const { mapBgNode, mapNode, topUiNode, midUiNode, groundNode } = this.#page;
    const { share } = this;
    const { width, height } = Main.node;
    const home = this.#fit(topUiNode.y + EDGE.strip, midUiNode.y + EDGE.tabs, 2 * (SIDE - BUTTON));
    const floor = Global.bottomDis - height / 2 + TRIAL.bottom;
    const alone = this.#fit(height / 2 - Global.topDis - TRIAL.top, floor, width - 2 * TRIAL.side);
    for (const node of [mapBgNode, mapNode]) {
      node.y = between(home.y, alone.y, share);
      node.scale = between(home.scale, alone.scale, share);
    }
    groundNode.y = between(midUiNode.y + EDGE.ground, floor, share);
    groundNode.width = width + Global.widthOffset + 4;
    groundNode.height = groundNode.y + height / 2 + 2;
  }
}
