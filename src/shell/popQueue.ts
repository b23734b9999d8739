import type { PopName } from '../contracts/shell.ts';
import type { Node } from '../engine/node.ts';
import { AD, GameAudio, Global, game } from '../singletons.ts';

type OnShow = (node: Node | undefined) => void;

interface Entry {
  target: PopName;
  func: OnShow | undefined;
}

/** Popups of which a second one has nothing new to say. */
const SINGLE: ReadonlySet<PopName> = new Set(['dieTip', 'getOffLineMoney', 'getNewPlayerGift', 'yesOrNo']);

/** These bring an entrance of their own. */
const OWN_ENTRANCE: ReadonlySet<PopName> = new Set(['getNewPao', 'showGetMoneyNode']);

export interface QueueHost {
  /** The popup's node, if its screen exists. */
  nodeOf(name: PopName): Node | undefined;
  /** Something covers the battle page, or it isn't in front. */
  blocked(): boolean;
  /** A popup that has no screen yet will never come; what waits for it goes on. */
  dropped(name: PopName): void;
}

/** Popups that may wait their turn: one at a time, on the free battle page. */
export class PopQueue {
  readonly #host: QueueHost;
  readonly #waiting: Entry[] = [];
  #hiding = false;
  target: Node | undefined;

  constructor(host: QueueHost) {
    this.#host = host;
  }

  has(name: PopName): boolean {
    return this.#waiting.some((entry) => entry.target === name);
  }

  add(name: PopName, func?: OnShow, toFront = false): void {
    if (SINGLE.has(name) && (this.has(name) || this.target?.name === name || this.#host.nodeOf(name)?.active)) return;
    if (toFront) this.#waiting.unshift({ target: name, func });
    else this.#waiting.push({ target: name, func });
    if (!this.target) this.show();
  }

  show(): void {
    if (this.target || this.#waiting.length === 0 || this.#host.blocked()) return;
    // Out of the queue first: its action may queue another.
    const { target: name, func } = this.#waiting.shift()!;
    if (name === 'showGetMoneyNode') {
      func?.(undefined);
      game?.hidePaoDetails();
      return;
    }
    const node = this.#host.nodeOf(name);
    if (!node) {
      this.#host.dropped(name);
      return;
    }
    this.target = node;
    node.active = true;
    func?.(node);
    const bg = node.find('bg');
    if (bg && !OWN_ENTRANCE.has(name)) Global.showAct(bg);
    game?.hidePaoDetails();
  }

  hide(withSound = false): void {
    const node = this.target;
    if (this.#hiding || !node) return;
    if (withSound) GameAudio?.playEff('btn');
    this.#hiding = true;
    AD?.hideBanner();
    const done = () => {
      node.active = false;
      this.target = undefined;
      this.#hiding = false;
    };
    const bg = node.find('bg');
    if (bg) Global.hideAct(bg, done);
    else done();
  }
}
