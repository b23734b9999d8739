import { resManager } from '../core/resManager.ts';
import { Component } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';
import { tween } from '../engine/tween.ts';
import { CrossInterface, QXNativeAdMgr } from '../host/kit.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { onTap } from '../ui/tap.ts';
import type { StartParts } from './startLayout.ts';

/** Fetches the code of the scene that follows. */
export type NextScene = () => Promise<(stage: Stage) => Node>;

/** Until the first answer comes the bar creeps so far, in percents. */
const CREEP = 25;
const RETRY = 1;

/** Loads the game behind the start-up scene: first the bar, then the button. */
export class Loading extends Component {
  readonly #parts: StartParts;
  readonly #stage: Stage;
  readonly #next: NextScene;
  #percent = 1;
  #answered = false;
  #leaving = false;

  constructor(parts: StartParts, stage: Stage, next: NextScene) {
    super();
    this.#parts = parts;
    this.#stage = stage;
    this.#next = next;
  }

  protected override load(): void {
    CrossInterface.init();
    // There is no server to ask: whoever holds the device is its one player.
    PlayerInfo.openId = 1;
    const { gift, agreement, privacy } = this.#parts;
    onTap(gift, () => CrossInterface.shortCut());
    onTap(agreement, () => CrossInterface.showQXTxtNode(1));
    onTap(privacy, () => CrossInterface.showQXTxtNode(0));
    const creep = this.every(0.1, () => {
      if (this.#answered) creep();
      else this.#show(Math.min(CREEP, this.#percent + 2));
    });
    this.#show(this.#percent);
    void this.#fetch();
  }

  #show(percent: number): void {
    this.#percent = percent;
    const { fill, percent: text } = this.#parts;
    text.text = `${percent}%`;
    // The round ends need their room.
    fill.width = Math.max(fill.height, 3.94 * percent);
  }

  async #fetch(): Promise<void> {
    const scene = this.#next().catch(() => undefined);
    const bundle = await resManager.bundle('game', (share) => {
      this.#answered = true;
      this.#show(Math.max(this.#percent, Math.floor(CREEP + (100 - CREEP) * share)));
    });
    const create = await scene;
    if (this.ended) return;
    if (bundle && create) this.#offer(create);
    else this.after(RETRY, () => void this.#fetch());
  }

  #offer(create: (stage: Stage) => Node): void {
    const { progress, startBtn, face } = this.#parts;
    progress.active = false;
    startBtn.active = true;
    Global.showAct(startBtn);
    tween(face).to(0.7, { scale: 1.03 }, 'sineInOut').to(0.7, { scale: 1 }, 'sineInOut').repeat().start();
    const { NATIVE_PLACE_TYPE, NATIVE_BANNER_STYLE } = QXNativeAdMgr;
    CrossInterface.showNativeBanner(NATIVE_PLACE_TYPE.START, NATIVE_BANNER_STYLE.TWO);
    onTap(startBtn, () => this.#leave(create));
    performance.mark('start button');
  }

  #leave(create: (stage: Stage) => Node): void {
    if (this.#leaving) return;
    this.#leaving = true;
    CrossInterface.showStartBox(() => {
      CrossInterface.applyPermissions();
      this.#stage.play(create(this.#stage));
    });
  }
}
