import { tip } from '../../core/tip.ts';
import { Component } from '../../engine/component.ts';
import { bottom, Global, publish } from '../../singletons.ts';
import { TimedRun } from './timedRun.ts';

/** All boosts and automatic modes. Boosts run down here; the automatic modes count their own steps. */
export class Runs extends Component {
  readonly #boosts = {
    doubleDamage: new TimedRun({ saved: 'doubleDamageTime', ended: () => tip('双倍伤害已到期') }),
    doubleSpeed: new TimedRun({
      ended: () => tip(Global.payGame ? '双倍速度已到期' : '双倍速度体验时间已到期', 3),
    }),
    addTimeReduce: new TimedRun({ saved: 'addTimeReduceTime', ended: () => bottom.setAddCd() }),
  };

  constructor() {
    super();
    publish('runs', { ...this.#boosts, autoAdd: new TimedRun(), autoCompose: new TimedRun() });
  }

  protected override load(): void {
    this.every(1, () => {
      for (const boost of Object.values(this.#boosts)) boost.step(1);
    });
  }
}
