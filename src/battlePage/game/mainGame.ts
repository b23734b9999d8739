import type { ForgeApi } from '../../contracts/battlePage.ts';
import { Component } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { callService } from '../../host/services.ts';
import { boxsMap, composeBoxs, Global, game, Main, monsters, PlayerInfo, runs } from '../../singletons.ts';
import { FlyingNumbers } from '../../ui/flyingNumbers.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type BattlePage, rowHeights } from '../battlePage.ts';
import { markBoosts } from '../boosts/boostMarks.ts';
import { bottomInset } from '../bottom/bottomInset.ts';
import type { FormationEditor } from '../modes/formationEditor.ts';
import { removePaoById } from '../rules/board.ts';
import { placeSides, showOpened } from './buttons.ts';

/** The main component of the battle page: runs the battle, arranges the page and holds state for other features. */
export class MainGame extends Component {
  gameOver = false;
  editing = false;
  paoChanging = false;
  forge: ForgeApi | undefined;
  gifting = false;
  key = false;
  tiaoguo = false;

  readonly #page: BattlePage;
  readonly #numbers: FlyingNumbers;
  readonly #editor: FormationEditor;
  /** Game speed that a special fight has set. */
  #fixedSpeed: number | undefined;
  /** Screen size and map for which the page was last arranged. */
  readonly #arranged = { height: 0, widthOffset: 0, topDis: 0, mapIndex: -1 };

  constructor(page: BattlePage, editor: FormationEditor) {
    super();
    this.#page = page;
    this.#editor = editor;
    this.#numbers = new FlyingNumbers(page.numberNode);
  }

  protected override load(): void {
    this.#wireButtons();
    this.setLock();
    markBoosts(this.#page);
    // Show the remaining time below the gold while kills give double gold.
    watchRecords(
      this.node,
      () => (PlayerInfo.userData.doubleMoney ?? 0) > 0,
      (running) => {
        this.#page.doubleMoneyNode.active = running;
      },
    );
  }

  #wireButtons(): void {
    const { packBtn, sortBtn, svipBtn } = this.#page;
    sortBtn.tapped = () => composeBoxs.sortBtn();
    svipBtn.tapped = () => callService((to) => to.openSvip());
    setUpPackButton(packBtn, 'losePack');
  }

  get doubleSpeed(): number {
    if (this.#fixedSpeed !== undefined) return this.#fixedSpeed;
    const { on, level } = runs.doubleSpeed;
    return on && !Global.tiaozhaning ? level : 0;
  }
  set doubleSpeed(speed: number | undefined) {
    this.#fixedSpeed = speed;
  }

  get doubleDamage(): boolean {
    return runs.doubleDamage.on;
  }

  protected override update(): void {
    this.#arrange();
    if (!game.zhandou) monsters.updateDo(1 + this.doubleSpeed);
    this.#numbers.update();
  }

  /** Arranges the page again after the screen or the map has changed. */
  #arrange(): void {
    const { height } = Main.node;
    const { widthOffset, topDis } = Global;
    const arranged = this.#arranged;
    if (height !== arranged.height || widthOffset !== arranged.widthOffset || topDis !== arranged.topDis) {
      Object.assign(arranged, { height, widthOffset, topDis });
      this.setUI();
    }
    if (boxsMap.mapIndex === arranged.mapIndex) return;
    if (arranged.mapIndex >= 0) this.#editor.invite();
    arranged.mapIndex = boxsMap.mapIndex;
    placeSides(this.#page, arranged.mapIndex);
  }

  /** Places the rows of the page on the screen. */
  setUI(): void {
    const { height } = Main.node;
    const page = this.#page;
    const rows = rowHeights(height, Global.topDis);
    for (const [name, y] of Object.entries(rows)) page[name as keyof typeof rows].y = y;
    page.toolNode.y += bottomInset(height);
    page.sideNode.y = rows.mapNode;
    page.leftMenu.y = rows.mapNode;
  }

  /** Shows the buttons of all unlocked features. */
  setLock(): void {
    showOpened(this.#page);
  }

  removePaoById(serial: number): boolean {
    const cell = boxsMap.getPaoById(serial);
    if (cell) boxsMap.clsPao(cell);
    return removePaoById(PlayerInfo.boxData, serial) !== undefined;
  }

  showHitTip(
    text: string,
    at: Point,
    colour?: number,
    crit = false,
    isGain = false,
    parent?: { node: Node },
    mapScaled = false,
  ): void {
    if (this.paoChanging && parent !== Main) return;
    this.#numbers.show(text, at, {
      colour,
      animation: crit ? 'crit' : isGain ? 'gain' : 'damage',
      field: mapScaled ? boxsMap.node : undefined,
      parent: parent?.node,
    });
  }

  getCreazyType(): 0 | 1 | 2 {
    return Global.payGame ? 0 : (PlayerInfo.userData.creazyType?.type ?? 0);
  }
}
