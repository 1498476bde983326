/*
 * Runs poll on fake time with promises that the test resolves by hand, and so decides when and in
 * which order the answers come.
 */
import { poll } from './poll';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('asks once at a time, and takes only the answer to the newest question', async () => {
  const answers: ((text: string) => void)[] = [];
  const seen: string[] = [];
  const ask = () => new Promise<string>((resolve) => answers.push(resolve));
  const polling = poll(ask, (answer) => seen.push(answer), 3000);

  // Twenty pauses go by, yet the first question is unanswered and no second one follows.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answers).toHaveLength(1);
  answers[0]('a');
  await vi.advanceTimersByTimeAsync(2999);
  expect(answers).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(answers).toHaveLength(2);

  // The third question overtakes the second, so 'b' is dropped, and only 'c' sets the timer for
  // the fourth.
  polling.askNow();
  answers[2]('c');
  answers[1]('b');
  await vi.advanceTimersByTimeAsync(3000);
  expect([seen, answers.length]).toEqual([['a', 'c'], 4]);

  polling.stop();
  answers[3]('d');
  await vi.advanceTimersByTimeAsync(60_000);
  expect([seen, answers.length]).toEqual([['a', 'c'], 4]);
});
