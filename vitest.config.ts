import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'game',
          include: ['tests/**/*.test.ts'],
          exclude: ['tests/browser/**'],
          // Whole games are played here, also on busy machines.
          testTimeout: 120_000,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/serve.ts',
          // They run beside all others, each with a browser of its own.
          testTimeout: 400_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
