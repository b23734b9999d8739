/*
 * Runs the battle page tick by tick and gives the rest of the game one object, published as
 * `game`, to reach it through. `load` wires the buttons and sets the first states; after that each
 * `update` arranges the page if the screen or field changed, advances the battle, moves the flying
 * numbers and refreshes the counters. Most other methods pass their call on to the helpers built
 * in the constructor, to the field or to the left menu. The amounts themselves live in
 * `PlayerInfo`; here only the values last drawn are kept.
 */
import type { GameApi, RewardAmount, RewardKind } from '../../contracts/board.ts';
import type { WindowApi } from '../../contracts/shell.ts';
import { decodeNum } from '../../core/encoding.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum, GridRecord, MapRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { Component } from '../../engine/component.ts';
import type { Node, Point } from '../../engine/node.ts';
import { boxsMap, composeBoxs, Global, Main, monsters, PlayerInfo, publish, stageAct } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { type BattlePage, rowHeights } from '../battlePage.ts';
import { bottomInset } from '../bottom/bottomInset.ts';
import * as pieces from '../rules/board.ts';
import { placeSides, showOpened } from './buttons.ts';
import { DefeatFlash } from './defeatFlash.ts';
import { Target } from './flyIns.ts';
import { getGiftAct } from './giftList.ts';
import { preGet } from './grants.ts';
import { HitNumbers } from './hitNumbers.ts';
import { checkIsNewPao } from './newKinds.ts';
import { questWaits, sharingWaits } from './points.ts';
import { Rewards } from './rewards.ts';

/** Where the ground begins below the row of tabs. */
const GROUND = -29;

/** Upper edge of the field's plate over its middle. */
const FIELD_TOP = 336;

const coming = (): void => tip('敬请期待');

/** The battle page: it drives the battle, shows what the player owns and lets every gain fly to its place. */
export class MainGame extends Component implements GameApi {
  /**
   * Added to 1 for each step of the battle: 0 hands `updateDo` 1, and 1 hands it 2.
   */
  doubleSpeed = 0;
  doubleDamage = false;
  gameOver = false;
  editing = false;
  paoChanging = false;
  /**
   * `getGiftAct` sets it while pieces fly to their tabs and clears it when the last one has
   * landed.
   */
  gifting = false;
  key = false;
  tiaoguo = false;
  ufoKey = false;
  tiaozhanWindow?: WindowApi;

  /**
   * `getGiftAct` and `preGet` work through the singletons, not `this`; `preGet` comes back to
   * `checkIsNewPao` by way of `game`.
   */
  readonly getGiftAct = getGiftAct;
  readonly preGet = preGet;
  readonly checkIsNewPao = checkIsNewPao;

  readonly #page: BattlePage;
  readonly #numbers: HitNumbers;
  readonly #rewards: Rewards;
  readonly #mergeLights = new MergeLights('composeParticle');
  readonly #defeat: DefeatFlash;
  /**
   * Undefined until first drawn, so the first `setMoney` writes the gold.
   */
  #money: BigNum | undefined;
  #diamond: string | undefined;
  /** Screen and field that the page was arranged for. */
  readonly #fitted = { height: 0, widthOffset: 0, topDis: 0, mapIndex: -1 };

  /**
   * The page must be stored before `#targets` reads it. Publishing comes last, so whoever finds
   * `game` gets one whose helpers exist.
   */
  constructor(page: BattlePage) {
    super();
    this.#page = page;
    this.#numbers = new HitNumbers(page.numberNode);
    this.#rewards = new Rewards(page.flyNode, this.#targets());
    this.#defeat = new DefeatFlash(page.flyNode);
    page.flyNode.add(this.#mergeLights);
    publish('game', this);
  }

  /**
   * Places are handed over as functions because the rows move whenever `setUI` runs; a fixed point
   * would go stale. y counts upward from the middle of the screen: at a height of 1280 crystals
   * leave at 640 + 50 = 690.
   */
  #targets() {
    const { page, gold, diamond, menuBtn } = this.#page;
    const at = (node: Node) => new Target(() => node.toWorld({ x: 0, y: 0 }, page), node);
    const bag = at(menuBtn);
    return {
      coin: at(gold.icon),
      diamond: at(diamond.icon),
      // Crystals have no counter here: they leave over the upper edge.
      gem: new Target(() => ({ x: 200, y: Main.node.height / 2 + 50 })),
      suiPian: bag,
      bag,
    };
  }

  protected override load(): void {
    this.#wireButtons();
    this.setLock(PlayerInfo.userData.bestStage + 1);
    this.updateSharePoint();
    this.timerDo();
    // `setLock` has already checked the quests once; this repeats the check for what changes
    // later.
    this.every(10, () => this.#checkQuests());
  }

  #wireButtons(): void {
    const { leftMenu, menuBtn, sortBtn, ...page } = this.#page;
    for (const button of [
      page.doubleDamageBtn,
      page.questBtn,
      page.doubleSpeedBtn,
      page.activityBtn,
      page.formationBtn,
      page.setBtn,
      page.autoAddBtn,
      page.autoComposeBtn,
      page.fastAddBtn,
    ]) {
      button.tapped = coming;
    }
    menuBtn.tapped = () => {
      if (leftMenu.isOut) leftMenu.slideIn();
      else leftMenu.slideOut();
    };
    leftMenu.chosen = coming;
    leftMenu.waits = (something) => {
      menuBtn.point = something;
    };
    sortBtn.tapped = () => composeBoxs.sortBtn();
  }

  /**
   * The page is fitted first, so that numbers shown by this step of the battle meet the current
   * ceiling and width. During pvp the battle here stands still, while numbers and counters go on.
   */
  protected override update(): void {
    this.#fit();
    if (!Global.pvp) monsters.updateDo(1 + this.doubleSpeed);
    this.#numbers.update();
    this.setMoney();
  }

  /** The screen may turn, and the field grows with the stages. */
  #fit(): void {
    const { height } = Main.node;
    const { widthOffset, topDis } = Global;
    // It starts with height 0 and field -1, so the first tick arranges both the rows and the
    // sides.
    const fitted = this.#fitted;
    if (height !== fitted.height || widthOffset !== fitted.widthOffset || topDis !== fitted.topDis) {
      Object.assign(fitted, { height, widthOffset, topDis });
      this.setUI();
    }
    if (boxsMap.mapIndex === fitted.mapIndex) return;
    fitted.mapIndex = boxsMap.mapIndex;
    placeSides(this.#page, fitted.mapIndex);
  }

  /** Places the rows of the page on the screen. */
  setUI(): void {
    const { width, height } = Main.node;
    const page = this.#page;
    const rows = rowHeights(height, Global.topDis);
    for (const [name, y] of Object.entries(rows)) page[name as keyof typeof rows].y = y;
    // This adds to y, so it relies on the loop above having just set the row anew; otherwise every
    // call would lift it further.
    page.toolNode.y += bottomInset(height);
    page.mapBgNode.y = rows.mapNode;
    page.sideNode.y = rows.mapNode;
    page.leftMenu.y = rows.mapNode;
    // `HitNumbers` pushes damage down until its whole climb fits under this height.
    this.#numbers.ceiling = rows.mapNode + FIELD_TOP;
    this.#numbers.width = width + Global.widthOffset;
    const { groundNode } = page;
    groundNode.y = rows.midUiNode + GROUND;
    groundNode.width = width + Global.widthOffset + 4;
    // From the ground's y down to 2 beyond the lower edge, which lies at -height / 2. With a
    // height of 1280 and `midUiNode` at -271, y is -300 and the height -300 + 640 + 2 = 342.
    groundNode.height = groundNode.y + height / 2 + 2;
  }

  /** Shows the buttons that are open at a shown stage. */
  setLock(stage: number): void {
    showOpened(this.#page, stage, PlayerInfo.researchData.research3.length > 0);
    this.#checkQuests();
  }

  /** Runs every tick: a counter is written only when its record has changed. */
  setMoney(): void {
    const { money, diamond } = PlayerInfo.userData;
    // Gold is an object and compared by identity: a change must put a new one into the record,
    // since one altered in place wouldn't be drawn.
    if (money !== this.#money) {
      this.#money = money;
      this.#page.gold.text = NumMath.numToString(money);
    }
    if (diamond !== this.#diamond) {
      this.#diamond = diamond;
      this.#page.diamond.text = String(decodeNum(diamond));
    }
  }

  /**
   * With 'sdtg' the amount is ignored; only the starting point counts.
   */
  addMoney(amount: BigNum, from: Point, kind: 0 | 'sdtg' = 0): void {
    if (kind === 0) this.#rewards.addMoney(amount, from);
    else this.#rewards.dropGift(from);
  }

  addGiftMoney(kind: RewardKind, amount: RewardAmount, from?: Point, granted?: boolean, reason?: string): void {
    this.#rewards.addGiftMoney(kind, amount, from, granted, reason);
  }

  getPaoById(serial: number): GridRecord | MapRecord | undefined {
    return pieces.getPaoById(PlayerInfo.boxData, serial);
  }

  /**
   * Clears the cell on the field as well as the record. The result speaks of the record alone: it
   * is false when none was found, even if a cell was cleared.
   */
  removePaoById(serial: number): boolean {
    const cell = boxsMap.getPaoById(serial);
    if (cell) boxsMap.clsPao(cell);
    return pieces.removePaoById(PlayerInfo.boxData, serial) !== undefined;
  }

  showHitTip(
    text: string,
    at: Point,
    colour?: number,
    crit = false,
    stretch = false,
    parent?: { node: Node },
    mapScaled = false,
  ): void {
    // While `paoChanging` is set, only numbers whose parent is `Main` get through; an active
    // challenge window stops those, too.
    if ((this.paoChanging && parent !== Main) || this.tiaozhanWindow?.node.active) return;
    // `crit` wins when both flags are set.
    const form = crit ? 'crit' : stretch ? 'stretch' : 'plain';
    // The field's scale shrinks the number with it, but `HitNumbers` goes no lower than 0.64: a
    // field at 0.5 still gives 0.64.
    this.#numbers.show(text, at, colour, form, mapScaled ? boxsMap.node.scale : 1, parent?.node);
  }

  showStageTip(text: string, boss: boolean): void {
    stageAct.showTip(text, boss);
  }

  showComposePartical(x: number, y: number): void {
    this.#mergeLights.flash(x, y);
  }

  showDieRed(): void {
    this.#defeat.show();
  }

  /**
   * Turning the page uses `close` and drops the sound argument.
   */
  leftWindowIn(sound?: 'noMusic', mode?: 'turnPage'): void {
    if (mode === 'turnPage') this.#page.leftMenu.close();
    else this.#page.leftMenu.slideIn(sound);
  }

  leftWindowOut(sound?: 'noMusic'): void {
    this.#page.leftMenu.slideOut(sound);
  }

  #checkQuests(): void {
    this.#page.questBtn.point = questWaits(PlayerInfo);
  }

  updateSharePoint(): void {
    this.#page.leftMenu.point('share', sharingWaits(PlayerInfo));
  }

  /**
   * Only ever switches the point on; nothing in this class takes it off again.
   */
  showPetPoint(): void {
    this.#page.leftMenu.point('pet', true);
  }

  showLianhuaPoint(): void {
    this.#page.leftMenu.point('lianhua', true);
  }

  /** While kills pay double, the time left stands below the gold. */
  timerDo(): void {
    // A record without `doubleMoney` counts as 0 and hides the node.
    this.#page.doubleMoneyNode.active = (PlayerInfo.userData.doubleMoney ?? 0) > 0;
  }

  /* What the answers to these will show has no place on the page yet. */
  hidePaoDetails(): void {}
  updateOtherPageMoney(): void {}
  updateCreazy(): void {}
}
