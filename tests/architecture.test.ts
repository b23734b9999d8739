import { readdirSync, readFileSync } from 'node:fs';
import { join, normalize } from 'node:path';
import { expect, test } from 'vitest';

/** Folders of `src` that a folder may import from, besides itself. Files directly in `src` may import everything. */
const DOORS: Record<string, readonly string[]> = {
  engine: [],
  data: [],
  host: ['engine'],
  contracts: ['engine', 'core', 'battle/core/model.ts'],
  core: ['engine', 'host', 'data', 'contracts'],
  ui: ['engine', 'host', 'data', 'core', 'contracts'],
};
const ROOM = ['engine', 'host', 'data', 'core', 'ui', 'contracts'];
/** Code without a screen, a save or a clock, so that devices, the server and tests compute the same results. */
const PURE = /^(battle|matches)\/core\//;
const NAMES = ['singletons.ts', 'settings.ts'];

/** Matches named imports and exports, side-effect imports and dynamic imports. */
const IMPORT = /^(?:import|export) (type )?[^;']*?from '(\.[^']+)'|^import '(\.[^']+)'|\bimport\('(\.[^']+)'\)/gm;

test('folders only import what the architecture allows', () => {
  const strangers: string[] = [];
  for (const file of readdirSync('src', { recursive: true }) as string[]) {
    const room = file.split('/')[0]!;
    if (!file.endsWith('.ts') || room === file) continue;
    const doors = PURE.test(file) ? ['data', 'core'] : (DOORS[room] ?? ROOM);
    for (const [, onlyType, ...paths] of readFileSync(join('src', file), 'utf8').matchAll(IMPORT)) {
      const target = normalize(join(file, '..', paths.find(Boolean)!));
      const allowed =
        target.startsWith(`${room}/`) ||
        doors.some((door) => target.startsWith(door)) ||
        (NAMES.includes(target) && !['engine', 'data'].includes(room) && !PURE.test(file)) ||
        // Type imports are removed from the build.
        (onlyType !== undefined && room !== 'engine');
      if (!allowed) strangers.push(`${file} -> ${target}`);
    }
  }
  expect(strangers).toEqual([]);
});
