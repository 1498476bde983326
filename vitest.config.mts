import { resolve } from 'node:path';

import { defineConfig } from 'vitest/config';

import { TEST_MS, WAIT_MS } from './test/patience.mts';

/**
 * `SEEDS=1-20 npx vitest run test/lost.test.ts` runs a test against twenty servers with other habits, `SEEDS=6,15`
 * against two. A failure names its own: `HABITS=7 npx vitest run test/lost.test.ts` repeats it.
 */
const ranges: string[] = process.env.SEEDS?.split(',') ?? [];
const seeds = ranges.flatMap((range) => {
  const [first, last = first] = range.split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, i) => String(first + i));
});

// Tests run what the browser runs: the `.web` twins and React Native for the web.
export default defineConfig({
  resolve: {
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      // Node would take its other build, which asks for the phone's React Native.
      {
        find: /^react-native-safe-area-context$/,
        replacement: resolve('node_modules/react-native-safe-area-context/lib/module/index.js'),
      },
      { find: /^@\//, replacement: `${resolve('src')}/` },
    ],
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
  },
  define: {
    __DEV__: 'true',
    'process.env.EXPO_OS': '"web"',
    'process.env.APP_MANIFEST': JSON.stringify(JSON.stringify({ version: '1.0.0', extra: {} })),
  },
  test: {
    globals: true,
    // A page costs more than most tests: those that need one say so in their first line.
    environment: 'node',
    runner: 'test/runner.ts',
    setupFiles: ['test/setup.ts'],
    testTimeout: TEST_MS,
    hookTimeout: TEST_MS,
    expect: { poll: { timeout: WAIT_MS } },
    include: ['{src,server}/**/*.test.ts?(x)', 'test/*.test.ts'],
    projects: seeds.length
      ? seeds.map((HABITS) => ({
          extends: true as const,
          test: { name: `HABITS=${HABITS}`, env: { HABITS } },
        }))
      : undefined,
    server: { deps: { inline: [/@?expo/, /react-native/, /@react-native/] } },
  },
});
