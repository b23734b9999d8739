/*
 * Checks which health bars the monster layer shows when monsters walk close together.
 */
import { expect, test } from 'vitest';
import { type MonsterField, MonsterLayer } from '../../src/ui/field/monsterLayer.ts';
import type { MonsterLook, MonsterView } from '../../src/ui/field/monsterView.ts';

const walker = (y: number, isBoss = false): MonsterLook => ({
  look: '1',
  isBoss,
  x: 0,
  y,
  facing: 1,
  hpPer: 0.5,
  hpTime: 60,
  roadLong: 500 + y,
  die: false,
  time: 0,
  marks: 0,
  focused: false,
  win: false,
});

test('in a crowd only the foremost monster shows its health bar, and the next one when it is gone', () => {
  const layer = new MonsterLayer<MonsterLook>();
  let monsters = [walker(0), walker(15), walker(30, true), walker(39), walker(41), walker(60), walker(100)];
  const field: MonsterField<MonsterLook> = {
    // A getter, so each draw sees the list as it is then, even after it was replaced.
    get monsters() {
      return monsters;
    },
    scale: 0.5,
    cellSize: 62,
    bossScale: 1,
    escapeProgress: () => 0,
  };
  const views = layer.find('walkers')!.children as MonsterView[];
  const readable = () => {
    // Several draws give bars time to fade in or out before the opacity is read.
    for (let i = 0; i < 30; i++) layer.draw(field);
    return views.filter(({ opacity, signsVisible }) => opacity > 0 && signsVisible).map(({ y }) => y);
  };
  // The bar at 0 hides those at 15 and 39, but 41 is far enough away and in turn hides 60. The
  // boss at 30 shows its bar anyway and hides nobody's.
  expect(readable().sort((a, b) => a - b)).toEqual([0, 30, 41, 100]);
  monsters = monsters.slice(1);
  expect(readable().sort((a, b) => a - b)).toEqual([15, 30, 60, 100]);
});
