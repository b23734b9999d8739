import { Component } from '../../engine/component.ts';
import { Global, Main } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import { SIDE } from './fieldButton.ts';

/** Distance between the field and the elements around it. */
const GAP = 20;
/**
 * Positions relative to the centres of their rows: lower edge of the stage strip, upper edge of the tabs, and upper
 * edge of the ground below the tabs.
 */
const EDGE = { strip: -42, tabs: 13, ground: -29 };
/** Half the width of a button beside the field, with its caption. */
const BUTTON = 50;
/** Space at the screen edges that the controls need during a trial. */
const TRIAL = { top: 138, bottom: 310, side: 8 };

const interpolate = (from: number, to: number, share: number): number => from + (to - from) * share;

/**
 * Places and scales the field on the page. Small fields are enlarged on tall screens. While the merge grid is hidden,
 * the field uses its space as well.
 */
export class FieldPlacement extends Component {
  /** 0 while the grid is visible, 1 while the field uses its space; between them during the animation. */
  expansion = 0;
  readonly #page: BattlePage;

  constructor(page: BattlePage) {
    super();
    this.#page = page;
  }

  /**
   * Returns the position and scale with which the field fills the given area. Fields are only enlarged, never made
   * smaller.
   */
  #fit(top: number, bottom: number, width: number) {
    const { width: fieldWidth, height } = this.#page.mapBgNode;
    // The field has no size before it is drawn for the first time.
    const scale = fieldWidth > 0 ? Math.min(width / fieldWidth, (top - bottom - 2 * GAP) / height) : 1;
    return scale > 1 ? { y: (top + bottom) / 2, scale } : { y: this.#page.sideNode.y, scale: 1 };
  }

  protected override update(): void {
    const { mapBgNode, mapNode, topUiNode, midUiNode, groundNode } = this.#page;
    const { expansion } = this;
    const { width, height } = Main.node;
    const home = this.#fit(topUiNode.y + EDGE.strip, midUiNode.y + EDGE.tabs, 2 * (SIDE - BUTTON));
    const floor = Global.bottomDis - height / 2 + TRIAL.bottom;
    const alone = this.#fit(height / 2 - Global.topDis - TRIAL.top, floor, width - 2 * TRIAL.side);
    for (const node of [mapBgNode, mapNode]) {
      node.y = interpolate(home.y, alone.y, expansion);
      node.scale = interpolate(home.scale, alone.scale, expansion);
    }
    groundNode.y = interpolate(midUiNode.y + EDGE.ground, floor, expansion);
    groundNode.width = width + Global.widthOffset + 4;
    groundNode.height = groundNode.y + height / 2 + 2;
  }
}
