import { readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { minifySync } from 'vite';
import { filesOf, hashOf } from './buildCache.ts';

/** Type imports don't affect a match. Following them would include the whole game. */
const TYPE_IMPORTS = /\b(import|export) type\b[^;=]+;/g;
const IMPORT_PATHS = /["`](\.\.?\/[^"`]+)["`]/g;

/** Returns the contents of a file without comments and formatting, on a single line. */
function readCompact(file: string): string {
  const text = readFileSync(file, 'utf8').replaceAll('\r\n', '\n');
  if (file.endsWith('.json')) return JSON.stringify(JSON.parse(text));
  const { code, errors } = minifySync(file, text, { compress: false, mangle: false });
  if (errors.length > 0) throw new Error(`Could not parse ${file}: ${errors[0].message}`);
  return code;
}

/**
 * Returns a hash of everything that affects the result of a match: `src/matches/core` and all files that it imports,
 * including tables. The hash is the same on every machine that has the same files, and doesn't depend on comments and
 * formatting.
 */
export function hashRules(root = join(dirname(fileURLToPath(import.meta.url)), '..')): string {
  const texts = new Map<string, string>();
  const read = (file: string): void => {
    const name = relative(root, file).replaceAll('\\', '/');
    if (texts.has(name)) return;
    const text = readCompact(file);
    texts.set(name, text);
    if (file.endsWith('.json')) return;
    for (const [, path] of text.replace(TYPE_IMPORTS, '').matchAll(IMPORT_PATHS)) read(join(dirname(file), path));
  };
  for (const file of filesOf(join(root, 'src/matches/core'), /\.(ts|json)$/)) read(file);
  return hashOf(...[...texts.keys()].sort().flatMap((name) => [name, texts.get(name)!]));
}
