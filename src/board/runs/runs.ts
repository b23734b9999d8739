import { tip } from '../../core/tip.ts';
import { vipOpens } from '../../core/vip.ts';
import { Component } from '../../engine/component.ts';
import { Global, Main, publish, runs } from '../../singletons.ts';
import { TimedRun } from './timedRun.ts';

/** Whoever has the VIP level for it has double speed, or triple, without end. */
export function startVipSpeed(): boolean {
  if (!vipOpens('doubleSpeed')) return false;
  runs.doubleSpeed.add(Number.POSITIVE_INFINITY, vipOpens('tripleSpeed') ? 2 : 1);
  return true;
}

/** All boosts and automatic modes. Boosts run down here; the automatic modes count their own steps. */
export class Runs extends Component {
  readonly #boosts = {
    doubleDamage: new TimedRun({ saved: 'doubleDamageTime', ended: () => tip('双倍伤害已到期') }),
    doubleSpeed: new TimedRun({
      ended() {
        if (!startVipSpeed()) tip(Global.payGame ? '双倍速度已到期' : '双倍速度体验时间已到期', 3);
      },
    }),
    addTimeReduce: new TimedRun({ saved: 'addTimeReduceTime' }),
  };

  constructor() {
    super();
    publish('runs', { ...this.#boosts, autoAdd: new TimedRun(), autoCompose: new TimedRun() });
  }

  /** The page shows: the player's records are there. */
  protected override load(): void {
    startVipSpeed();
    this.every(1, () => {
      if (Main.onShowKey) return;
      for (const boost of Object.values(this.#boosts)) boost.step(1);
    });
  }
}
