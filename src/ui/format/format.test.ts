/*
 * Checks the wording helpers against tables of input and expected result: plural forms, times,
 * initials, picture addresses and unread badges. The time cases run on a clock stopped shortly
 * after New Year's midnight, so that today, yesterday and the change of year lie close together.
 * Their dates are built in the local time zone, as the formatters read them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { normalizeImageUri } from './imageUri';
import { membersLabel, messagesLabel, pluralRu, subscribersLabel } from './plural';
import { initialsOf, unreadBadgeText } from './shortTexts';
import {
  formatChatTime,
  formatClock,
  formatCopyTimestamp,
  formatDateSeparator,
  formatLastSeen,
  formatMessageTime,
  isSameDaySeconds,
  joinedYear,
} from './time';

describe('plurals', () => {
  it.each([
    ['one', [1, 21, 101, -1]],
    ['few', [2, 3, 4, 22, 24, 102, 1.5]],
    ['many', [0, 5, 11, 12, 14, 19, 20, 25, 111, 112]],
  ])('%s', (form, counts) => {
    // The count goes into both arrays so that a failure names it. 1.5 is few because the check
    // asks for more than 1 and less than 5.
    for (const count of counts)
      expect([count, pluralRu(count, ['one', 'few', 'many'])]).toEqual([count, form]);
  });

  it('labels', () => {
    expect(membersLabel(24)).toBe('24 участника');
    expect(subscribersLabel(1000)).toBe('1000 подписчиков');
    expect(messagesLabel(1)).toBe('1 сообщение');
  });
});

describe('times', () => {
  // Months count from 0, as in `Date`. The result is in seconds, so it is multiplied by 1000
  // wherever the clock is set.
  const at = (year: number, month: number, day: number, hours = 0, minutes = 0, seconds = 0) =>
    new Date(year, month, day, hours, minutes, seconds).getTime() / 1000;

  // 1 January, so that yesterday lies in another year.
  const now = at(2026, 0, 1, 0, 20);
  beforeEach(() => {
    vi.useFakeTimers({ now: now * 1000 });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it.each([
    [formatMessageTime, at(2025, 4, 3, 9, 5), '09:05'],
    [formatChatTime, at(2026, 0, 1, 0, 1), '00:01'],
    [formatChatTime, at(2026, 0, 1, 23, 59), '23:59'],
    [formatChatTime, at(2025, 11, 31, 8), 'Вчера'],
    [formatChatTime, at(2026, 0, 2, 8), '02.01.26'],
    [formatChatTime, 1e18, ''],
    [formatDateSeparator, at(2026, 0, 1), 'Сегодня'],
    [formatDateSeparator, at(2025, 11, 31), 'Вчера'],
    [formatDateSeparator, at(2025, 11, 29), '29 декабря 2025'],
    [formatDateSeparator, at(2026, 4, 9), '9 мая'],
    [formatCopyTimestamp, at(2025, 7, 3, 7, 8), '3 августа 2025, 07:08'],
    [formatLastSeen, now + 600, 'был(а) в сети только что'],
    [formatLastSeen, now - 59, 'был(а) в сети только что'],
    [formatLastSeen, now - 60, 'был(а) в сети 1 мин назад'],
    // Yesterday, but minutes come first.
    [formatLastSeen, now - 3599, 'был(а) в сети 59 мин назад'],
    [formatLastSeen, now - 3600, 'был(а) в сети вчера в 23:20'],
    [formatLastSeen, at(2025, 11, 30, 12), 'был(а) в сети 30.12.25'],
  ])('%o of %d is %s', (format, time, text) => {
    expect(format(time)).toBe(text);
    // Runs with each formatter of the table: 0 stands for no time, not for 1970.
    expect(format(0)).toBe('');
  });

  it('an hour ago, still today', () => {
    // At 00:20 an hour ago is still yesterday, so the wording for today needs a later clock.
    vi.setSystemTime(at(2026, 0, 1, 12) * 1000);
    expect(formatLastSeen(at(2026, 0, 1, 11))).toBe('был(а) в сети сегодня в 11:00');
  });

  it('same day', () => {
    expect(isSameDaySeconds(at(2026, 0, 1), at(2026, 0, 1, 23, 59, 59))).toBe(true);
    expect(isSameDaySeconds(at(2026, 0, 1), at(2025, 11, 31, 23, 59, 59))).toBe(false);
    // The same moment twice, yet false, because 0 means no time.
    expect(isSameDaySeconds(0, 0)).toBe(false);
  });

  it.each([
    [0, '0:00'],
    [-5, '0:00'],
    [NaN, '0:00'],
    [Infinity, '0:00'],
    [65.9, '1:05'],
    [3600, '60:00'],
  ])('%d seconds on the clock', (seconds, text) => expect(formatClock(seconds)).toBe(text));

  // One June day as seconds, milliseconds, numeric text and ISO text, then a year on either side
  // of the range from 2005 to 2100, and values that hold no date.
  it.each([
    [at(2021, 5, 1), 2021],
    [at(2021, 5, 1) * 1000, 2021],
    [String(at(2021, 5, 1)), 2021],
    ['2021-06-01T12:00:00Z', 2021],
    [at(1999, 5, 1), null],
    [at(2101, 5, 1) * 1000, null],
    ['давно', null],
    ['', null],
    [undefined, null],
  ])('joined %o in %o', (value, year) => expect(joinedYear(value)).toBe(year));
});

// What is drawn as one character stays whole: the astronaut, the flag, the letter with its breve.
// Without a space there is only one word, hence the heart alone.
it.each([
  ['Анна Иванова', 'АИ'],
  ['анна мария иванова', 'АМ'],
  ['  мария ', 'М'],
  ['', '?'],
  ['   ', '?'],
  [undefined, '?'],
  ['😀 Смех', '😀С'],
  ['👩🏽‍🚀 космос', '👩🏽‍🚀К'],
  ['🇷🇺🇰🇿 флаги', '🇷🇺Ф'],
  ['❤️любовь', '❤️'],
  ['и\u0306од', 'И\u0306'],
])('initials of %o are %s', (name, initials) => expect(initialsOf(name)).toBe(initials));

it.each([
  [' //a.ru/1.jpg ', 'https://a.ru/1.jpg'],
  ['http://a.ru/1.jpg', 'https://a.ru/1.jpg'],
  ['HTTP://a.ru/1.jpg', 'HTTP://a.ru/1.jpg'],
  ['file:///1.jpg', 'file:///1.jpg'],
  ['  ', null],
  [null, null],
])('picture address %o becomes %o', (uri, address) => expect(normalizeImageUri(uri)).toBe(address));

// Fractions are cut before the check for zero, so 0.7 shows nothing and 1.9 shows 1.
it.each([
  [0, null],
  [-3, null],
  [0.7, null],
  [NaN, null],
  [1.9, '1'],
  [99, '99'],
  [100, '99+'],
])('%d unread shows %o', (count, text) => expect(unreadBadgeText(count)).toBe(text));
