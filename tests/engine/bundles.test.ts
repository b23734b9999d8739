import { expect, it } from 'vitest';
import { loadBundle, useJson } from '../../src/engine/bundles.ts';
import { type Display, useDisplay } from '../../src/engine/display.ts';

it('asks for all late pages though one is lost, and again for that one', async () => {
  const asked: string[] = [];
  let broken = true;
  const loadPage = async (address: string) => {
    asked.push(address);
    if (broken && address === 'x/b') throw new Error('lost');
  };
  useDisplay({ loadPage } as unknown as Display);
  useJson(async () => ({ pages: ['a', 'b', 'c'], late: 1, frames: {} }));

  const bundle = await loadBundle('x', 'x/');
  expect(asked).toEqual(['x/a']);
  await expect(bundle.rest!()).rejects.toThrow('lost');
  expect(asked).toEqual(['x/a', 'x/b', 'x/c']);
  broken = false;
  await bundle.rest!();
  expect(asked.slice(3)).toEqual(['x/b', 'x/c']);
});
