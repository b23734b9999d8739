import type { Battle, Monster, Shot, ShotKind, Shots } from './model.ts';

/** A class of shots. */
type Make<S extends Flying> = new (battle: Battle) => S;

/** Between two launches it rests as a spare, so whoever launches one sets everything that its kind uses. */
export abstract class Flying implements Shot {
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

  /** Its target is gone: it does no more harm. */
  fade(): void {}
}

/** How long a spent shot fades, in steps. */
const FADE_TIME = 18;

/** Everything that flies, and the spare shots of each class. */
class ShotList implements Shots {
  readonly battle: Battle;
  readonly list: Flying[] = [];
  readonly spare = new Map<unknown, Flying[]>();

  constructor(battle: Battle) {
    this.battle = battle;
  }

  /** From the newest to the oldest, so that a shot may leave the list in its own step. */
  step(): void {
    for (let i = this.list.length - 1; i >= 0; i--) this.list[i]?.step();
  }

  clear(): void {
    for (const shot of this.list) this.keep(shot);
    this.list.length = 0;
  }

  dropTarget(monster: Monster): void {
    for (const shot of this.list) if (shot.target === monster) shot.fade();
  }

  take<S extends Flying>(make: Make<S>): S {
    const shot = (this.spare.get(make)?.pop() as S | undefined) ?? new make(this.battle);
    shot.die = false;
    shot.struck = false;
    shot.time = 0;
    shot.opacity = 1;
    this.list.push(shot);
    return shot;
  }

  drop(shot: Flying): void {
    const at = this.list.indexOf(shot);
    if (at < 0) return;
    this.list.splice(at, 1);
    this.keep(shot);
  }

  private keep(shot: Flying): void {
    shot.die = true;
    shot.target = undefined;
    const spare = this.spare.get(shot.constructor);
    if (spare) spare.push(shot);
    else this.spare.set(shot.constructor, [shot]);
  }
}

export const createShots = (battle: Battle): Shots => new ShotList(battle);

/** Puts a shot among the flying, a spare one if there is any. */
export const launch = <S extends Flying>(battle: Battle, make: Make<S>): S => (battle.shots as ShotList).take(make);

/** Takes a shot off the field; one that has already left stays where it is. */
export const retire = (battle: Battle, shot: Flying): void => (battle.shots as ShotList).drop(shot);

/** One step of a shot that fades out. */
export function fadeOut(battle: Battle, shot: Flying): void {
  shot.opacity = (30 - shot.time) / 30;
  if (shot.time >= FADE_TIME) retire(battle, shot);
}
