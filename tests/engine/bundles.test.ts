/*
 * Checks how bundles load their pages in two steps and how sprites use them. The display and the
 * JSON reader are replaced, so the tests see which pages are requested and choose which of them
 * fail. `loadBundle` loads the early pages, and `loadLatePages` can be called again after a
 * failure.
 */
import { expect, it } from 'vitest';
import { addAtlas } from '../../src/engine/atlas.ts';
import { loadBundle, useJsonReader } from '../../src/engine/bundles.ts';
import { type Display, useDisplay } from '../../src/engine/display.ts';
import { FileGoneError } from '../../src/engine/files.ts';
import { Sprite } from '../../src/engine/sprite.ts';

it('if a late page fails to load, the others are still loaded, and the next call tries again', async () => {
  const requested: string[] = [];
  let broken = true;
  const loadPage = async (address: string) => {
    requested.push(address);
    if (broken && address === 'x/b') throw new Error('lost');
  };
  useDisplay({ loadPage } as unknown as Display);
  // With `late` at 1, the pages from index 1 on are late: 'a' comes with the bundle, 'b' and 'c'
  // later. The second attempt requests 'c' again although it had arrived.
  useJsonReader(async () => ({ pages: ['a', 'b', 'c'], late: 1, frames: {} }));

  const bundle = await loadBundle('x', 'x/');
  expect(requested).toEqual(['x/a']);
  await expect(bundle.loadLatePages!()).rejects.toThrow('lost');
  expect(requested).toEqual(['x/a', 'x/b', 'x/c']);
  broken = false;
  await bundle.loadLatePages!();
  expect(requested.slice(3)).toEqual(['x/b', 'x/c']);
});

it('after an update has replaced the late pages, the new ones are loaded', async () => {
  const available = ['old', 'new', 'newer'];
  const requested: string[] = [];
  const loadPage = async (address: string) => {
    requested.push(address);
    if (!available.includes(address.slice(2))) throw new FileGoneError(address);
  };
  useDisplay({ loadPage } as unknown as Display);
  // The first list names 'older', which the server no longer has. After that failure the next call
  // reads the list again past the cache and loads 'new' and 'newer', including the page that
  // wasn't late.
  useJsonReader(async (_, cache) => ({
    pages: cache === 'reload' ? ['new', 'newer'] : ['old', 'older'],
    late: 1,
    frames: {},
  }));

  const bundle = await loadBundle('x', 'x/');
  await expect(bundle.loadLatePages!()).rejects.toThrow(FileGoneError);
  await bundle.loadLatePages!();
  expect(requested).toEqual(['x/old', 'x/older', 'x/new', 'x/newer']);
});

it('a sprite has its final size before its picture is loaded, and then shows the picture immediately', async () => {
  const set = () => {};
  const view = { position: { set }, scale: { set }, anchor: { set }, texture: '' };
  const display = {
    createSprite: () => view,
    texture: ({ page }: { page: string }) => page,
    emptyTexture: '',
    loadPage: set,
  };
  useDisplay(display as unknown as Display);
  // The size is known from `sizes` before any picture exists. The frame loaded later is 80 by 40
  // with a final 2, and the sprite must stay at 40 by 20 so that layouts don't shift.
  addAtlas({ pages: [], frames: {}, sizes: { house: [40, 20] } }, '');
  const house = new Sprite('house');
  expect([house.width, house.height, view.texture]).toEqual([40, 20, '']);
  useJsonReader(async () => ({ pages: ['a'], frames: { house: [0, 0, 0, 80, 40, 0, 0, 80, 40, 2] } }));
  await loadBundle('x', 'x/');
  expect([house.width, house.height, view.texture]).toEqual([40, 20, 'x/a']);
});
