import { tip } from '../../core/tip.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { Component } from '../../engine/component.ts';
import { Global, Main, publish, runs } from '../../singletons.ts';
import { TimedRun } from './timedRun.ts';

/** Starts permanent double or triple speed if the player's VIP level includes it. Returns whether it does. */
export function startVipSpeed(): boolean {
  if (!hasVipFeature('doubleSpeed')) return false;
  runs.doubleSpeed.add(Number.POSITIVE_INFINITY, hasVipFeature('tripleSpeed') ? 2 : 1);
  return true;
}

/** All boosts and automatic modes. The boosts count down here, the automatic modes in `AutoPlay`. */
export class Runs extends Component {
  readonly #boosts = {
    doubleDamage: new TimedRun({ saved: 'doubleDamageTime', ended: () => tip('双倍伤害已到期') }),
    doubleSpeed: new TimedRun({
      ended() {
        if (!startVipSpeed()) tip(Global.payGame ? '双倍速度已到期' : '双倍速度体验时间已到期', { timeScale: 3 });
      },
    }),
    addTimeReduce: new TimedRun({ saved: 'addTimeReduceTime' }),
  };

  constructor() {
    super();
    publish('runs', { ...this.#boosts, autoAdd: new TimedRun(), autoCompose: new TimedRun() });
  }

  /** Runs when the page is shown, because the player's records are loaded by then. */
  protected override load(): void {
    startVipSpeed();
    this.every(1, () => {
      if (Main.onShowKey) return;
      for (const boost of Object.values(this.#boosts)) boost.step(1);
    });
  }
}
