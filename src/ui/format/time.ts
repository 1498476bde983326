// Times are Unix seconds; 0, none, or what is beyond any calendar reads as an empty text.
import { clockTime, dateInDigits, dateSeenFrom, fullDate, isOnDay, isValid } from './calendar';

type Seconds = number | null | undefined;

const wording =
  (words: (date: Date) => string) =>
  (seconds: Seconds): string => {
    // `null * 1000` would be 0 and read as 1970, so 0 and empty values become NaN first and give
    // an invalid date.
    const date = new Date((seconds || NaN) * 1000);
    return isValid(date) ? words(date) : '';
  };

const isToday = (date: Date) => isOnDay(date, Date.now());
const isYesterday = (date: Date) => isOnDay(date, Date.now(), -1);

export const formatMessageTime = wording(clockTime);

export const formatChatTime = wording((date) => {
  if (isToday(date)) return clockTime(date);
  return isYesterday(date) ? 'Вчера' : dateInDigits(date);
});

export const formatDateSeparator = wording((date) => {
  if (isToday(date)) return 'Сегодня';
  if (isYesterday(date)) return 'Вчера';
  return dateSeenFrom(date, Date.now());
});

export const formatLastSeen = wording((date) => {
  // Negative for a time ahead of the device's clock, which `lastSeen` then words like one under a
  // minute old.
  const age = Math.floor((Date.now() - date.getTime()) / 1000);
  return `был(а) в сети ${lastSeen(date, age)}`;
});

function lastSeen(date: Date, age: number) {
  // Elapsed time goes before calendar days: at 00:20, 59 minutes ago was yesterday but still reads
  // in minutes.
  if (age < 60) return 'только что';
  if (age < 3600) return `${Math.floor(age / 60)} мин назад`;
  if (isToday(date)) return `сегодня в ${clockTime(date)}`;
  if (isYesterday(date)) return `вчера в ${clockTime(date)}`;
  return dateInDigits(date);
}

export const formatCopyTimestamp = wording((date) => `${fullDate(date)}, ${clockTime(date)}`);

export const isSameDaySeconds = (a: Seconds, b: Seconds) =>
  !!a && !!b && isOnDay(new Date(a * 1000), b * 1000);

export function formatClock(duration: number) {
  // 65.9 becomes 65 and so 1:05. Minutes run on past 59, so 3600 gives 60:00.
  const seconds = Number.isFinite(duration) && duration > 0 ? Math.floor(duration) : 0;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** The same, with the hours apart: 0:59, 12:05, 1:02:03. */
export function formatLongClock(duration: number) {
  // 3723 holds 1 hour and leaves 123 seconds, whose 2:03 is padded to 02:03.
  const hours = Math.floor(duration / 3600);
  return hours > 0
    ? `${hours}:${formatClock(duration % 3600).padStart(5, '0')}`
    : formatClock(duration);
}

/** The year of a time in seconds, in milliseconds or as a date text; null when it makes no sense. */
export function joinedYear(value: number | string | null | undefined) {
  if (value == null || value === '') return null;
  const number = Number(value);
  // Blank text would turn into the number 0, so it goes to `Date.parse` instead, whose NaN fails
  // the range check below and ends as null.
  const isNumber = typeof value === 'number' || (value.trim() !== '' && !Number.isNaN(number));
  const time = isNumber ? toMilliseconds(number) : Date.parse(String(value));
  const year = new Date(time).getFullYear();
  return year >= 2005 && year <= 2100 ? year : null;
}

/**
 * 1e12 milliseconds lie in 2001 and 1e12 seconds far beyond 2100, so no year that `joinedYear`
 * accepts is read in the wrong unit.
 */
const toMilliseconds = (time: number) => (time < 1e12 ? time * 1000 : time);
