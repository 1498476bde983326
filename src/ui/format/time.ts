// Times are Unix seconds; 0, none, or what is beyond any calendar reads as an empty text.
import { format, isSameDay, isSameYear, isToday, isValid, isYesterday } from 'date-fns';
import { ru } from 'date-fns/locale/ru';

type Seconds = number | null | undefined;

const wording =
  (words: (date: Date) => string) =>
  (seconds: Seconds): string => {
    const date = new Date((seconds || NaN) * 1000);
    return isValid(date) ? words(date) : '';
  };

export const formatMessageTime = wording((date) => format(date, 'HH:mm'));

export const formatChatTime = wording((date) => {
  if (isToday(date)) return format(date, 'HH:mm');
  return isYesterday(date) ? 'Вчера' : format(date, 'dd.MM.yy');
});

export const formatDateSeparator = wording((date) => {
  if (isToday(date)) return 'Сегодня';
  if (isYesterday(date)) return 'Вчера';
  return format(date, isSameYear(date, new Date()) ? 'd MMMM' : 'd MMMM yyyy', { locale: ru });
});

export const formatLastSeen = wording((date) => {
  const age = Math.floor((Date.now() - date.getTime()) / 1000);
  return `был(а) в сети ${lastSeen(date, age)}`;
});

function lastSeen(date: Date, age: number) {
  if (age < 60) return 'только что';
  if (age < 3600) return `${Math.floor(age / 60)} мин назад`;
  if (isToday(date)) return `сегодня в ${format(date, 'HH:mm')}`;
  if (isYesterday(date)) return `вчера в ${format(date, 'HH:mm')}`;
  return format(date, 'dd.MM.yy');
}

export const formatCopyTimestamp = wording((date) =>
  format(date, 'd MMMM yyyy, HH:mm', { locale: ru }),
);

export const isSameDaySeconds = (a: Seconds, b: Seconds) =>
  !!a && !!b && isSameDay(a * 1000, b * 1000);

export function formatClock(duration: number) {
  const seconds = Number.isFinite(duration) && duration > 0 ? Math.floor(duration) : 0;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** The year of a time in seconds, in milliseconds or as a date text; null when it makes no sense. */
export function joinedYear(value: number | string | null | undefined) {
  if (value == null || value === '') return null;
  const number = Number(value);
  const isNumber = typeof value === 'number' || (value.trim() !== '' && !Number.isNaN(number));
  const time = isNumber ? toMilliseconds(number) : Date.parse(String(value));
  const year = new Date(time).getFullYear();
  return year >= 2005 && year <= 2100 ? year : null;
}

const toMilliseconds = (time: number) => (time < 1e12 ? time * 1000 : time);
