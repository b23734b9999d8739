import { BOARD_TEXT } from '../../data/mergeGrid.ts';
import { PAGE } from '../../data/pages.ts';
import { bottom, composeBoxs, GameAudio, Global, game, Main, PlayerInfo, runs } from '../../singletons.ts';
import { isAutomationAllowed } from '../auto/pauses.ts';
import {
  type FreeClock,
  freeClock,
  RAINBOW_STEPS,
  REFILL_STEP,
  type Refill,
  refillSteps,
  stepFreeClock,
  stepRefill,
} from '../rules/charges.ts';
import type { BarParts } from './barLayout.ts';

/**
 * The charges for building cannons, which are refilled one by one, and the free cannon that comes at regular intervals.
 */
export class BuildCharges {
  readonly #parts: BarParts;
  readonly #refill: Refill = { time: 0, running: false };
  /** Number of steps until the next charge. */
  #refillSteps = 0;
  #free: FreeClock | undefined;
  #hadSpace = true;

  constructor(parts: BarParts) {
    this.#parts = parts;
  }

  /** Updates the refill time after a technology has changed it. */
  setAddCd(): void {
    this.#refillSteps = refillSteps(Global.addBoxDisCd);
  }

  setAddNum(): void {
    this.#parts.buildBtn.count = `${PlayerInfo.userData.addNum}/${Global.addBoxMaxNum}`;
  }

  startAddSchedule(): void {
    this.#refill.running = true;
  }

  clsAddSchedule(): void {
    this.#refill.running = false;
  }

  /** Restarts the progress towards the next charge. */
  restart(): void {
    this.#refill.time = 0;
  }

  /** Called 20 times a second. */
  step(): void {
    const { userData } = PlayerInfo;
    const { buildBtn } = this.#parts;
    const fast = runs.addTimeReduce.on;
    const usualSteps = fast ? this.#refillSteps / 2 : this.#refillSteps;
    const steps = bottom.rainbowing ? RAINBOW_STEPS : usualSteps;
    buildBtn.fast = fast;
    if (this.#refill.running) {
      buildBtn.charge = this.#refill.time / steps;
      if (stepRefill(this.#refill, userData, Global.addBoxMaxNum, steps)) this.#chargeAdded();
    }
    const isEmpty = userData.addNum <= 0 && !bottom.rainbowing;
    buildBtn.wait = isEmpty ? Math.max(1, Math.ceil((steps - this.#refill.time) * REFILL_STEP)) : 0;
  }

  #chargeAdded(): void {
    this.setAddNum();
    if (!bottom.rainbowing) this.#parts.buildBtn.bounce();
    PlayerInfo.saveUserData('userData');
  }

  /** Builds a cannon if there is a charge. Sounds and animations only play on the battle page. */
  autoAddBox(source?: 'auto', silent = false): void {
    const { buildBtn } = this.#parts;
    const built = PlayerInfo.userData.addNum > 0 && composeBoxs.addBoxBtn(false, source);
    if (bottom.nowPage !== PAGE.battle) return;
    if (!built) buildBtn.refuse();
    // If automatic building fails, for example because the grid is full, it plays no sound.
    if (!silent && (built || !source)) GameAudio?.playEff(built ? 'add' : 'refused');
    buildBtn.press();
    if (built && !source) buildBtn.strike();
    if (!bottom.rainbowing) buildBtn.flash();
  }

  startFrameProgress(): void {
    if (PlayerInfo.userData.firstGame) return;
    this.#free = freeClock(Global.stoneBuff.enlistTime);
    this.#drawFree();
  }

  restartFrameProgress(): void {
    if (this.#free) this.#free = freeClock(Global.stoneBuff.enlistTime, this.#free.elapsed);
  }

  /** Called ten times a second. */
  stepFree(): void {
    if (!this.#free || bottom.addBoxLick || game.pvpWindow || !isAutomationAllowed()) return;
    if (stepFreeClock(this.#free)) this.#buildFree();
    this.#drawFree();
  }

  #buildFree(): void {
    const hasSpace = composeBoxs.checkCanAdd();
    if (hasSpace) composeBoxs.addBoxBtn(true);
    else if (this.#hadSpace && bottom.nowPage === PAGE.battle && !Main.covered) {
      Main.showFlowTip(BOARD_TEXT.freeBuildFailed);
    } else return;
    // Show the message only once, until there is space again.
    this.#hadSpace = hasSpace;
  }

  #drawFree(): void {
    const { free, bar } = this.#parts;
    free.width = bar.width;
    free.share = this.#free!.elapsed / this.#free!.period;
  }
}
