/*
 * Checks that the picture bundles of larger features are requested shortly before they are needed,
 * at the start as well as during play. A spy on resManager.bundle records the requests, and each
 * test compares the names of the feature bundles with the expected list, including their order.
 */
import { expect, it, vi } from 'vitest';
import { resManager } from '../src/core/resManager.ts';
import { type StartOptions, startGame } from './startGame.ts';

const FEATURE_BUNDLES = ['modes', 'growth', 'store', 'matchSigns'];
/**
 * A save from just before the given stage: at(20) has 19 as its best stage, so stage 20 comes
 * next.
 */
const at = (stage: number) => ({ userData: { stage: stage - 1, bestStage: stage - 1 } });
const starCannon = { boxData: { haveBoxType1: [{ lv: 13 }] } };

function begin(options: StartOptions) {
  // The spy stays in place between tests, so earlier calls must be cleared or they would count for
  // this game.
  const bundle = vi.spyOn(resManager, 'bundle').mockClear();
  const game = startGame(options);
  game.seconds(2);
  const loadedBundles = async () => {
    // Waits for a real timer, which lets pending promise callbacks run first, so requests made in
    // them are counted too.
    await new Promise((done) => setTimeout(done));
    return bundle.mock.calls.map(([name]) => name).filter((name) => FEATURE_BUNDLES.includes(name));
  };
  return { game, loadedBundles };
}

it.each<[string, StartOptions, string[]]>([
  ['a newcomer', {}, []],
  ['one stage before research', { save: at(20) }, ['growth']],
  ['one stage before the store', { save: at(40) }, ['growth', 'store', 'matchSigns']],
  ['everything open', { save: at(1200) }, FEATURE_BUNDLES],
  ['an early star cannon', { save: { ...at(5), ...starCannon } }, ['modes', 'growth']],
  ['VIP levels', { settings: { payGame: true, cantPay: false } }, ['store']],
])('pictures are loaded one stage before their feature opens, and no others: %s', async (_, options, expected) => {
  const { loadedBundles } = begin(options);
  expect(await loadedBundles()).toEqual(expected);
});

it.each<[string, string[], (info: ReturnType<typeof startGame>['PlayerInfo']) => void]>([
  ['the next stage opens it', ['growth'], ({ userData }) => void userData.bestStage++],
  ['the first star cannon does', ['modes', 'growth'], ({ boxData }) => void boxData.haveBoxType1.push({ lv: 13 })],
])('pictures are also loaded while the game runs, when %s', async (_, expected, change) => {
  const { game, loadedBundles } = begin({ save: at(19) });
  expect(await loadedBundles()).toEqual([]);
  // Changes the record directly. Raising the best stage from 18 to 19 gives the same state as
  // at(20), and saving and two frames follow before the requests are read.
  change(game.PlayerInfo);
  game.PlayerInfo.saveUserData('userData');
  game.frames(2);
  expect(await loadedBundles()).toEqual(expected);
});
