import { resolve } from 'node:path';

import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { alias: [{ find: /^@\//, replacement: `${resolve('src')}/` }] },
  test: {
    globals: true,
    include: ['test/browser/*.test.ts'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Journeys wait much of their time.
    maxWorkers: '75%',
    expect: { poll: { timeout: 20_000 } },
  },
});
