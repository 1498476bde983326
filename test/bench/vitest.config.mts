import { mergeConfig } from 'vitest/config';

import unit from '../../vitest.config.mjs';

const config = mergeConfig(unit, {
  test: {
    environment: 'node',
    execArgv: ['--expose-gc'],
    fileParallelism: false,
    testTimeout: 300_000,
    silent: false,
    disableConsoleIntercept: true,
  },
});
config.test.include = ['test/bench/*.bench.ts'];
export default config;
