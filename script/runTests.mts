// Runs all checks, prints the output of those that fail, and counts the tests.
import { spawn } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';

const REPORTS = '.cache/reports';

interface Result {
  passed: number;
  failed: number;
  output: string;
}

const run = (command: string) =>
  new Promise<{ ok: boolean; output: string }>((resolve) => {
    const child = spawn(command, { shell: true, env: { ...process.env, NO_COLOR: '1' } });
    let output = '';
    child.stdout.on('data', (chunk) => (output += chunk));
    child.stderr.on('data', (chunk) => (output += chunk));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });

/** A command that passes or fails as a whole. */
const check = (command: string) => async (): Promise<Result> => {
  const { ok, output } = await run(command);
  return { passed: ok ? 1 : 0, failed: ok ? 0 : 1, output };
};

/** A run of Vitest, counted test by test. */
const tests =
  (name: string, options = '', setting = '') =>
  async (): Promise<Result> => {
    const report = `${REPORTS}/${name}.json`;
    const { ok, output } = await run(
      `${setting} npx vitest run ${options} --reporter=default --reporter=json --outputFile.json=${report}`,
    );
    try {
      const counts = JSON.parse(readFileSync(report, 'utf8'));
      const failed = counts.numFailedTests || (ok ? 0 : 1);
      return { passed: counts.numPassedTests, failed, output };
    } catch {
      return { passed: 0, failed: 1, output };
    }
  };

/** Whole apps side by side. */
const APPS = ['overtaken', 'returns', 'lost', 'convergence', 'groups', 'channels', 'ringing'];
const appTests = APPS.map((name) => `test/${name}.test.ts`).join(' ');
/** These servers have every habit between them. */
const OTHER_SERVERS = 'SEEDS=6,15';

type Step = [name: string, run: () => Promise<Result>];

/** They run side by side, and the steps of each one after the other. */
const LANES: Step[][] = [
  [
    ['browser version', check('script/page')],
    ['the app in a browser', tests('browser', '--config test/browser/vitest.config.mts')],
  ],
  [
    ['rules, slices and the local server', tests('unit')],
    ['bundle for Android', check('npx expo export -p android --output-dir .cache/android-bundle')],
    ['native project and its manifest', tests('native', '--config test/native/vitest.config.mts')],
  ],
  [
    ['types', check('npx tsc --noEmit')],
    ['style', check('npx eslint --max-warnings 0 . && npx prettier --check --log-level warn .')],
    ['imports', check('npx tsx script/imports.ts')],
    ['servers with other habits', tests('habits', appTests, OTHER_SERVERS)],
  ],
];

rmSync(REPORTS, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });

const total = { passed: 0, failed: 0 };

const runLane = async (steps: Step[]) => {
  for (const [name, step] of steps) {
    const started = Date.now();
    const { passed, failed, output } = await step();
    total.passed += passed;
    total.failed += failed;
    const seconds = ((Date.now() - started) / 1000).toFixed(1);
    console.log(`${failed ? 'FAILED' : 'ok    '} ${name} (${seconds} s)`);
    if (failed) console.log(output);
  }
};

await Promise.all(LANES.map(runLane));
console.log(`${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed ? 1 : 0);
