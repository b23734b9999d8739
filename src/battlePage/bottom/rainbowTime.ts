import { isOpen } from '../../core/features.ts';
import { addQuestNum } from '../../core/quests.ts';
import { tip } from '../../core/tip.ts';
import { bottom, composeBoxs, Global, Guide, game, Main, monsters, PlayerInfo, runs } from '../../singletons.ts';
import { isAutomationAllowed } from '../auto/pauses.ts';
import { addRainbowExp, type RainbowTime, rainbowTip, startRainbow, stepRainbow } from '../rules/rainbow.ts';
import type { BuildButton } from './buildButton.ts';
import type { RainbowEffects } from './rainbowEffects.ts';

/**
 * Rainbow time: the gauge around the build button fills over time. When it is full, it gives some seconds in which
 * charges are refilled very fast.
 */
export class Rainbow {
  readonly #button: BuildButton;
  readonly #effects: RainbowEffects;
  #time: RainbowTime | undefined;

  constructor(button: BuildButton, effects: RainbowEffects) {
    this.#button = button;
    this.#effects = effects;
  }

  get running(): boolean {
    return this.#time !== undefined;
  }

  /** Updates the gauge. It is empty until the feature is unlocked, whatever the saved value is. */
  drawGauge(): void {
    const { rainbowExp } = PlayerInfo.userData;
    this.#button.gauge = isOpen('rainbow') ? rainbowExp / Global.rainbowExpMax : 0;
    this.#button.full = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax) === undefined;
  }

  /** Called once a second. */
  fill(): void {
    if (this.#time || Guide?.node.active) return;
    addRainbowExp(PlayerInfo.userData, Global.rainbowExpMax);
    this.drawGauge();
  }

  /** Whether rainbow time can start now: the gauge is full, and no window or popup is in the way. */
  get isDue(): boolean {
    const full = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax) === undefined;
    return full && !this.#time && !Guide?.node.active && this.#canStart;
  }

  get #canStart(): boolean {
    return isAutomationAllowed() && !Main.covered && !monsters.pauseStage;
  }

  /** Handles a tap on the gauge. */
  tap(): void {
    game.hidePaoDetails();
    if (this.#time) return;
    const missing = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax);
    if (missing) tip(missing);
    else if (!this.#canStart) return;
    else if (Global.payGame || runs.autoCompose.on || !composeBoxs.checkCanAdd()) bottom.startRainbowTIme();
    else Main.open('rainbowTipNode');
  }

  start(): void {
    game.leftWindowIn('noMusic');
    this.#time = startRainbow(PlayerInfo.userData, Global.rainBowTime);
    this.#button.full = false;
    this.#button.gauge = 1;
    this.#effects.start();
    addQuestNum('rainbow');
    PlayerInfo.saveUserData('userData');
  }

  /** Called 20 times a second. Time stops while an automatic popup is open. */
  step(): void {
    if (!this.#time || Main.popTarget) return;
    const { over, flash, mask } = stepRainbow(this.#time);
    this.#button.gauge = this.#time.left / this.#time.total;
    if (flash) this.#button.flash();
    if (over) this.end();
    else this.#effects.setGlow(mask);
  }

  end(): void {
    if (!this.#time) return;
    this.#time = undefined;
    this.#effects.end();
    this.drawGauge();
  }
}
