import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import type { FlightTarget } from '../../ui/flightTarget.ts';

/** A flying coin or monster. All times are in ticks. */
interface Flight {
  readonly sprite: Sprite;
  target: FlightTarget;
  /** Called with the whole amount. Only one coin of each group has it, the others are for show. */
  landed: ((amount: number) => void) | undefined;
  amount: number;
  /** Scale of a coin. */
  size: number;
  x: number;
  y: number;
  toX: number;
  toY: number;
  /** Horizontal distance of the hop before it takes off. */
  aside: number;
  /** Height of the curve on its way. */
  bend: number;
  /** Age at which it takes off. 0 for monsters: they don't hop first. */
  leaves: number;
  /** Duration of the flight after that. */
  time: number;
  age: number;
}

const COINS = 5;
const HOP = { time: 30, height: 80, aside: 50 };
/** Ticks between the hop and the take-off of the first coin, and between two coins of a group. */
const COIN_PAUSE = 12;
const COIN_INTERVAL = 4;
const COIN_SCALE = 0.6;
const MONSTER_SCALE = 0.5;
/** Speeds in units per tick. */
const COIN_SPEED = 1000 / 60;
const MONSTER_SPEED = 500 / 60;
/** Maximum height of a monster's curve, as a share of its distance. */
const MAX_BEND = 0.4;
/** With this many things in the air, silver is shown as a single coin. At `MAX_FLIGHTS`, nothing new takes off. */
const FEW_COINS_FROM = 24;
const MAX_FLIGHTS = 60;

/** Returns a random number between -max and max. It is only for display, so it doesn't have to be repeatable. */
export const randomUpTo = (max: number): number => max * (2 * Math.random() - 1);

/**
 * Animates silver that flies to its counter, and dead monsters that fly to the opponent's stock. It moves the sprites
 * itself because there are too many for tweens.
 */
export class SpoilFlights extends Node {
  readonly #flying: Flight[] = [];
  readonly #free: Flight[] = [];

  constructor() {
    super('spoils');
    this.useRenderGroup();
  }

  /** `size`: display scale of the field that the silver comes from. */
  launchSilver(
    from: Point,
    size: number,
    target: FlightTarget,
    amount: number,
    landed: (amount: number) => void,
  ): void {
    const to = target.place();
    const count = this.#flying.length < FEW_COINS_FROM ? COINS : 1;
    for (let i = 0; i < count; i++) {
      const coin = this.#launch('icon/silver', from, to, target, COIN_SPEED);
      if (!coin) return;
      coin.y += randomUpTo(10);
      coin.aside = randomUpTo(HOP.aside);
      coin.leaves = HOP.time + COIN_PAUSE + COIN_INTERVAL * i;
      coin.bend = 0;
      coin.landed = i === 0 ? landed : undefined;
      coin.amount = amount;
      coin.sprite.angle = 0;
      coin.size = COIN_SCALE * size;
    }
  }

  launchMonsters(picture: string, from: Point, target: FlightTarget, count: number): void {
    const to = target.place();
    for (let i = 0; i < count; i++) {
      const one = this.#launch(picture, from, to, target, MONSTER_SPEED);
      if (!one) return;
      one.x += randomUpTo(30);
      one.y += randomUpTo(30);
      one.aside = 0;
      one.leaves = 0;
      one.bend = randomUpTo(MAX_BEND) * one.time * MONSTER_SPEED;
      one.landed = undefined;
      one.sprite.scale = MONSTER_SCALE;
    }
  }

  #launch(picture: string, from: Point, to: Point, target: FlightTarget, speed: number): Flight | undefined {
    if (this.#flying.length >= MAX_FLIGHTS) return undefined;
    const flight = this.#free.pop() ?? ({ sprite: this.add(new Sprite()) } as Flight);
    flight.sprite.picture = picture;
    flight.sprite.opacity = 255;
    flight.target = target;
    flight.x = from.x;
    flight.y = from.y;
    flight.toX = to.x;
    flight.toY = to.y;
    flight.time = Math.max(12, Math.hypot(to.x - from.x, to.y - from.y) / speed);
    flight.age = 0;
    this.#flying.push(flight);
    return flight;
  }

  update(): void {
    let kept = 0;
    for (let i = 0; i < this.#flying.length; i++) {
      const flight = this.#flying[i];
      flight.age++;
      if (flight.age < flight.leaves) hop(flight);
      else if (flight.age < flight.leaves + flight.time) fly(flight);
      else {
        this.#land(flight);
        continue;
      }
      this.#flying[kept++] = flight;
    }
    this.#flying.length = kept;
  }

  #land(flight: Flight): void {
    flight.sprite.opacity = 0;
    this.#free.push(flight);
    if (flight.leaves === 0 || flight.landed) flight.target.pulse();
    flight.landed?.(flight.amount);
  }
}

function hop({ sprite, size, x, y, aside, age }: Flight): void {
  const share = Math.min(1, age / HOP.time);
  sprite.scale = size * Math.min(1, age / 12);
  sprite.place(x + aside * share, y + HOP.height * Math.sin(Math.PI * share));
}

function fly({ sprite, x, y, aside, toX, toY, bend, leaves, time, age }: Flight): void {
  const share = (age - leaves) / time;
  const way = leaves > 0 ? share * share : share;
  const fromX = x + aside;
  sprite.place(fromX + (toX - fromX) * way, y + (toY - y) * way + 4 * bend * share * (1 - share));
  // Monsters face the direction in which they fly.
  if (leaves === 0) sprite.angle = (Math.atan2(toY - sprite.y, toX - sprite.x) * 180) / Math.PI;
}
