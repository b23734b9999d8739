import { putPiece } from '../../src/battle/core/fieldPieces.ts';
import type { MapCell } from '../../src/battle/core/model.ts';
import { RoadMonster } from '../../src/battle/core/monster.ts';
import { addMonster } from '../../src/battle/core/waves.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { BigNum } from '../../src/core/records.ts';
import { big, entry, type Play, type PlayOptions, startPlay } from './fixture.ts';

/** Position relative to the cannon, in cells to the right and up. */
export type Place = [x: number, y: number];

export interface Range extends Play {
  cannon: MapCell;
  /** Sorted by their position on the road; the first one is nearest to the end. */
  monsters: RoadMonster[];
  /** Result of all random numbers. Events with a higher chance than this happen. */
  luck: number;
  add(...place: Place): RoadMonster;
  /** Runs until the cannon has fired `times` shots and the last one has hit. */
  shoot(times: number): void;
  /** Returns the hits on a monster, as multiples of the cannon's base damage. */
  hits(monster: RoadMonster): number[];
  /** Returns the effects given to a monster: kind, duration, and relative damage or strength of a slow. */
  effects(monster: RoadMonster): string[];
}

interface RangeOptions extends Pick<PlayOptions, 'env' | 'fight'> {
  id: number;
  stars?: number;
  /** Orb kind and number. */
  fq?: string;
  at?: Place[];
}

/** Steps to wait for a shot: longer than any flight, but shorter than the firing interval. */
const FLIGHT = 60;

const plain = ({ value, unit }: BigNum): number => value * (unit > 0 ? 1000 ** (unit + 1) : 1);

/** Creates a cannon in the centre of the field, and tough monsters around it that don't move. There is no wave. */
export function openRange({ id, stars = 0, fq, at = [[0, 1]], ...options }: RangeOptions): Range {
  const play = startPlay(options);
  const { battle } = play;
  battle.wave.allAdd = true;
  battle.wave.over = true;
  const cannon = battle.field.cells[1]![2]!;
  const type = id < 200 ? 1 : 2;
  const d = stars ? { i: 1, l: encodeNum(1), star: encodeNum(stars), fq } : undefined;
  putPiece(battle, cannon, { type, lv: id % 100, d });
  // Talents and critical hits have their own tests.
  cannon.talent = 0;
  cannon.critRate = 0;
  const multiple = (damage: BigNum) => Number((plain(damage) / plain(cannon.baseDamage!)).toPrecision(3));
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
      const goal = play.events('fired').length + times;
      for (let i = 0; i < 2000 && play.events('fired').length < goal; i++) play.steps(1);
      play.steps(FLIGHT);
    },
    hits: (monster) =>
      play
        .events('damaged')
        .filter(([hit]) => hit === monster)
        .map(([, damage]) => multiple(damage)),
    effects: (monster) => given.get(monster)!,
  };
  Object.assign(battle, { random: () => range.luck });
  for (const place of at) range.add(...place);
  return range;
}
