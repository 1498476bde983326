// One table for the figures of a test: what was measured, the figure, and what it has to stay under.
import { performance } from 'node:perf_hooks';

const rows: [string, string, string][] = [];

export const report = (what: string, figure: number, unit: string, limit?: number) => {
  const text = `${figure < 10 ? figure.toFixed(2) : Math.round(figure)} ${unit}`;
  rows.push([what, text, limit === undefined ? '' : `< ${limit} ${unit}`]);
  if (limit !== undefined) expect.soft(figure, what).toBeLessThan(limit);
};

const printTable = () => {
  if (!rows.length) return;
  const width = (column: number) => Math.max(...rows.map((row) => row[column].length));
  const widths = [width(0), width(1), width(2)];
  console.log(
    `\n${rows.map(([a, b, c]) => `${a.padEnd(widths[0])}  ${b.padStart(widths[1])}  ${c}`).join('\n')}\n`,
  );
  rows.length = 0;
};

// With each test, so that nothing that fails later takes its figures along.
afterEach(printTable);

/** The milliseconds that each takes: they take turns, and the calmest round counts. */
const calmest = (runs: (() => void)[], rounds: number, calls: number) => {
  const best = runs.map(() => Infinity);
  for (let round = 0; round < rounds; round++) {
    runs.forEach((run, i) => {
      const start = performance.now();
      for (let call = 0; call < calls; call++) run();
      best[i] = Math.min(best[i], (performance.now() - start) / calls);
    });
  }
  return best;
};

export const milliseconds = (...runs: (() => void)[]) => calmest(runs, 10, 1);

/** For what is over so soon that only many calls can be measured. */
export const microseconds = (...runs: (() => void)[]) =>
  calmest(runs, 40, 300).map((time) => time * 1000);
