// Runs all tests, or those that the arguments select. Without a browser, it skips the tests that need one. Where the
// environment variable CI is set, as on build servers, a missing browser is an error.
import { spawnSync } from 'node:child_process';
import { openBrowser } from './browser.ts';

const run = (command: string, ...args: string[]) => spawnSync(command, args, { stdio: 'inherit' }).status;

/** Returns an error if no browser can be started. */
async function checkBrowser(): Promise<Error | undefined> {
  try {
    await (await openBrowser()).close();
  } catch (error) {
    return error as Error;
  }
}

let error = await checkBrowser();
// In a container, Chromium can be installed without asking for a password.
if (error && !process.env.CHROMIUM && process.getuid?.() === 0 && run('apt-get', 'update', '-qq') === 0) {
  run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium');
  error = await checkBrowser();
}
if (error && process.env.CI) throw error;

const selection = [...(error ? ['--project=!browser'] : []), ...process.argv.slice(2)];
process.exitCode = run(process.execPath, 'node_modules/vitest/vitest.mjs', 'run', ...selection) ?? 1;
if (error) {
  const [reason] = String(error.cause).split('\n');
  console.warn(`Skipped the browser tests. ${error.message}\n${reason}`);
}
