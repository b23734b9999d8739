import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRandom } from '../src/battle/core/random.ts';
import type { WindowKind } from '../src/contracts/windows.ts';
import { itemCount } from '../src/core/bag.ts';
import { useRandom } from '../src/core/chance.ts';
import { newRecords } from '../src/core/defaults.ts';
import { ZERO } from '../src/core/encoding.ts';
import { useNow } from '../src/core/now.ts';
import type { RecordKey, Records } from '../src/core/records.ts';
import { resManager } from '../src/core/resManager.ts';
import { paoType } from '../src/data/cannons.ts';
import { addAtlas } from '../src/engine/atlas.ts';
import { useAudio } from '../src/engine/audio/index.ts';
import { silentAudio } from '../src/engine/audio/silent.ts';
import { useJsonReader } from '../src/engine/bundles.ts';
import { TICKS_PER_SECOND } from '../src/engine/clock.ts';
import { onFailure } from '../src/engine/failures.ts';
import type { Node } from '../src/engine/node.ts';
import { Stage } from '../src/engine/stage.ts';
import { createGameScene } from '../src/gameScene.ts';
import { headlessHost } from '../src/host/headless.ts';
import { useHost } from '../src/host/index.ts';
import { changeSettings, type Settings } from '../src/settings.ts';
import * as singletons from '../src/singletons.ts';
import { Download } from '../src/startup/download.ts';
import { startServices } from '../src/startup/services.ts';
import { createStartScene } from '../src/startup/startScene.ts';
import { WINDOWS } from '../src/windows.ts';
import { storedTexts } from './core/memoryStore.ts';

export interface StartOptions {
  /** Saved records by key. They may be incomplete. */
  save?: { [Key in keyof Records]?: Partial<Records[Key]> };
  /** Storage of an earlier run, to continue its game. */
  storage?: Map<string, string>;
  /** Starts as a new player, with tutorials. Otherwise the player has completed them. */
  newcomer?: boolean;
  /** Time at the start, in ms. */
  now?: number;
  random?: () => number;
  settings?: Partial<Settings>;
  scene?: 'game' | 'start';
  /** Size of the screen, in any unit. */
  width?: number;
  height?: number;
}

const BUNDLES = 'bundles/';

/** Loads the sizes of the pictures. Layouts need them even if nothing is drawn. */
let areSizesLoaded = false;
function loadPictureSizes(): void {
  if (areSizesLoaded) return;
  areSizesLoaded = true;
  if (!existsSync(`public/${BUNDLES}`)) throw new Error('the pictures are missing: npx tsx scripts/assets.ts');
  const read = (address: string) => JSON.parse(readFileSync(`public/${address}`, 'utf8'));
  useJsonReader(async (address) => read(address));
  for (const name of readdirSync(`public/${BUNDLES}`)) {
    addAtlas(read(`${BUNDLES}${name}/${name}.json`), `${BUNDLES}${name}/`);
    resManager.bundles[name] = { name, data: {} };
  }
}

const KINDS = paoType.map(({ id }) => Number(id));
const ordinary = (type: 1 | 2) =>
  KINDS.filter((id) => id > 100 * type && id <= 100 * type + 12).map((id) => ({ id, lv: ZERO }));

/**
 * Records that prevent some popups from opening by themselves, because these would block a test: the tip after a
 * defeat, the newcomer gift and new kinds of cannons.
 */
const QUIET = {
  userData: { firstGame: false, dieTipClosed: 1, newPlayerGiftGeted: true, starRooms: 1 } as const,
  researchData: {
    research1: ordinary(1),
    research2: ordinary(2),
    research3: KINDS.filter((id) => id % 100 > 12).map((id) => ({ id })),
  },
};

/** Windows with lazy-loaded code. It is loaded in advance here. */
const kinds: readonly WindowKind<never>[] = Object.values(WINDOWS);
await Promise.all(kinds.map((kind) => kind.code?.load()));

// The real game continues after an error. A test has to fail.
onFailure((error) => {
  throw error;
});

const KEYS = Object.keys(newRecords(0)) as RecordKey[];

/** Runs a tap and checks that every record it changes is marked for saving. */
function checkSaving(tap: () => void): void {
  const { PlayerInfo } = singletons;
  const textOf = (key: RecordKey) => JSON.stringify(PlayerInfo[key]);
  const before = KEYS.map(textOf);
  const marked = new Set<RecordKey>();
  const { saveUserData } = PlayerInfo;
  PlayerInfo.saveUserData = (key, encode) => {
    marked.add(key);
    saveUserData(key, encode);
  };
  tap();
  PlayerInfo.saveUserData = saveUserData;
  const forgotten = KEYS.filter((key, at) => textOf(key) !== before[at] && !marked.has(key));
  if (forgotten.length > 0) throw new Error(`a tap has changed ${forgotten} without marking it for saving`);
}

let last: Stage | undefined;

/**
 * Starts the whole game without a screen. Game time, the clock and random numbers only advance when the test runs the
 * game: pass a save, run some seconds and check the records. The result also has all published singletons, `tips` with
 * the short messages shown so far, and `held(id)` for the number of an item in the bag.
 */
export function startGame(options: StartOptions = {}) {
  last?.end();
  singletons.unpublishAll();
  loadPictureSizes();

  const { save = {}, storage = new Map<string, string>(), scene = 'game' } = options;
  const { now = new Date(2026, 5, 10, 12).getTime(), random = createRandom(1) } = options;
  const isSaveComplete = options.newcomer || (storage.size > 0 && !save.userData);
  const records = isSaveComplete ? save : { ...QUIET, ...save, userData: { ...QUIET.userData, ...save.userData } };
  for (const [key, text] of storedTexts(records)) storage.set(key, text);
  let ticks = 0;
  useNow(() => now + Math.floor((ticks * 1000) / TICKS_PER_SECOND));
  useRandom(random);
  changeSettings(options.settings ?? {});
  const host = headlessHost(storage);
  useHost(host);
  const audio = silentAudio();
  useAudio(audio);

  const tips: string[] = [];
  const gameScene = (stage: Stage): Node => {
    const node = createGameScene(stage);
    const { Main } = singletons;
    const show = Main.showFlowTip;
    Main.showFlowTip = (text, ...how) => {
      tips.push(text);
      show.call(Main, text, ...how);
    };
    return node;
  };

  const stage = new Stage(options.width, options.height);
  last = stage;
  startServices(stage);
  stage.play(scene === 'game' ? gameScene(stage) : createStartScene(stage, new Download(async () => gameScene)));

  function frames(count: number): void {
    for (let i = 0; i < count; i++) {
      ticks++;
      stage.tick();
    }
  }
  /** Taps the middle of a node. */
  function tap(node: Node): void {
    const { x, y } = node.toWorld();
    checkSaving(() => {
      stage.touches.start(0, x, y);
      stage.touches.end(0);
    });
  }
  const seconds = (count: number) => frames(count * TICKS_PER_SECOND);
  const game = { storage, stage, host, audio, frames, seconds, tap, tips, held: itemCount };
  // The singletons are the prototype, so that the result always returns those that are currently published.
  return Object.setPrototypeOf(game, singletons) as typeof game & Omit<typeof singletons, 'publish' | 'unpublishAll'>;
}
