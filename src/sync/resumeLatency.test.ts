// @vitest-environment jsdom
import * as clientLog from '@/lib/clientLog';

import { markResume, reportTabPressLatency } from './resumeLatency';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the first tab press within 15 seconds of a return is reported, once for each return', () => {
  const report = vi.spyOn(clientLog, 'capturePerf').mockReturnValue();
  // The 20 ms after the press let the faked animation frame run, in which the report is made.
  // splice(0) returns the calls and empties the list, so each press shows only its own.
  const pressAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    reportTabPressLatency();
    vi.advanceTimersByTime(20);
    return report.mock.calls.splice(0);
  };
  expect(pressAfter(0)).toEqual([]);

  markResume(Date.now());
  const context = { sinceResumeMs: 2000, frameAfterHandlerMs: expect.any(Number) };
  expect(pressAfter(2000)).toEqual([['tab-press-after-resume', context]]);
  // This press comes 4020 ms after the return, still within the window, so only the reported flag
  // holds it back.
  expect(pressAfter(2000)).toEqual([]);

  markResume(Date.now());
  expect(pressAfter(15_001)).toEqual([]);
  // A clock that was put back doesn't bring the return nearer.
  vi.setSystemTime(Date.now() - 10_000);
  // By the clock only 5021 ms have passed now (15,001 + 20 - 10,000). The press would count if the
  // late one before it hadn't dropped the mark.
  expect(pressAfter(0)).toEqual([]);

  markResume(Date.now());
  expect(pressAfter(15_000)).toHaveLength(1);
});
