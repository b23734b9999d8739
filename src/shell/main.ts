import type { MainApi, PageIndex, PopName } from '../contracts/shell.ts';
import { decodeNum } from '../core/encoding.ts';
import { Component } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Global, monsters, PlayerInfo } from '../singletons.ts';
import { FlowTips } from '../ui/flowTips.ts';
import { Pages } from './pages.ts';
import { PopQueue } from './popQueue.ts';
import { battlePageCovered } from './windows.ts';

/** Steps of the start that belong to other rooms, in their order. */
export interface StartSteps {
  /** Stored records onto their defaults. */
  load(): void;
  /** Old saves into their present form, permanent buffs; wakes bar, sound and clock. */
  prepare(): void;
  /** The loading cover goes and the battle page comes. */
  enter(): void;
}

/** A popup that waits for a wave holds it; one that never comes must let it go. */
const HOLDS_WAVES: ReadonlySet<PopName> = new Set(['getBossGift', 'unlock']);

/** The heart of the game scene: brings it up step by step, then turns its pages and queues its popups. */
export class Main extends Component {
  loaded = false;
  onShowKey = false;
  netSaveDisTimeForHide = 0;
  /** Popups that the queue opens by name; each joins when its screen is built. */
  readonly popups: Partial<Record<PopName, Node>> = {};
  readonly #steps: StartSteps;
  readonly #pageNodes: readonly Node[];
  #time = 0;
  #pages!: Pages;
  #tips!: FlowTips;
  #queue!: PopQueue;

  constructor(pageNodes: readonly Node[], steps: StartSteps) {
    super();
    this.#pageNodes = pageNodes;
    this.#steps = steps;
  }

  protected override load(): void {
    this.#tips = new FlowTips(this.node);
    this.#pages = new Pages(this.#pageNodes, () => this.node.width + Global.widthOffset);
    this.#queue = new PopQueue({
      nodeOf: (name) => this.popups[name],
      blocked: battlePageCovered,
      dropped: (name) => {
        if (HOLDS_WAVES.has(name) && !this.isHavePop('getBossGift')) monsters.continuStage();
      },
    });
    for (const page of this.#pageNodes) page.active = false;
    this.after(0.2, () => {
      this.#steps.load();
      this.after(0.3, () => {
        this.#steps.prepare();
        this.loaded = true;
        this.after(0.5, () => {
          this.#steps.enter();
          this.#pageNodes[this.nowIndex].active = true;
        });
      });
    });
  }

  protected override update(): void {
    if (!this.loaded) return;
    this.#time++;
    if (this.#time % 30 === 0) this.showPop();
    if (this.#time % (60 * Global.netSaveDisTime) === 0) this.netSaveData(true);
  }

  get nowIndex(): PageIndex {
    return this.#pages.now;
  }

  get acting(): boolean {
    return this.#pages.acting;
  }

  get popTarget(): Node | undefined {
    return this.#queue.target;
  }
  set popTarget(node: Node | undefined) {
    this.#queue.target = node;
  }

  regPopFunc(name: PopName, onShow?: (node: Node | undefined) => void, toFront?: boolean): void {
    this.#queue.add(name, onShow, toFront);
  }

  showPop(): void {
    this.#queue.show();
  }

  hidePop(withSound?: boolean): void {
    this.#queue.hide(withSound);
  }

  isHavePop(name: PopName): boolean {
    return this.#queue.has(name);
  }

  showFlowTip(...tip: Parameters<MainApi['showFlowTip']>): void {
    this.#tips.show(...tip);
  }

  turnPage(page: PageIndex): void {
    this.#pages.turn(page);
  }

  /** True when the merge-room pack may be offered: it is sold until that technology has reached level 10. */
  checkHcslb(): boolean {
    return Global.payGame && !Global.cantPay && decodeNum(String(PlayerInfo.researchData.research4[1])) < 10;
  }

  /** Nothing is stored anywhere but on the device. */
  netSaveData(_due: boolean): void {}
  aldReport(_event: string, _data?: unknown): void {}
}
