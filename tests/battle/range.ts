import { putPiece } from '../../src/battle/core/garrison.ts';
import type { MapCell } from '../../src/battle/core/model.ts';
import { RoadMonster } from '../../src/battle/core/monster.ts';
import { addMonster } from '../../src/battle/core/waves.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { BigNum } from '../../src/core/records.ts';
import { big, entry, type Play, type PlayOptions, startPlay } from './fixture.ts';

/** Place in cells from the cannon, to the right and up. */
export type Place = [x: number, y: number];

export interface Range extends Play {
  cannon: MapCell;
  /** In the order of the road: the first is the nearest to its end. */
  monsters: RoadMonster[];
  /** What every draw gives: chances above it come true. */
  luck: number;
  add(...place: Place): RoadMonster;
  /** Lets the cannon shoot so many times, and the last shot arrive. */
  shoot(times: number): void;
  /** The hits that a monster took, in multiples of the cannon's base damage. */
  hits(monster: RoadMonster): number[];
  /** The effects that it was given: kind, time, and damage in the same multiples or share of a slow. */
  effects(monster: RoadMonster): string[];
}

interface RangeOptions extends Pick<PlayOptions, 'env' | 'fight'> {
  id: number;
  stars?: number;
  /** Orb kind and number. */
  fq?: string;
  at?: Place[];
}

/** Longer than a shot flies across the field, shorter than the pause between two. */
const FLIGHT = 60;

const plain = ({ value, unit }: BigNum): number => value * (unit > 0 ? 1000 ** (unit + 1) : 1);

/** A cannon in the middle of the field, and tough monsters that stand still around it. No wave comes. */
export function openRange({ id, stars = 0, fq, at = [[0, 1]], ...options }: RangeOptions): Range {
  const play = startPlay(options);
  const { battle } = play;
  battle.wave.allAdd = true;
  battle.wave.over = true;
  const cannon = battle.field.cells[1]![2]!;
  const type = id < 200 ? 1 : 2;
  const d = stars ? { i: 1, l: encodeNum(1), star: encodeNum(stars), fq } : undefined;
  putPiece(battle, cannon, { type, lv: id % 100, d });
  // Talents and criticals have tests of their own.
  cannon.tf = 0;
  cannon.critRate = 0;
  const multiple = (damage: BigNum) => Number((plain(damage) / plain(cannon.oDamage!)).toPrecision(3));
  const given = new Map<RoadMonster, string[]>();
  const range: Range = {
    ...play,
    cannon,
    monsters: [],
    luck: 0.5,
    add(x, y) {
      const monster = addMonster(battle, entry({ hp: big(1, 10), speed: 0.0001 })) as RoadMonster;
      monster.x = cannon.px + x * battle.field.cellSize;
      monster.y = cannon.py + y * battle.field.cellSize;
      monster.roadLong = range.monsters.push(monster);
      const texts: string[] = [];
      given.set(monster, texts);
      monster.addBuff = (effect) => {
        const { type, time, damage, slow } = effect;
        texts.push([type, time, damage ? multiple(damage) : slow].join(' ').trim());
        RoadMonster.prototype.addBuff.call(monster, effect);
      };
      return monster;
    },
    shoot(times) {
      const goal = play.heard('fired').length + times;
      for (let i = 0; i < 2000 && play.heard('fired').length < goal; i++) play.steps(1);
      play.steps(FLIGHT);
    },
    hits: (monster) =>
      play
        .heard('number')
        .filter(([hit]) => hit === monster)
        .map(([, damage]) => multiple(damage)),
    effects: (monster) => given.get(monster)!,
  };
  Object.assign(battle, { random: () => range.luck });
  for (const place of at) range.add(...place);
  return range;
}
