// Runs all checks, prints the output of those that fail, and counts the tests.
import { spawn } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';

const REPORTS = '.cache/reports';

interface Result {
  passed: number;
  /** Their names. */
  failed: string[];
  output: string;
}

const run = (command: string) =>
  new Promise<{ ok: boolean; output: string }>((resolve) => {
    const child = spawn(command, {
      shell: true,
      env: { ...process.env, NO_COLOR: '1', PATIENT: '1' },
    });
    let output = '';
    child.stdout.on('data', (chunk) => (output += chunk));
    child.stderr.on('data', (chunk) => (output += chunk));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });

type Step = [name: string, run: () => Promise<Result>];

/** A command that passes or fails as a whole. */
const check = (name: string, command: string): Step => [
  name,
  async () => {
    const { ok, output } = await run(command);
    return { passed: ok ? 1 : 0, failed: ok ? [] : [name], output };
  },
];

interface Report {
  numPassedTests: number;
  testResults: {
    name: string;
    status: string;
    assertionResults: { fullName: string; status: string }[];
  }[];
}

const failures = ({ testResults }: Report) =>
  testResults.flatMap(({ name, status, assertionResults }) => {
    const file = name.replace(`${process.cwd()}/`, '');
    const failed = assertionResults.filter((test) => test.status === 'failed');
    // A file may fail before its first test, or after the last one.
    if (status === 'failed' && !failed.length) return [file];
    return failed.map(({ fullName }) => `${file}: ${fullName}`);
  });

/** A run of Vitest, counted test by test. */
const tests = (name: string, options = '', setting = ''): Step => [
  name,
  async () => {
    const report = `${REPORTS}/${name.replaceAll(' ', '-')}.json`;
    const { ok, output } = await run(
      `${setting} npx vitest run ${options} --silent=passed-only --reporter=dot --reporter=json --outputFile.json=${report}`,
    );
    try {
      const counts: Report = JSON.parse(readFileSync(report, 'utf8'));
      const failed = failures(counts);
      return {
        passed: counts.numPassedTests,
        failed: ok || failed.length ? failed : [name],
        output,
      };
    } catch {
      return { passed: 0, failed: [name], output };
    }
  },
];

/** Whole apps side by side. */
const APPS = 'overtaken returns lost convergence groups channels ringing longList';
const appTests = APPS.replace(/\w+/g, 'test/$&.test.ts');
/** These servers have every habit between them. */
const OTHER_SERVERS = 'SEEDS=6,15';

/**
 * Both run side by side, and the steps of each one after the other: the first ones take all the cores that there are,
 * and would only hold each other up; the others take little more than one.
 */
const LANES: Step[][] = [
  [
    check('browser version', 'script/page'),
    tests('the app in a browser', '--config test/browser/vitest.config.mts'),
    tests('rules, slices and the local server'),
    tests('servers with other habits', appTests, OTHER_SERVERS),
  ],
  [
    check('types', 'npx tsc --noEmit'),
    check(
      'style',
      'npx eslint --max-warnings 0 --cache --cache-strategy content --cache-location .cache/eslint . && ' +
        'npx prettier --check --log-level warn --cache --cache-strategy content --cache-location .cache/prettier .',
    ),
    check('imports', 'npx tsx script/imports.ts'),
    check('bundle for Android', 'npx expo export -p android --output-dir .cache/android-bundle'),
    tests('native project and its manifest', '--config test/native/vitest.config.mts'),
  ],
];

rmSync(REPORTS, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });

let passed = 0;
const failed: string[] = [];

const runLane = async (steps: Step[]) => {
  for (const [name, step] of steps) {
    const started = Date.now();
    const result = await step();
    passed += result.passed;
    failed.push(...result.failed);
    const seconds = ((Date.now() - started) / 1000).toFixed(1);
    console.log(`${result.failed.length ? 'FAILED' : 'ok    '} ${name} (${seconds} s)`);
    if (result.failed.length) console.log(result.output);
  }
};

await Promise.all(LANES.map(runLane));
for (const name of failed) console.log(`FAILED ${name}`);
console.log(`${passed} passed, ${failed.length} failed`);
process.exit(failed.length ? 1 : 0);
