import { readdirSync, readFileSync } from 'node:fs';
import { join, normalize } from 'node:path';
import { expect, test } from 'vitest';

/** Folders of `src` that each shared folder may import from, besides itself. */
const SHARED: Record<string, readonly string[]> = {
  engine: [],
  data: [],
  host: ['engine'],
  contracts: ['engine', 'core', 'battle/core/model.ts'],
  core: ['engine', 'host', 'data', 'contracts'],
  ui: ['engine', 'host', 'data', 'core', 'contracts'],
};
/** All other folders are features. They may import from every shared folder, but not from each other. */
const FOR_FEATURES = Object.keys(SHARED);
/** Code without a screen, a save or a clock, so that devices, the server and tests compute the same results. */
const PURE = /^(battle|matches)\/core\//;
/** Files through which features reach each other and the settings. */
const REGISTRIES = ['singletons.ts', 'settings.ts'];

/** Matches named imports and exports, side-effect imports and dynamic imports. */
const IMPORT = /^(?:import|export) (type )?[^;']*?from '(\.[^']+)'|^import '(\.[^']+)'|\bimport\('(\.[^']+)'\)/gm;

test('folders only import what the architecture allows', () => {
  const forbidden: string[] = [];
  for (const file of readdirSync('src', { recursive: true }) as string[]) {
    const folder = file.split('/')[0]!;
    // Files directly in `src` may import everything.
    if (!file.endsWith('.ts') || folder === file) continue;
    const allowedFolders = PURE.test(file) ? ['data', 'core'] : (SHARED[folder] ?? FOR_FEATURES);
    const mayUseRegistries = !['engine', 'data'].includes(folder) && !PURE.test(file);
    for (const [, typeOnly, ...paths] of readFileSync(join('src', file), 'utf8').matchAll(IMPORT)) {
      const target = normalize(join(file, '..', paths.find(Boolean)!));
      const isAllowed =
        target.startsWith(`${folder}/`) ||
        allowedFolders.some((allowed) => target.startsWith(allowed)) ||
        (REGISTRIES.includes(target) && mayUseRegistries) ||
        // Type imports are removed from the build.
        (typeOnly !== undefined && folder !== 'engine');
      if (!isAllowed) forbidden.push(`${file} -> ${target}`);
    }
  }
  expect(forbidden).toEqual([]);
});
