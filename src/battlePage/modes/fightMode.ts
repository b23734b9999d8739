import type { FightFrame, FightPlan } from '../../contracts/battlePage.ts';
import type { PageIndex } from '../../contracts/shell.ts';
import { PAGE } from '../../data/pages.ts';
import { Component } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { bottom, fights, Global, game, Main } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import type { BarParts } from '../bottom/barLayout.ts';
import type { FieldPlacement } from '../game/fieldPlacement.ts';
import { controlsOf, pauseBuildButton } from './pageControls.ts';

/** Position of the frame's note above the tabs. */
const NOTE = 26;

/**
 * Shows special fights on the battle page. They use its field and its merge grid, and replace the elements around them.
 */
export class FightMode extends Component {
  readonly #page: BattlePage;
  readonly #place: FieldPlacement;
  /** Nodes that are hidden during a fight. */
  readonly #controls: readonly Node[];
  #frame: FightFrame | undefined;
  #returnPage: PageIndex = PAGE.battle;
  /** Page to open as soon as no page is turning any more. */
  #pendingPage: PageIndex | undefined;

  constructor(page: BattlePage, bar: BarParts, place: FieldPlacement) {
    super();
    this.#page = page;
    this.#place = place;
    this.#controls = controlsOf(page, bar);
  }

  open(plan: FightPlan, frame: FightFrame): void {
    if (this.#frame) this.close();
    this.#returnPage = this.#pendingPage ?? bottom.nowPage;
    this.#openPage(PAGE.battle);
    if (bottom.rainbowing) bottom.hideRainbow();
    game.leftWindowIn('noMusic', 'turnPage');
    game.hidePaoDetails();
    fights.open(plan);
    this.#frame = frame;
    for (const node of this.#controls) node.active = false;
    const { page, flyNode } = this.#page;
    for (const node of Object.values(frame) as Node[]) page.add(node, page.children.indexOf(flyNode));
    this.update();
  }

  /** Restores the page as it was before the fight. */
  close(): void {
    const frame = this.#frame;
    if (!frame) return;
    this.#frame = undefined;
    for (const node of this.#controls) node.active = true;
    this.showBoard(true);
    game.doubleSpeed = undefined;
    game.tiaoguo = false;
    game.hidePaoDetails();
    fights.leave();
    for (const node of Object.values(frame) as Node[]) node.destroy();
    pauseBuildButton(this);
    this.#openPage(this.#returnPage);
  }

  #openPage(page: PageIndex): void {
    this.#pendingPage = page;
    this.#turnPendingPage();
  }

  #turnPendingPage(): void {
    if (this.#pendingPage === undefined || Main.acting) return;
    if (this.#pendingPage !== bottom.nowPage) bottom.btnEvent('home', this.#pendingPage);
    this.#pendingPage = undefined;
  }

  /** Shows or hides the merge grid. It is hidden during the wave of a trial, so that the field can use its space. */
  showBoard(shown: boolean): void {
    stopTweens(this.#place);
    this.#place.expansion = 0;
    if (!shown) tween(this.#place).wait(0.1).to(0.4, { expansion: 1 }, 'sineInOut').start();
    for (const node of [this.#page.midUiNode, this.#page.composeTable]) {
      stopTweens(node);
      node.active = true;
      if (shown) node.opacity = 255;
      else {
        tween(node)
          .to(0.2, { opacity: 0 })
          .call(() => {
            node.active = false;
          })
          .start();
      }
    }
  }

  protected override update(): void {
    this.#turnPendingPage();
    if (!this.#frame) return;
    const { head, foot, note } = this.#frame;
    const { height } = Main.node;
    head.y = height / 2 - Global.topDis;
    foot.y = Global.bottomDis - height / 2;
    if (note) note.y = this.#page.midUiNode.y + NOTE;
  }
}
