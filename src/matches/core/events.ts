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

/** Source of a hit: a light or shadow cannon, lightning, an explosion, or an effect that deals damage over time. */
export type HitKind = 'light' | 'shadow' | 'lightning' | 'explosion' | 'overTime';
/** Colours of special damage numbers. Ordinary hits use the default colours. */
export const HIT_COLOUR = { fire: 0xc86432, paralysis: 0x858585, poison: 0x32ff32, deadly: 0 } as const;

export interface Hit {
  damage: number;
  kind: HitKind;
  crit?: boolean;
  /** Colour of the damage number. Default: the colour for this kind of hit. */
  colour?: number | undefined;
  /** Cell of the cannon that fired. Undefined if the player's technologies don't change this hit. */
  source?: Cell | undefined;
  /** Set for hits that play no sound. */
  silent?: boolean;
}

/** Callbacks for display and sound. They can't influence the match, and most are off while it catches up. */
export interface MatchEvents {
  /** `started` is called at the first frame, `monstersStronger` every 30 seconds, when new monsters become stronger. */
  started(): void;
  monstersStronger(): void;
  ended(loser: PlayerNumber, reason: Reason): void;

  /**
   * A skill was used. `value` is its result: silver, number of monsters, or index of the cell whose cannon it replaced.
   */
  skillUsed(side: Side, skill: number, value: number): void;
  skillSilenced(side: Side): void;
  /** `linked`: the technology linked to this one was upgraded as well. */
  techUpgraded(side: Side, tech: number, linked: boolean): void;
  cannonBought(side: Side, what: 'add' | 'change', cell: Cell): void;
  /** Silver for an empty field, and for monsters that reached a guarded palace. */
  emptyFieldPaid(side: Side, silver: number): void;
  guardPaid(side: Side, silver: number): void;

  silverEarned(side: Side, silver: number, x: number, y: number): void;
  /** A monster left the field at this position, so the opponent gets `count` new ones. */
  monstersSent(side: Side, x: number, y: number, count: number): void;
  palaceHit(side: Side): void;

  cannonFired(cell: Cell): void;
  monsterHit(monster: Monster, hit: Hit): void;
  monsterDied(monster: Monster): void;
  cannonPlaced(side: Side): void;
  cannonStrengthened(cell: Cell): void;
  /** A cannon was tapped without being dragged. */
  cannonTapped(cell: Cell): void;
}

const nothing = (): void => {};
export const noEvents: MatchEvents = {
  started: nothing,
  monstersStronger: nothing,
  ended: nothing,
  skillUsed: nothing,
  skillSilenced: nothing,
  techUpgraded: nothing,
  cannonBought: nothing,
  emptyFieldPaid: nothing,
  guardPaid: nothing,
  silverEarned: nothing,
  monstersSent: nothing,
  palaceHit: nothing,
  cannonFired: nothing,
  monsterHit: nothing,
  monsterDied: nothing,
  cannonPlaced: nothing,
  cannonStrengthened: nothing,
  cannonTapped: nothing,
};
