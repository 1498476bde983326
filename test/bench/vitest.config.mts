import { availableParallelism } from 'node:os';

import { mergeConfig } from 'vitest/config';

import unit from '../../vitest.config.mjs';

/** They hold times themselves against a limit, not beside something bare that is as slow on a busy machine. */
const ALONE = ['call', 'conversation', 'groupCall', 'sync', 'viewer'].map(
  (name) => `test/bench/${name}.bench.ts`,
);

const group = (groupOrder: number, maxWorkers: number, files: object) => ({
  extends: true as const,
  test: { name: `${groupOrder}`, maxWorkers, sequence: { groupOrder }, ...files },
});

const config = mergeConfig(unit, {
  test: {
    environment: 'node',
    execArgv: ['--expose-gc'],
    testTimeout: 300_000,
    silent: false,
    disableConsoleIntercept: true,
  },
});
config.test.include = [];
config.test.projects = [
  group(0, 1, { include: ALONE }),
  // They wait much of their time: with four cores each, none feels the others.
  group(1, Math.ceil(availableParallelism() / 4), {
    include: ['test/bench/*.bench.ts'],
    exclude: ALONE,
  }),
];
export default config;
