/*
 * Builds the picture bundles once, reads the atlas of each into `atlases`, and checks them against
 * the code, the data tables and the limits for size and slicing. The tests share that map and
 * don't change it, so their order doesn't matter.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { beforeAll, expect, test } from 'vitest';
import { filesOf } from '../../scripts/buildCache.ts';
import { buildPictures } from '../../scripts/pictures.ts';
import { paoType } from '../../src/data/cannons.ts';
import { itemConfig } from '../../src/data/items.ts';
import type { AtlasData } from '../../src/engine/atlas.ts';

const FOLDER = 'public/bundles';
const atlases = new Map<string, AtlasData>();

beforeAll(async () => {
  await buildPictures();
  for (const name of readdirSync(FOLDER)) {
    atlases.set(name, JSON.parse(readFileSync(`${FOLDER}/${name}/${name}.json`, 'utf8')));
  }
}, 120_000);

const pictures = () => new Set([...atlases.values()].flatMap(({ frames }) => Object.keys(frames)));

test('every picture name in the code has a picture', () => {
  const known = pictures();
  // Quoted strings with a slash can be other things than pictures. They count if the part before
  // the slash is a group of some atlas, so a name in an unknown group goes unnoticed.
  const groups = new Set([...known].filter((name) => name.includes('/')).map((name) => name.split('/')[0]));
  const named = filesOf('src', /\.ts$/).flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(/'([a-z][a-z0-9]*)\/([\w/-]+)'/g)]
      .filter(([, group]) => groups.has(group))
      .map(([, group, name]) => ({ file, picture: `${group}/${name}` })),
  );
  // Without this, a pattern that no longer matches anything would let the test pass.
  expect(named.length).toBeGreaterThan(0);
  expect(named.filter(({ picture }) => !known.has(picture))).toEqual([]);
});

test('every cannon and item of the tables has its pictures', () => {
  const known = pictures();
  // The last two digits decide about the emblem: 112 needs none, 113 does.
  const cannons = paoType.flatMap(({ id }) => [
    ...[`${id}/stand`, `${id}/turret`, `bullet/${id}`],
    ...(Number(id) % 100 > 12 ? [`${id}/emblem`] : []),
  ]);
  const items = Object.keys(itemConfig).map((id) => `item/${id}`);
  expect([...cannons, ...items].filter((name) => !known.has(name))).toEqual([]);
});

test('the borders of nine-slice pictures leave a middle part to stretch', () => {
  for (const { frames, slices = {} } of atlases.values()) {
    for (const [name, [left, top, right, bottom]] of Object.entries(slices)) {
      // With borders of 10 on both sides, a width of 20 fails and 21 passes.
      const [, , , width, height] = frames[name];
      expect(left + right, name).toBeLessThan(width);
      expect(top + bottom, name).toBeLessThan(height);
    }
  }
});

test('the pictures of the first playable screen stay small enough to load', () => {
  // Adds up all files in the bundle's folder, the JSON included.
  const bytes = (name: string) =>
    readdirSync(`${FOLDER}/${name}`).reduce((sum, file) => sum + statSync(`${FOLDER}/${name}/${file}`).size, 0);
  expect(bytes('start')).toBeLessThan(600_000);
  expect(bytes('start') + bytes('game')).toBeLessThan(2_400_000);
});
