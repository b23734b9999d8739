import type { Battle, Monster, Shot, ShotKind, Shots } from './model.ts';

/** Constructor of a kind of shot. */
type ShotClass<S extends BaseShot> = new (battle: Battle) => S;

/**
 * Base class of everything that flies. Objects are reused, so each launch has to set all fields that its class uses.
 */
export abstract class BaseShot implements Shot {
  abstract readonly kind: ShotKind;
  abstract angle: number;
  readonly battle: Battle;
  x = 0;
  y = 0;
  look = 0;
  length = 0;
  opacity = 1;
  scale = 1;
  die = false;
  struck = false;
  time = 0;
  target: Monster | undefined;

  constructor(battle: Battle) {
    this.battle = battle;
  }

  abstract step(): void;

  /** Called when the target has died: the shot must not do any more damage. */
  fade(): void {}
}

/** Steps in which a shot would become invisible. It is removed earlier, while it is still faintly visible. */
const FULL_FADE = 30;
const FADE_TIME = 18;

/** All shots on the field, and a pool of unused ones for each class. */
class ShotList implements Shots {
  readonly battle: Battle;
  readonly list: BaseShot[] = [];
  readonly pool = new Map<unknown, BaseShot[]>();

  constructor(battle: Battle) {
    this.battle = battle;
  }

  /** Runs from the newest shot to the oldest, so that a shot can remove itself during its step. */
  step(): void {
    for (let i = this.list.length - 1; i >= 0; i--) this.list[i]?.step();
  }

  clear(): void {
    for (const shot of this.list) this.recycle(shot);
    this.list.length = 0;
  }

  fadeShotsAt(monster: Monster): void {
    for (const shot of this.list) if (shot.target === monster) shot.fade();
  }

  launch<S extends BaseShot>(make: ShotClass<S>): S {
    const shot = (this.pool.get(make)?.pop() as S | undefined) ?? new make(this.battle);
    shot.die = false;
    shot.struck = false;
    shot.time = 0;
    shot.opacity = 1;
    this.list.push(shot);
    return shot;
  }

  retire(shot: BaseShot): void {
    const at = this.list.indexOf(shot);
    if (at < 0) return;
    this.list.splice(at, 1);
    this.recycle(shot);
  }

  private recycle(shot: BaseShot): void {
    shot.die = true;
    shot.target = undefined;
    const spare = this.pool.get(shot.constructor);
    if (spare) spare.push(shot);
    else this.pool.set(shot.constructor, [shot]);
  }
}

export const createShots = (battle: Battle): Shots => new ShotList(battle);

/** Adds a shot to the field, from the pool if possible. */
export const launch = <S extends BaseShot>(battle: Battle, make: ShotClass<S>): S =>
  (battle.shots as ShotList).launch(make);

/** Returns a shot to the pool. Does nothing if it isn't on the field any more. */
export const retire = (battle: Battle, shot: BaseShot): void => (battle.shots as ShotList).retire(shot);

/** Runs one step of the fade-out. */
export function fadeOut(battle: Battle, shot: BaseShot): void {
  shot.opacity = (FULL_FADE - shot.time) / FULL_FADE;
  if (shot.time >= FADE_TIME) retire(battle, shot);
}
