import { readdirSync, readFileSync } from 'node:fs';
import { join, normalize } from 'node:path';
import { expect, test } from 'vitest';

/** Which rooms a room may import from, besides itself. The files at the top of `src` put the house together. */
const DOORS: Record<string, readonly string[]> = {
  engine: [],
  data: [],
  host: ['engine'],
  contracts: ['engine', 'core', 'battle/core/model.ts'],
  core: ['engine', 'host', 'data', 'contracts'],
  ui: ['engine', 'host', 'data', 'core', 'contracts'],
};
const ROOM = ['engine', 'host', 'data', 'core', 'ui', 'contracts'];
/** They step without a screen, a save or a clock: a phone, the server and a test compute the same. */
const PURE = /^(battle|matches)\/core\//;
const NAMES = ['singletons.ts', 'settings.ts'];

/** By name, as a whole, or once it is needed. */
const IMPORT = /^(?:import|export) (type )?[^;']*?from '(\.[^']+)'|^import '(\.[^']+)'|\bimport\('(\.[^']+)'\)/gm;

test('rooms call each other only by published names', () => {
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
        // Shapes weigh nothing.
        (onlyType !== undefined && room !== 'engine');
      if (!allowed) strangers.push(`${file} -> ${target}`);
    }
  }
  expect(strangers).toEqual([]);
});
