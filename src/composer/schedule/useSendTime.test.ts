// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useSendTime } from './useSendTime';
import { renderHook } from '../../../test/renderHook';

/**
 * In local time and with months from zero, as Date takes them: 2027, 0, 2, 9, 5 is 9:05 on 2
 * January.
 */
const seconds = (...parts: [number, number, number, number, number]) =>
  new Date(...parts).getTime() / 1000;

beforeEach(() => {
  // Only Date is faked, so real timers go on running. The 30 seconds matter: 12:00 of the same day
  // has already passed.
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12, 0, 30), toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
});

// 11:00 is over by then, so it gives the same proposal as no time at all.
test.each([
  [undefined, 'Сегодня в 12:30'],
  [seconds(2027, 0, 1, 11, 0), 'Сегодня в 12:30'],
  [seconds(2027, 0, 2, 9, 5), 'Завтра в 09:05'],
])('opened with %j it proposes %j', async (initial, label) => {
  const { result } = await renderHook(createStore(), useSendTime, initial);
  expect(result.current.label).toBe(label);
});

test('a time at which nothing can be sent is refused until another one is chosen', async () => {
  const { result } = await renderHook(createStore(), useSendTime);
  const choose = (part: Partial<typeof result.current.choice>) =>
    act(async () => result.current.choose(part));
  const confirm = () => act(async () => result.current.confirm());

  // Turns the proposed 12:30 into 12:00, half a minute ago.
  await choose({ minute: 0 });
  expect(await confirm()).toBeNull();
  expect(result.current.error).toBe('SCHEDULE_DATE_PAST');

  // Any choice takes the old error away, even one that is no better; only confirm checks again.
  await choose({ day: result.current.days.length - 1, hour: 23 });
  expect(result.current.error).toBeNull();
  expect(await confirm()).toBeNull();
  expect(result.current.error).toBe('SCHEDULE_DATE_TOO_FAR');

  const tomorrow = seconds(2027, 0, 2, 19, 0);
  await act(async () => result.current.choosePreset(tomorrow));
  expect(result.current).toMatchObject({ error: null, choice: { day: 1, hour: 19, minute: 0 } });
  expect(await confirm()).toBe(tomorrow);
});
