import { isOpen } from '../../core/features.ts';
import { addQuestNum } from '../../core/quests.ts';
import { tip } from '../../core/tip.ts';
import { bottom, composeBoxs, Global, Guide, game, Main, monsters, PlayerInfo, runs } from '../../singletons.ts';
import { boardWorks } from '../auto/pauses.ts';
import { addRainbowExp, type RainbowTime, rainbowTip, startRainbow, stepRainbow } from '../rules/rainbow.ts';
import type { BuildButton } from './buildButton.ts';
import type { RainbowShow } from './rainbowShow.ts';

/** The gauge around the build button fills by itself; a full one buys some seconds of charges without end. */
export class Rainbow {
  readonly #button: BuildButton;
  readonly #show: RainbowShow;
  #time: RainbowTime | undefined;

  constructor(button: BuildButton, show: RainbowShow) {
    this.#button = button;
    this.#show = show;
  }

  get running(): boolean {
    return this.#time !== undefined;
  }

  /** Until its stage the gauge is empty, whatever the record holds. */
  drawGauge(): void {
    const { rainbowExp } = PlayerInfo.userData;
    this.#button.gauge = isOpen('rainbow') ? rainbowExp / Global.rainbowExpMax : 0;
    this.#button.full = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax) === undefined;
  }

  /** Once a second. */
  fill(): void {
    if (this.#time || Guide?.node.active) return;
    addRainbowExp(PlayerInfo.userData, Global.rainbowExpMax);
    this.drawGauge();
  }

  /** The gauge is full, and nothing is in the way. */
  get isDue(): boolean {
    const full = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax) === undefined;
    return full && !this.#time && !Guide?.node.active && this.#mayStart;
  }

  get #mayStart(): boolean {
    return boardWorks() && !Main.covered && !monsters.pauseStage;
  }

  /** The gauge was tapped. */
  tap(): void {
    game.hidePaoDetails();
    if (this.#time) return;
    const missing = rainbowTip(PlayerInfo.userData, Global.rainbowExpMax);
    if (missing) tip(missing);
    else if (!this.#mayStart) return;
    else if (Global.payGame || runs.autoCompose.on || !composeBoxs.checkCanAdd()) bottom.startRainbowTIme();
    else Main.open('rainbowTipNode');
  }

  start(): void {
    game.leftWindowIn('noMusic');
    this.#time = startRainbow(PlayerInfo.userData, Global.rainBowTime);
    this.#button.full = false;
    this.#button.gauge = 1;
    this.#show.start();
    addQuestNum('rainbow');
    PlayerInfo.saveUserData('userData');
  }

  /** 20 times a second; a popup that came by itself holds the time. */
  step(): void {
    if (!this.#time || Main.popTarget) return;
    const { over, flash, mask } = stepRainbow(this.#time);
    this.#button.gauge = this.#time.left / this.#time.total;
    if (flash) this.#button.flash();
    if (over) this.end();
    else this.#show.mask(mask);
  }

  end(): void {
    if (!this.#time) return;
    this.#time = undefined;
    this.#show.end();
    this.drawGauge();
  }
}
