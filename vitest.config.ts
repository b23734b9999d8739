import { defineConfig } from 'vitest/config';
import { hashRules } from './scripts/hashRules.ts';

export default defineConfig({
  test: {
    projects: [
      {
        define: { __RULES_HASH__: JSON.stringify(hashRules()) },
        test: {
          name: 'game',
          include: ['tests/**/*.test.ts'],
          exclude: ['tests/browser/**'],
          // These tests play whole games, which takes long on busy machines.
          testTimeout: 120_000,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/serve.ts',
          // These run in parallel with the other tests, and each starts its own browser.
          testTimeout: 400_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
