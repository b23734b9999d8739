// Prepares a fresh checkout: installs packages and creates pictures and fonts. It runs before any package is installed,
// so it may only use Node.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';

const [major, minor] = process.versions.node.split('.').map(Number);
if (!((major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22)) {
  console.error(
    `The game needs Node 20.19, 22.12 or later. This is ${process.version}: https://nodejs.org has newer ones.`,
  );
  process.exit(1);
}

process.chdir(dirname(dirname(fileURLToPath(import.meta.url))));

/** @type {(command: string, ...args: string[]) => void} */
const run = (command, ...args) =>
  execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });

const STAMP = 'node_modules/.installed-lock';
const lock = readFileSync('package-lock.json', 'utf8');
if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== lock) {
  run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund');
  writeFileSync(STAMP, lock);
}

// The match server needs no pictures and fonts.
if (!process.argv.includes('server')) run('node', '--import', 'tsx', 'scripts/assets.ts');
