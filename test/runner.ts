import { TestRunner, type RunnerTask, type RunnerTestFile } from 'vitest';

const HINT = `
If this needs a browser's page, begin the file with the line
// @vitest-environment jsdom`;

/** What is missing without a page; some code waits for it for ever. */
const MAY_MISS_PAGE = /\b(is not defined|timed out)\b/;

const explain = ({ result }: RunnerTask) => {
  if (typeof document !== 'undefined') return;
  for (const error of result?.errors ?? []) {
    if (MAY_MISS_PAGE.test(error.message)) error.message += HINT;
  }
};

/** Says how a test gets a browser's page when it seems to lack one. */
export default class extends TestRunner {
  onCollected = (files: RunnerTestFile[]) => files.forEach(explain);

  async onAfterRunSuite(suite: Parameters<TestRunner['onAfterRunSuite']>[0]) {
    explain(suite);
    await super.onAfterRunSuite(suite);
  }

  onAfterRunTask(test: Parameters<TestRunner['onAfterRunTask']>[0]) {
    explain(test);
    super.onAfterRunTask(test);
  }
}
