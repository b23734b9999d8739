import { tip } from '../../core/tip.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { TICKS_PER_SECOND } from '../../engine/clock.ts';
import { Component } from '../../engine/component.ts';
import { bottom, composeBoxs, Global, PlayerInfo, runs } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import { type AutoMode, startAuto, VIP_NAMES } from './autoModes.ts';
import { pauseOf } from './pauses.ts';
import { showRun } from './runLight.ts';

/** Ticks between two cannons, by the number of active month cards. */
const BUILD_PERIOD = [120, 50, 20] as const;
const MERGE_PERIOD = TICKS_PER_SECOND / 2;
/** Ticks of automatic building after which a month card also starts rainbow time automatically. */
const RAINBOW_FROM = 10 * TICKS_PER_SECOND;

const monthCards = (): 0 | 1 | 2 => ((Global.yk0 ? 1 : 0) + (Global.yk1 ? 1 : 0)) as 0 | 1 | 2;

/** Builds and merges cannons for the player while the automatic modes run. */
export class AutoPlay extends Component {
  readonly #page: BattlePage;
  /** Ticks since each mode was started. The first cannon is built immediately. */
  #buildTicks = 0;
  #mergeTicks = 0;

  constructor(page: BattlePage) {
    super();
    this.#page = page;
  }

  protected override load(): void {
    showRun(this.#page.autoAddBtn, runs.autoAdd, 'minutes');
    showRun(this.#page.autoComposeBtn, runs.autoCompose, 'minutes');
    for (const mode of ['autoAdd', 'autoCompose'] as const) if (hasVipFeature(VIP_NAMES[mode])) startAuto(mode);
  }

  protected override update(): void {
    this.#build();
    this.#merge();
  }

  #build(): void {
    if (!runs.autoAdd.on) this.#buildTicks = 0;
    else if (!pauseOf('autoAdd')) {
      const cards = monthCards();
      const due = this.#buildTicks % BUILD_PERIOD[cards] === 0;
      if (due && !bottom.addBoxLick && PlayerInfo.userData.addNum > 0) bottom.autoAddBox('auto', cards === 2);
      if (++this.#buildTicks % TICKS_PER_SECOND > 0) return;
      // A month card also starts rainbow time, so that the player needn't watch its gauge.
      if (cards > 0 && this.#buildTicks >= RAINBOW_FROM) bottom.autoRainbow();
      this.#countDown('autoAdd', 1);
    }
  }

  #merge(): void {
    const pause = runs.autoCompose.on ? pauseOf('autoCompose') : 'pause';
    if (pause === 'pause' || ++this.#mergeTicks % MERGE_PERIOD > 0) return;
    if (!pause) composeBoxs.mergePairs();
    this.#countDown('autoCompose', MERGE_PERIOD / TICKS_PER_SECOND);
  }

  #countDown(mode: AutoMode, seconds: number): void {
    runs[mode].step(seconds);
    if (runs[mode].on) return;
    // The player may have reached the VIP level for the mode in the meantime.
    if (hasVipFeature(VIP_NAMES[mode])) startAuto(mode);
    else if (Global.payGame && mode === 'autoCompose') tip('自动合成和打造体验时间已到期', { timeScale: 3 });
  }
}
