// Prepares a fresh checkout: installs packages, creates pictures and fonts and, for tests, installs a browser. It runs
// before any package is installed, so it may only use Node.
import { execFileSync, spawnSync } from 'node:child_process';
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

if (process.argv.includes('browser')) {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  const found = process.env.CHROMIUM || names.some((name) => spawnSync(name, ['--version']).status === 0);
  if (!found) {
    if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
      run('apt-get', 'update', '-qq');
      run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium');
    } else {
      console.error(
        'The browser tests need Chromium. Install it, or set the environment variable CHROMIUM to its path.',
      );
      process.exit(1);
    }
  }
}
