import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** Hash of the sources of the last build, and the files that it wrote. */
interface Stamp {
  sources: string;
  made: string[];
}

export function hashOf(...parts: (string | Buffer)[]): string {
  const hash = createHash('sha256');
  for (const part of parts) hash.update(part).update('\0');
  return hash.digest('hex').slice(0, 16);
}

/** Returns the paths of all files in a folder and its subfolders that match `fits`. */
export function filesOf(folder: string, fits: RegExp): string[] {
  if (!existsSync(folder)) return [];
  const names = readdirSync(folder, { recursive: true }) as string[];
  return names.map((name) => join(folder, name)).filter((file) => fits.test(file));
}

/**
 * Runs a build unless its sources are unchanged and its files still exist. `build` returns the files that it wrote.
 * Returns whether the build ran.
 */
export async function buildWhenChanged(
  name: string,
  sources: string,
  build: () => Promise<string[]>,
): Promise<boolean> {
  const file = `.cache/${name}.json`;
  const last: Stamp | undefined = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
  if (last?.sources === sources && last.made.every((made) => existsSync(made))) return false;
  const made = await build();
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify({ sources, made } satisfies Stamp));
  return true;
}
