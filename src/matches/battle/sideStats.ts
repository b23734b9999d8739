import { GameAudio } from '../../singletons.ts';
import { FlightTarget } from '../../ui/flightTarget.ts';
import { SECOND } from '../core/constants.ts';
import type { Side } from '../core/side.ts';
import type { BattleParts } from './battleLayout.ts';
import { pop } from './buttonEffects.ts';

const WARNING = '#FF6A5A';
const NORMAL = '#FFFFFF';
/**
 * Ticks between two colours of the monster warning: with many monsters, and in the last seconds before the side loses.
 */
const BLINK = { many: 27, losing: 9 };

/**
 * Displays the hit points, monsters, stock and silver of a side. Texts are only set when their numbers have changed.
 */
export class SideStats {
  /** Targets for flying silver and monsters. */
  readonly silverTarget: FlightTarget;
  readonly stockTarget: FlightTarget;
  readonly #side: Side;
  readonly #isOwn: boolean;
  readonly #alarm: BattleParts['meAlarm'];
  readonly #life: BattleParts['meLife'];
  readonly #monsters: BattleParts['meMonsters'];
  readonly #stock: BattleParts['meStock'];
  readonly #silver: BattleParts['meSilver'];
  readonly #shown = { hp: -1, monsters: -1, stock: -1, silver: -1, left: 0, warned: false };
  #ticks = 0;

  constructor(parts: BattleParts, name: 'me' | 'other', side: Side) {
    this.#side = side;
    this.#isOwn = name === 'me';
    this.#alarm = parts.meAlarm;
    this.#life = parts[`${name}Life`];
    this.#monsters = parts[`${name}Monsters`];
    this.#stock = parts[`${name}Stock`];
    this.#silver = parts[`${name}Silver`];
    this.silverTarget = new FlightTarget(() => this.#silver.toWorld(), this.#silver.icon);
    this.stockTarget = new FlightTarget(() => this.#stock.toWorld(), this.#stock.icon);
  }

  tick(): void {
    const { hp, monsterCount, stock, silver, match } = this.#side;
    const shown = this.#shown;
    if (hp !== shown.hp) {
      shown.hp = hp;
      this.#life.show(hp);
    }
    if (monsterCount !== shown.monsters) {
      shown.monsters = monsterCount;
      this.#monsters.text = `${monsterCount}/${match.record.monsterMax}`;
    }
    if (stock !== shown.stock) {
      shown.stock = stock;
      this.#stock.text = `库存${stock}`;
    }
    if (silver !== shown.silver) {
      shown.silver = silver;
      this.#silver.text = silver;
    }
    this.#life.beat();
    this.#showWarning();
  }

  /** Shows the seconds until the side loses because of too many monsters. */
  #showOverflow(left: number): void {
    if (left === this.#shown.left) return;
    this.#shown.left = left;
    const alarm = this.#alarm;
    alarm.active = left > 0;
    if (left === 0) return;
    alarm.text = `怪物过多！${left}`;
    GameAudio?.playEff('pvp_daojishi');
    pop(alarm, 1.3);
  }

  /** Makes the number of monsters blink when it gets close to the limit. */
  #showWarning(): void {
    const { monsterCount, overflowTimer, match } = this.#side;
    const { monsterMax, monsterJGPer } = match.record;
    const isLosing = overflowTimer > 0 && !match.loser;
    if (this.#isOwn) this.#showOverflow(isLosing ? Math.ceil(overflowTimer / SECOND) : 0);
    const many = isLosing || monsterCount >= Math.round(monsterMax * monsterJGPer);
    const warned = many && Math.floor(++this.#ticks / (isLosing ? BLINK.losing : BLINK.many)) % 2 === 0;
    if (warned === this.#shown.warned) return;
    this.#shown.warned = warned;
    this.#monsters.colour = warned ? WARNING : NORMAL;
  }
}
