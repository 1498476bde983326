// One table for all figures: what was measured, the figure, and what it has to stay under.
import { performance } from 'node:perf_hooks';

const rows: [string, string, string][] = [];

export const report = (what: string, figure: number, unit: string, limit?: number) => {
  const text = `${figure < 10 ? figure.toFixed(2) : Math.round(figure)} ${unit}`;
  rows.push([what, text, limit === undefined ? '' : `< ${limit} ${unit}`]);
  if (limit !== undefined) expect(figure, what).toBeLessThan(limit);
};

export const printTable = () => {
  const width = (column: number) => Math.max(...rows.map((row) => row[column].length));
  const widths = [width(0), width(1), width(2)];
  console.log(
    `\n${rows.map(([a, b, c]) => `${a.padEnd(widths[0])}  ${b.padStart(widths[1])}  ${c}`).join('\n')}\n`,
  );
  rows.length = 0;
};

export const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

/** The median time of one call, in microseconds, over runs of many calls. */
export const microseconds = (calls: number, run: (call: number) => void) => {
  const runs: number[] = [];
  for (let round = 0; round < 15; round++) {
    const start = performance.now();
    for (let call = 0; call < calls; call++) run(round * calls + call);
    runs.push(((performance.now() - start) * 1000) / calls);
  }
  return median(runs);
};
