import type { CannonKind } from '../../core/cannonKinds.ts';
import { matchSeeds } from '../../data/matches.ts';
import { SECOND } from './constants.ts';
import type { MatchRecord } from './entry.ts';
import { type MatchEvents, noEvents, type Reason } from './events.ts';
import { INPUT_KINDS, type InputKind, type Inputs, type MatchFrame, type PlayerNumber } from './frame.ts';
import { drawableKinds, Side } from './side.ts';

/** Frames at which a monster spawns on both fields, in addition to those that the players send each other. */
const SPAWN_TIMES = [300, 380, 460, 540, 940, 1020, 1100, 1500, 1580, 1660, 2060, 2140, 2220];
const STRONGER_EVERY = 30 * SECOND;

/** Applies each kind of input to the side of its player. */
const APPLY_INPUT: { [Kind in InputKind]: (side: Side, value: Inputs[Kind]) => void } = {
  touchS: (side, spot) => side.grid.touch(spot),
  touchM: (side, spot) => side.grid.drag(spot),
  touchE: (side, spot) => side.grid.drop(spot),
  bdLvUp: (side, tech) => side.techs.upgrade(Number(tech)),
  skillUse: (side, use) => side.useSkillOrBuy(use),
};

/**
 * A match between two players. It is deterministic: it reads no clock, and its random numbers depend only on the
 * frames. So both devices, a replay and the server get the same result.
 */
export class Match {
  readonly record: MatchRecord;
  readonly sides: readonly [Side, Side];
  /** Callbacks for display and sound. `LiveMatch` turns most of them off while it catches up. */
  events: MatchEvents = noEvents;
  /** Number of frames applied so far. */
  time = 0;
  loser: PlayerNumber | undefined;
  /** Why `loser` has lost. */
  reason: Reason | undefined;
  #seed: number;
  readonly #kinds: readonly CannonKind[];

  constructor(record: MatchRecord) {
    this.record = record;
    this.#seed = record.rs;
    this.#kinds = drawableKinds([...record.bp1, ...record.bp2]);
    this.sides = [new Side(this, 1, record.player1, 0), new Side(this, 2, record.player2, record.hard ?? 0)];
    for (const side of this.sides) side.placeFirstCannon();
  }

  /* Random numbers */

  /** Returns a random number from 0 up to, but not including, 1. */
  random(): number {
    const seed = matchSeeds[this.#seed % matchSeeds.length];
    this.#seed++;
    return ((4650.5 * seed + 49297 + this.time) % 233280) / 233280;
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  drawKind(): CannonKind {
    return this.pick(this.#kinds);
  }

  /* Frames */

  /** Simulates one step, then applies the inputs of both players. */
  apply(frame: MatchFrame): void {
    if (this.loser) return;
    const inputs = typeof frame === 'number' ? undefined : frame;
    this.#seed = typeof frame === 'number' ? frame : frame.s;
    if (this.time < SECOND * this.record.gameTimeLimit) this.#step();
    else this.#decide();
    this.time++;
    if (!inputs || this.loser) return;
    for (const kind of INPUT_KINDS) {
      const values = inputs[kind];
      if (!values) continue;
      for (const side of this.sides) {
        const value = values[side.player];
        if (value !== undefined) (APPLY_INPUT[kind] as (side: Side, value: unknown) => void)(side, value);
      }
    }
  }

  #step(): void {
    const { time, sides, events } = this;
    if (time === 0) events.started();
    else if (time % STRONGER_EVERY === 0) events.monstersStronger();
    if (SPAWN_TIMES.includes(time)) for (const side of sides) side.spawn(false);
    for (const side of sides) side.step();
  }

  /** Picks the winner at the time limit: more hit points, then fewer monsters, smaller stock, more silver. */
  #decide(): void {
    const [one, two] = this.sides;
    const criteria: readonly (readonly [Reason, number])[] = [
      ['hp', one.hp - two.hp],
      ['monsters', two.monsterCount - one.monsterCount],
      ['stock', two.stock - one.stock],
      ['silver', one.silver - two.silver],
    ];
    const [reason, advantage] = criteria.find(([, difference]) => difference !== 0) ?? (['tie', -1] as const);
    this.end(advantage > 0 ? 2 : 1, reason);
  }

  /** Ends the match. Further calls are ignored. */
  end(loser: PlayerNumber, reason: Reason): void {
    if (this.loser) return;
    this.loser = loser;
    this.reason = reason;
    this.events.ended(loser, reason);
  }
}
