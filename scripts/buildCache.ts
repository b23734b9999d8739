import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** Hash of the sources of the last build, and the files that it wrote. */
interface BuildRecord {
  sources: string;
  files: string[];
}

export function hashOf(...parts: (string | Buffer)[]): string {
  const hash = createHash('sha256');
  for (const part of parts) hash.update(part).update('\0');
  return hash.digest('hex').slice(0, 16);
}

/** Returns the paths of all files in a folder and its subfolders that match a pattern, with slashes on every system. */
export function filesOf(folder: string, pattern: RegExp): string[] {
  if (!existsSync(folder)) return [];
  const names = readdirSync(folder, { recursive: true }) as string[];
  return names.map((name) => join(folder, name).replaceAll('\\', '/')).filter((file) => pattern.test(file));
}

/**
 * Runs a build unless its sources are unchanged and its files still exist. `sources` is a hash of the sources, and
 * `build` returns the files that it wrote. Returns whether the build ran.
 */
export async function buildWhenChanged(
  name: string,
  sources: string,
  build: () => Promise<string[]>,
): Promise<boolean> {
  const recordFile = `.cache/${name}.json`;
  const last: BuildRecord | undefined = existsSync(recordFile)
    ? JSON.parse(readFileSync(recordFile, 'utf8'))
    : undefined;
  if (last?.sources === sources && last.files.every((file) => existsSync(file))) return false;
  const files = await build();
  mkdirSync(dirname(recordFile), { recursive: true });
  writeFileSync(recordFile, JSON.stringify({ sources, files } satisfies BuildRecord));
  return true;
}
