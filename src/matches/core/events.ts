import type { Cell } from './cell.ts';
import type { PlayerNumber } from './frame.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Why a side has lost. */
export type Reason =
  | 'arrive'
  | 'lastTime'
  | 'renshu'
  /** At the time limit: hit points, monsters, stock, silver; or nothing at all parted them. */
  | 'hp'
  | 'monsters'
  | 'stock'
  | 'silver'
  | 'tie';

/** 0 light, 1 shadow, 2 lightning, 99 an explosion; none for damage over time. */
export type HitKind = 0 | 1 | 2 | 99 | undefined;
/** Of the numbers that rise from hits; ordinary ones have none. */
export const HIT_COLOUR = { fire: 0xc86432, paralysis: 0x858585, poison: 0x32ff32, deadly: 0 } as const;

/** What a match tells while it steps. It never waits for an answer: whoever catches up doesn't listen. */
export interface MatchEvents {
  /** The first frame, and each half minute from which monsters are stronger. */
  begun(): void;
  harder(): void;
  ended(loser: PlayerNumber, reason: Reason): void;

  /** A skill has worked; `value` is what it came to: silver, monsters, or the place of the cannon that it has changed. */
  used(side: Side, skill: number, value: number): void;
  silenced(side: Side): void;
  /** Together with the one that it was linked to. */
  raised(side: Side, tech: number, linked: boolean): void;
  bought(side: Side, what: 'add' | 'change', cell: Cell): void;
  /** Silver for an empty field, and for monsters that ran into a guarded palace. */
  bonus(side: Side, silver: number): void;
  guarded(side: Side, silver: number): void;

  earned(side: Side, silver: number, x: number, y: number): void;
  /** A dead monster sends others to the opponent. */
  sent(side: Side, x: number, y: number, count: number): void;
  hurt(side: Side): void;

  fired(cell: Cell): void;
  hit(
    monster: Monster,
    damage: number,
    colour: number | undefined,
    crit: boolean,
    kind: HitKind,
    silent: boolean,
  ): void;
  died(monster: Monster): void;
  placed(side: Side): void;
  strengthened(cell: Cell): void;
  /** A cannon was touched and not moved. */
  tapped(cell: Cell): void;
}

const nothing = (): void => {};
export const unheard: MatchEvents = {
  begun: nothing,
  harder: nothing,
  ended: nothing,
  used: nothing,
  silenced: nothing,
  raised: nothing,
  bought: nothing,
  bonus: nothing,
  guarded: nothing,
  earned: nothing,
  sent: nothing,
  hurt: nothing,
  fired: nothing,
  hit: nothing,
  died: nothing,
  placed: nothing,
  strengthened: nothing,
  tapped: nothing,
};
