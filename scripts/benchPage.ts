import { createServer } from 'vite';
import { encodeNum } from '../src/core/encoding.ts';
import type { GridRecord, MapRecord, StarCannonRecord } from '../src/core/records.ts';
import { paoType } from '../src/data/cannons.ts';
import { mapList } from '../src/data/mapLayouts.ts';
import { storedTexts } from '../tests/core/memoryStore.ts';
import { openBrowser } from './browser.ts';

/**
 * Measures the frame time of the fullest battle page in the browser: the largest field with 54 cannons and 25 monsters,
 * 48 pieces in the grid, triple speed. Then simulates up to ten minutes of game time, in which memory must not grow.
 */

const STAGE = 12_400;
const LAYOUT = 29;
const CANNONS = 54;

let serial = 0;
const detail = (star: number, orbs = ''): StarCannonRecord => ({
  i: ++serial,
  l: encodeNum(200),
  star: encodeNum(star),
  ...(orbs && { fq: orbs }),
});

const ids = paoType.map((row) => Number(row.id));
const stars = ids.filter((id) => id % 100 > 12 && id % 100 < 19);
const army = [
  ...ids.filter((id) => id % 100 > 30),
  ...Array.from({ length: CANNONS }, (_, i) => stars[i % stars.length]),
];

const mapBox: MapRecord[] = mapList[LAYOUT].initialBoxs.slice(0, CANNONS).map(({ x, y }, i) => {
  const id = army[i];
  return { type: id < 200 ? 1 : 2, lv: id % 100, x, y, d: detail(1 + (i % 9), i % 5 === 4 ? `${(i - 4) / 5}_12` : '') };
});
const grid = (count: number): GridRecord[] =>
  Array.from({ length: count }, (_, i) => ({ lv: 13 + (i % 6), d: detail(1 + (i % 5)) }));

const save = storedTexts({
  // Skip the tutorial for star cannons: it would stop the waves.
  userData: { firstGame: false, stageM: [encodeNum(STAGE), encodeNum(STAGE)], starRooms: 1 },
  boxData: { mapBox, haveBoxType1: grid(48), haveBoxType2: grid(3) },
  version: 2,
});

const server = await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'error' });
await server.listen();
const browser = await openBrowser('--js-flags=--expose-gc', '--enable-precise-memory-info');
// Only the page's own work is measured. With few pixels, machines without a graphics card don't have to wait for
// drawing.
const page = await browser.newPage({ viewport: { width: 75, height: 133 } });
page.on('pageerror', (error) => console.error(error));
await page.addInitScript((texts) => {
  for (const [key, text] of texts) localStorage.setItem(key, text);
}, save);
await page.goto(`${server.resolvedUrls!.local[0]}?scene=game`);
await page.waitForFunction(() => performance.getEntriesByName('game').length > 0, undefined, { timeout: 120_000 });

type Measured = Awaited<ReturnType<typeof import('./bench/page.ts').measurePage>>;
const result: Measured = await page.evaluate("import('/scripts/bench/page.ts').then((it) => it.measurePage())");
console.log(`${result.monsters} monsters, ${CANNONS} cannons, triple speed: tick and drawing call`);
console.log(
  `${result.median.toFixed(1)} ms at the median (at most 4), ${result.slow.toFixed(1)} ms for the slowest 1 % (at most 8)`,
);
console.log(
  `the whole page's draw list was rebuilt ${result.rebuilt} times in ${result.seconds.toFixed(0)} s (at most 2)`,
);
console.log(`memory after ${result.minutes.toFixed(1)} minutes of game time: ${result.growth.toFixed(0)} KB more`);
await browser.close();
await server.close();
if (result.median > 4 || result.slow > 8 || result.rebuilt > 2) process.exitCode = 1;
