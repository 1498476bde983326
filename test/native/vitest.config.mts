/*
 * Runs this folder's tests, with one time limit for tests and hooks.
 */
import { defineConfig } from 'vitest/config';

import { TEST_MS } from '../patience.mts';

export default defineConfig({
  test: {
    globals: true,
    include: ['test/native/*.test.ts'],
    testTimeout: TEST_MS,
    hookTimeout: TEST_MS,
  },
});
