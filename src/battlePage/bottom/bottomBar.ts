import type { BottomApi } from '../../contracts/battlePage.ts';
import type { PageIndex } from '../../contracts/shell.ts';
import { PAGE } from '../../data/pages.ts';
import { Component } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { composeBoxs, GameAudio, Global, game, Main, monsters, PlayerInfo, publish } from '../../singletons.ts';
import { onTap } from '../../ui/tap.ts';
import { bindRedDot } from '../../ui/watchRecords.ts';
import { REFILL_STEP } from '../rules/charges.ts';
import { type BarParts, INNER_BUTTON_X, pageButtons } from './barLayout.ts';
import { bottomInset } from './bottomInset.ts';
import { BuildCharges } from './buildCharges.ts';
import { PackBubble } from './packBubble.ts';
import { PAGE_RED_DOTS } from './pageRedDots.ts';
import { RainbowEffects } from './rainbowEffects.ts';
import { Rainbow } from './rainbowTime.ts';

/** The bottom bar: switches between pages, refills the building charges and starts rainbow time. */
export class BottomBar extends Component implements BottomApi {
  nowPage: PageIndex = PAGE.battle;
  loaded = false;
  addBoxLick = false;
  readonly #parts: BarParts;
  #height = 0;
  readonly #charges: BuildCharges;
  readonly #rainbow: Rainbow;
  readonly #pack = new PackBubble();

  /** `flyNode` is the layer above the battle page. */
  constructor(parts: BarParts, flyNode: Node) {
    super();
    this.#parts = parts;
    this.#charges = new BuildCharges(parts);
    this.#rainbow = new Rainbow(parts.buildBtn, new RainbowEffects(flyNode, parts.buildBtn));
    publish('bottom', this);
  }

  protected override load(): void {
    const { buildBtn, battleBtn } = this.#parts;
    for (const [page, button] of pageButtons(this.#parts)) button.tapped = () => this.btnEvent(undefined, page);
    buildBtn.tapped = () => this.btnEvent(undefined, PAGE.battle);
    onTap(battleBtn, () => this.btnEvent(undefined, PAGE.battle), { sound: null });
    buildBtn.gaugeTapped = () => this.#rainbow.tap();
  }

  init(): void {
    const { userData } = PlayerInfo;
    this.loaded = true;
    this.setAddCd();
    this.setAddNum();
    this.#parts.buildBtn.charge = 1;
    this.#rainbow.drawGauge();
    if (userData.addNum < Global.addBoxMaxNum) this.startAddSchedule();
    this.startFrameProgress();
    this.#connectRedDots();
    this.#parts.store.addComponent(this.#pack);
    this.every(REFILL_STEP, () => {
      this.#rainbow.step();
      this.#charges.step();
    });
    this.every(0.1, () => this.#charges.stepFree());
    this.every(1, () => this.#rainbow.fill());
  }

  protected override update(): void {
    const width = Main.node.width + Global.widthOffset;
    const { height } = Main.node;
    const { bar, foot, stripes } = this.#parts;
    // Only update the layout if the size has changed, for example because the device was rotated.
    if (bar.width === width && this.#height === height) return;
    this.#height = height;
    this.node.y = bottomInset(height) - height / 2;
    bar.width = width;
    foot.width = width;
    stripes.width = width;
  }

  /* Pages */

  btnEvent(event: 'home' | undefined, page: PageIndex): void {
    game.hidePaoDetails();
    if (!this.loaded || game.editing || game.paoChanging) return;
    if (page === this.nowPage) {
      if (page === PAGE.battle && !this.addBoxLick) {
        game.leftWindowIn('noMusic');
        this.autoAddBox();
      }
      return;
    }
    // Stay on the battle page while a popup or a video is pending, unless a special fight (`home`) turns the page.
    const busy = event !== 'home' && this.nowPage === PAGE.battle && (monsters.pauseStage || game.key);
    if (busy || Main.acting) return;
    game.leftWindowIn('noMusic', 'turnPage');
    if (page === PAGE.battle) monsters.endDelay('page');
    else this.#leavePage();
    // Special fights turn the page automatically, so there was no tap to play a sound for.
    if (event !== 'home') GameAudio?.playEff('bottomBtn');
    this.nowPage = page;
    Main.turnPage(page);
    this.#updateButtons();
  }

  #leavePage(): void {
    if (this.nowPage === PAGE.battle) composeBoxs.clsSelect();
    this.#parts.buildBtn.reset();
    // The current wave continues, but the next one waits until the player returns.
    monsters.delayWave('page');
  }

  #updateButtons(): void {
    const parts = this.#parts;
    const inBattle = this.nowPage === PAGE.battle;
    parts.buildBtn.active = inBattle;
    parts.battleBtn.active = !inBattle;
    for (const [page, button] of pageButtons(parts)) {
      button.chosen = page === this.nowPage;
      if (page === this.nowPage) button.redDot = false;
    }
    const inner = inBattle ? INNER_BUTTON_X.battle : INNER_BUTTON_X.elsewhere;
    parts.research.x = -inner;
    parts.trials.x = inner;
  }

  /** Shows red dots on page buttons, except for the open page and for the store under its speech bubble. */
  #connectRedDots(): void {
    for (const [page, button] of pageButtons(this.#parts)) {
      const hasRedDot = PAGE_RED_DOTS[page];
      if (hasRedDot)
        bindRedDot(button, () => page !== this.nowPage && !(page === PAGE.store && this.#pack.shown) && hasRedDot());
    }
  }

  /* Building */

  autoAddBox(source?: 'auto', silent?: boolean): void {
    this.#charges.autoAddBox(source, silent);
  }

  setAddCd(): void {
    this.#charges.setAddCd();
  }

  setAddNum(): void {
    this.#charges.setAddNum();
  }

  startAddSchedule(): void {
    this.#charges.startAddSchedule();
  }

  clsAddSchedule(): void {
    this.#charges.clsAddSchedule();
  }

  startFrameProgress(): void {
    this.#charges.startFrameProgress();
  }

  restartFrameProgress(): void {
    this.#charges.restartFrameProgress();
  }

  /* Rainbow time */

  get rainbowing(): boolean {
    return this.#rainbow.running;
  }

  drawGauge(): void {
    this.#rainbow.drawGauge();
  }

  autoRainbow(): void {
    if (this.#rainbow.isDue && composeBoxs.checkCanAdd()) this.startRainbowTIme();
  }

  startRainbowTIme(): void {
    if (!composeBoxs.checkCanAdd()) {
      composeBoxs.showFull();
      return;
    }
    this.#charges.restart();
    this.#rainbow.start();
  }

  hideRainbow(): void {
    this.#rainbow.end();
  }
}
