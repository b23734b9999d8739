import type { ForgeApi } from '../../contracts/battlePage.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { composeBoxs, game, Main, PlayerInfo, stageAct } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import type { BarParts } from '../bottom/barLayout.ts';
import { sortByLevel } from '../rules/sorting.ts';
import { canOpenMode, controlsOf, isRainbowRunning } from './pageControls.ts';

/** Shows the forge in place of the field, above the merge grid. The battle continues without being drawn. */
export class ForgeMode {
  readonly #page: BattlePage;
  /** Nodes that are hidden while the forge is open. */
  readonly #controls: readonly Node[];
  readonly #field: readonly Node[];
  #panel: ForgeApi | undefined;

  constructor(page: BattlePage, bar: BarParts) {
    this.#page = page;
    this.#controls = [...controlsOf(page, bar), page.midUiNode];
    this.#field = [page.mapBgNode, page.mapNode, page.numberNode];
  }

  open(make: () => ForgeApi): void {
    if (!canOpenMode() || isRainbowRunning()) return;
    composeBoxs.clsSelect();
    game.hidePaoDetails();
    game.leftWindowIn('noMusic', 'turnPage');
    stageAct.clsTip();
    if (!this.#panel) {
      this.#panel = make();
      eachTick(this.#panel.node, () => this.#closeForUnlock());
    }
    this.#show(this.#panel);
  }

  /** Closes the forge when a feature was unlocked, because its popup appears on the battle page. */
  #closeForUnlock(): void {
    if (Main.isHavePop('unlock') && !Main.covered && !composeBoxs.selectBox) this.close();
  }

  close(): void {
    if (!game.forge || game.forge.busy) return;
    composeBoxs.clsSelect();
    game.forge.leave();
    sortByLevel(PlayerInfo.boxData);
    PlayerInfo.saveUserData('boxData');
    this.#show(undefined);
  }

  #show(forge: ForgeApi | undefined): void {
    game.forge = forge;
    game.paoChanging = forge !== undefined;
    for (const node of this.#controls) node.active = !forge;
    for (const node of this.#field) node.drawn = !forge;
    const { page, flyNode } = this.#page;
    // Below `flyNode`, so that the forge doesn't hide flying pictures.
    if (forge) {
      page.add(forge.node, page.children.indexOf(flyNode));
      forge.enter();
    } else {
      this.#panel?.node.remove();
      composeBoxs.showLists();
    }
    stageAct.setStage();
  }
}
