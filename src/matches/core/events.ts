import type { Cell } from './cell.ts';
import type { PlayerNumber } from './frame.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Why a side has lost. `arrive`: no hit points left. `lastTime`: too many monsters for too long. `renshu`: gave up. */
export type Reason =
  | 'arrive'
  | 'lastTime'
  | 'renshu'
  /** Decided by comparison at the time limit. `tie`: everything was equal. */
  | 'hp'
  | 'monsters'
  | 'stock'
  | 'silver'
  | 'tie';

/** Source of a hit: 0 a light cannon, 1 a shadow cannon, 2 lightning, 99 an explosion, undefined damage over time. */
export type HitKind = 0 | 1 | 2 | 99 | undefined;
/** Colours of special damage numbers. Ordinary hits use the default colours. */
export const HIT_COLOUR = { fire: 0xc86432, paralysis: 0x858585, poison: 0x32ff32, deadly: 0 } as const;

/** Callbacks for display and sound. They can't influence the match, and most are off while it catches up. */
export interface MatchEvents {
  /** `begun` is called at the first frame, `harder` every 30 seconds, when new monsters become stronger. */
  begun(): void;
  harder(): void;
  ended(loser: PlayerNumber, reason: Reason): void;

  /**
   * A skill was used. `value` is its result: silver, number of monsters, or index of the cell whose cannon it replaced.
   */
  used(side: Side, skill: number, value: number): void;
  silenced(side: Side): void;
  /** `linked`: the technology linked to this one was upgraded as well. */
  raised(side: Side, tech: number, linked: boolean): void;
  bought(side: Side, what: 'add' | 'change', cell: Cell): void;
  /** Silver for an empty field, and for monsters that reached a guarded palace. */
  bonus(side: Side, silver: number): void;
  guarded(side: Side, silver: number): void;

  earned(side: Side, silver: number, x: number, y: number): void;
  /** A monster left the field at this position, so the opponent gets `count` new ones. */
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
  /** A cannon was tapped without being dragged. */
  tapped(cell: Cell): void;
}

const nothing = (): void => {};
export const noEvents: MatchEvents = {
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
