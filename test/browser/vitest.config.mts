/*
 * Configures Vitest for the browser tests: imports under `@/` resolve into src, and time limits
 * for tests, hooks and polling come from one shared module.
 */
import { resolve } from 'node:path';

import { defineConfig } from 'vitest/config';

import { TEST_MS, WAIT_MS } from '../patience.mts';

export default defineConfig({
  resolve: { alias: [{ find: /^@\//, replacement: `${resolve('src')}/` }] },
  test: {
    globals: true,
    include: ['test/browser/*.test.ts'],
    testTimeout: TEST_MS,
    hookTimeout: TEST_MS,
    // Journeys wait much of their time.
    maxWorkers: '75%',
    expect: { poll: { timeout: WAIT_MS } },
  },
});
