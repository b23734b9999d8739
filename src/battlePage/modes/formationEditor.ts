import type { WindowKind } from '../../contracts/windows.ts';
import { isOpen } from '../../core/features.ts';
import { addQuestNum } from '../../core/quests.ts';
import { tip } from '../../core/tip.ts';
import { openingText } from '../../data/features.ts';
import { Component } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { type Tween, tween } from '../../engine/tween.ts';
import { boxsMap, bullets, composeBoxs, Global, game, Main, monsters, PlayerInfo, stageAct } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import type { BarParts } from '../bottom/barLayout.ts';
import type { Merged } from '../rules/merging.ts';
import { editBar, editTitle } from './editLayout.ts';
import { Formation } from './formation.ts';
import { canOpenMode, controlsOf, isRainbowRunning, pauseBuildButton } from './pageControls.ts';

/** Opening animation: duration in ticks, and the distances that the title and the buttons move, in units. */
const ENTRY = { ticks: 12, title: 160, buttons: 260 };

/** Opens the formation editor, from its button or from another window. */
export const formation: WindowKind = {
  bundles: ['shared'],
  button: 'formationBtn',
  make() {
    game.editMap();
    return undefined;
  },
};

/** The formation editor, where the player rearranges the field. The battle pauses, then restarts its stage. */
export class FormationEditor extends Component {
  /** Merges made in the editor. They are counted when the formation is saved, and undone otherwise. */
  readonly merges: Merged[] = [];
  readonly #page: BattlePage;
  /** Nodes that are hidden while the editor is open. */
  readonly #controls: readonly Node[];
  #before: Formation | undefined;
  #invitation: Tween<Node> | undefined;
  #title: Node | undefined;
  #buttons: Node | undefined;
  #age = 0;

  constructor(page: BattlePage, bar: BarParts) {
    super();
    this.#page = page;
    this.#controls = controlsOf(page, bar);
  }

  /** Makes the editor's button jump until the player opens it. Used when the field has become larger. */
  invite(): void {
    this.#invitation?.stop();
    this.#invitation = tween<Node>(this.#page.formationBtn)
      .wait(1.2)
      .to(0.15, { scale: 1.2 }, 'quadOut')
      .to(0.25, { scale: 1 }, 'backOut')
      .repeat()
      .start();
  }

  open(): void {
    if (!canOpenMode()) return;
    if (!isOpen('editing')) {
      tip(`编辑阵型在${openingText('editing')}`);
      return;
    }
    if (isRainbowRunning()) return;
    composeBoxs.clsSelect();
    composeBoxs.sortBtn();
    game.leftWindowIn('noMusic', 'turnPage');
    this.#invitation?.stop();
    this.#page.formationBtn.scale = 1;
    this.#before = new Formation(PlayerInfo);
    game.editing = true;
    monsters.clsAll();
    bullets.clsBullets();
    stageAct.clsTip();
    this.#show();
  }

  #close(keep: boolean): void {
    const before = this.#before;
    if (!before) return;
    this.#before = undefined;
    composeBoxs.clsSelect();
    game.hidePaoDetails();
    game.editing = false;
    if (keep) boxsMap.resetFQ();
    else this.#restore(before);
    for (const _ of this.merges.splice(0)) addQuestNum('composeNum');
    monsters.setStageMonsterList();
    for (const node of [this.#title, this.#buttons]) node?.destroy();
    for (const node of this.#controls) node.active = true;
    pauseBuildButton(this);
  }

  #restore(before: Formation): void {
    before.restore(PlayerInfo, this.merges);
    PlayerInfo.saveUserData('mapPathData');
    PlayerInfo.saveUserData('boxData');
    boxsMap.initMap();
    composeBoxs.redraw();
  }

  #show(): void {
    for (const node of this.#controls) node.active = false;
    const title = editTitle().node;
    const { node: buttons, parts } = editBar();
    parts.clear.tapped = () => boxsMap.bestMap('clsAll');
    parts.best.tapped = () => boxsMap.bestMap();
    parts.foot.main.tapped = () => this.#close(true);
    parts.foot.second.tapped = () => this.#close(false);
    const { page, flyNode } = this.#page;
    for (const node of [title, buttons]) {
      node.active = true;
      // Below `flyNode`, so that the editor doesn't hide flying pictures.
      page.add(node, page.children.indexOf(flyNode));
    }
    this.#title = title;
    this.#buttons = buttons;
    this.#age = 0;
    this.update();
  }

  protected override update(): void {
    if (!this.#before || !this.#title || !this.#buttons) return;
    this.#age = Math.min(ENTRY.ticks, this.#age + 1);
    const away = (1 - this.#age / ENTRY.ticks) ** 2;
    const { height } = Main.node;
    this.#title.y = height / 2 - Global.topDis + ENTRY.title * away;
    this.#buttons.y = Global.bottomDis - height / 2 - ENTRY.buttons * away;
  }
}
