import { resolve } from 'node:path';

import { defineConfig } from 'vitest/config';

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
    // Starting a whole app or a server takes its time on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    include: ['{src,server}/**/*.test.ts?(x)', 'test/*.test.ts'],
    server: { deps: { inline: [/@?expo/, /react-native/, /@react-native/] } },
  },
});
