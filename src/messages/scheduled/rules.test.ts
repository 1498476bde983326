/*
 * Checks the time arithmetic and the Russian wording for scheduled messages. The current time is
 * handed in as an argument, so results don't depend on when the tests run. Dates are built in the
 * device's time zone, which is also how the tested functions read them.
 */
import {
  buildDayOptions,
  composeScheduleDate,
  formatScheduleAt,
  scheduledCountLabel,
  scheduleErrorText,
  schedulePresets,
  splitScheduleDate,
  validateScheduleDate,
} from './rules';

/**
 * Months count from 1 here, while `Date` counts them from 0: `at(2026, 3, 5)` is 5 March.
 */
const at = (...parts: [number, number, number, number?, number?, number?]) => {
  const [year, month, ...rest] = parts;
  return new Date(year, month - 1, ...rest).getTime();
};
const seconds = (ms: number) => ms / 1000;

const NOW = 1_760_000_000;
const YEAR = 31_536_000;

// Fractions are cut before the limits apply: 10.9 seconds ahead becomes 10, which just passes, and
// 0.5 becomes 0, which is invalid rather than past. Exactly one year ahead still passes.
test.each([
  [NOW + 10.9, NOW + 10],
  [NOW + 9, 'SCHEDULE_DATE_PAST'],
  [NOW + YEAR, NOW + YEAR],
  [NOW + YEAR + 1, 'SCHEDULE_DATE_TOO_FAR'],
  [0.5, 'SCHEDULE_DATE_INVALID'],
  [NaN, 'SCHEDULE_DATE_INVALID'],
  [Infinity, 'SCHEDULE_DATE_INVALID'],
])('%d is sent as, or refused with, %s', (date, expected) => {
  const check = validateScheduleDate(date, NOW);
  expect(check.ok ? check.scheduleDate : check.error).toBe(expected);
});

// Ten seconds after 18:59:45 it is still before 19:00, so this evening is offered; ten seconds
// after 18:59:55 it is 19:00:05, so tomorrow morning takes its place.
test.each([
  [at(2026, 3, 5, 18, 59, 45), 'Сегодня в 19:00', at(2026, 3, 5, 19)],
  [at(2026, 3, 5, 18, 59, 55), 'Завтра в 9:00', at(2026, 3, 6, 9)],
  [at(2026, 12, 31, 23), 'Завтра в 9:00', at(2027, 1, 1, 9)],
])('the third quick choice follows the clock', (now, label, time) => {
  // The extra half second must be dropped, or the first choice would not be exactly 1800 seconds
  // away.
  const presets = schedulePresets(now + 500);
  expect(presets).toHaveLength(4);
  expect(presets[0]).toEqual({ label: 'Через 30 минут', scheduleDate: seconds(now) + 1800 });
  expect(presets[2]).toEqual({ label, scheduleDate: seconds(time) });
});

test('the days to choose from begin today and name another year', () => {
  const days = buildDayOptions(at(2026, 12, 29, 15));
  expect(days).toHaveLength(366);
  expect(days.slice(0, 4).map(({ label }) => label)).toEqual([
    'Сегодня',
    'Завтра',
    '31 декабря, чт',
    '1 янв. 2027',
  ]);
  expect(days[3].startMs).toBe(at(2027, 1, 1));
});

test('day, hour and minute make a time and come back from it', () => {
  const time = composeScheduleDate(at(2026, 3, 5), 23, 59);
  expect(time).toBe(seconds(at(2026, 3, 5, 23, 59)));
  expect(splitScheduleDate(time + 30)).toEqual({
    dayStartMs: at(2026, 3, 5),
    hour: 23,
    minute: 59,
  });
});

// Zero counts as no time at all, and 1e18 milliseconds lies beyond what a `Date` can hold; both
// give an empty text.
test.each([
  [at(2026, 12, 30, 9, 5), 'Сегодня в 09:05'],
  [at(2026, 12, 31, 0, 0), 'Завтра в 00:00'],
  [at(2026, 5, 1, 12, 0), '1 мая в 12:00'],
  [at(2027, 1, 2, 12, 0), '2 января 2027 в 12:00'],
  [0, ''],
  [1e18, ''],
])('a send time reads as a person would say it', (time, expected) => {
  expect(formatScheduleAt(seconds(time), at(2026, 12, 30, 15))).toBe(expected);
});

test('counts and refusals have their words', () => {
  expect([1, 3, 5, 11, 21].map(scheduledCountLabel)).toEqual([
    '1 отложенное сообщение',
    '3 отложенных сообщения',
    '5 отложенных сообщений',
    '11 отложенных сообщений',
    '21 отложенное сообщение',
  ]);
  expect(scheduleErrorText('MEDIA_PENDING')).toMatch('Вложения ещё загружаются');
  // Every plain object inherits `constructor`, so this code must get the general text and not the
  // inherited function.
  expect(scheduleErrorText('constructor')).toBe('Не удалось отложить сообщение');
});
