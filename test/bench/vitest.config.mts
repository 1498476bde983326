import { availableParallelism } from 'node:os';

import { mergeConfig } from 'vitest/config';

import unit from '../../vitest.config.mjs';

const config = mergeConfig(unit, {
  test: {
    environment: 'node',
    execArgv: ['--expose-gc'],
    // They wait much of their time: with four cores each, none feels the others.
    maxWorkers: Math.ceil(availableParallelism() / 4),
    testTimeout: 300_000,
    silent: false,
    disableConsoleIntercept: true,
  },
});
config.test.include = ['test/bench/*.bench.ts'];
export default config;
