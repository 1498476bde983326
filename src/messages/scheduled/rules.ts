/*
 * Holds the rules for choosing a send time and the texts that go with it. A day from
 * `buildDayOptions` is joined with an hour and a minute by `composeScheduleDate`, and
 * `splitScheduleDate` takes such a time apart again. `validateScheduleDate` sets the limits, which
 * the ready-made choices must pass too. The functions keep no state and get the current time from
 * their caller, so one reading of the clock can serve several of them.
 */
import {
  clockTime,
  dateSeenFrom,
  isOnDay,
  isValid,
  shortDateSeenFrom,
  startOfDay,
} from '@/ui/format/calendar';
import { pluralRu } from '@/ui/format/plural';

// Send times are Unix seconds, "now" and the starts of days milliseconds, all in the device's time zone.

const SCHEDULE_MIN_LEAD_SEC = 10;
const SCHEDULE_MAX_AHEAD_SEC = 365 * 24 * 60 * 60;
/**
 * Today and the 365 days after it. The limit on sending is counted in seconds, so it falls partway
 * through the last day: a late hour there can still be refused as too far.
 */
const SCHEDULE_DAY_COUNT = 366;

const ERROR_TEXTS = {
  SCHEDULE_DATE_INVALID: 'Не удалось разобрать время отправки',
  SCHEDULE_DATE_PAST: 'Выберите время в будущем — хотя бы через несколько секунд',
  SCHEDULE_DATE_TOO_FAR: 'Слишком далеко: отложить можно не больше чем на год',
  SCHEDULE_LIMIT_REACHED: 'Слишком много отложенных сообщений — отправьте или отмените часть',
  SCHEDULE_NOT_FOUND: 'Это отложенное сообщение уже отправлено или отменено',
  SCHEDULE_DISABLED: 'Отложенная отправка сейчас недоступна',
  MEDIA_PENDING: 'Вложения ещё загружаются — дождитесь окончания загрузки',
  SCHEDULE_FAILED: 'Не удалось отложить сообщение — проверьте связь',
};

type KnownError = keyof typeof ERROR_TEXTS;

/** The server may send codes that aren't known here. */
export type ScheduleErrorCode = KnownError | (string & {});

type ScheduleDateCheck =
  { ok: true; scheduleDate: number } | { ok: false; error: ScheduleErrorCode };

interface SchedulePreset {
  label: string;
  scheduleDate: number;
}

export interface ScheduleDayOption {
  startMs: number;
  label: string;
}

interface ScheduleParts {
  dayStartMs: number;
  hour: number;
  minute: number;
}

/**
 * Codes may come from the server, so only the table's own keys count; a plain lookup of
 * `constructor` would return an inherited function. Unknown codes get the general text.
 */
export const scheduleErrorText = (code: ScheduleErrorCode) =>
  Object.hasOwn(ERROR_TEXTS, code)
    ? ERROR_TEXTS[code as KnownError]
    : 'Не удалось отложить сообщение';

const toSeconds = (ms: number) => Math.floor(ms / 1000);

export const validateScheduleDate = (seconds: number, nowSeconds: number): ScheduleDateCheck => {
  const scheduleDate = Math.trunc(seconds);
  // This has to come first: comparisons with NaN are false, so NaN would slip past both limits
  // below and be accepted.
  if (!Number.isFinite(scheduleDate) || scheduleDate <= 0) {
    return { ok: false, error: 'SCHEDULE_DATE_INVALID' };
  }
  if (scheduleDate < nowSeconds + SCHEDULE_MIN_LEAD_SEC) {
    return { ok: false, error: 'SCHEDULE_DATE_PAST' };
  }
  if (scheduleDate > nowSeconds + SCHEDULE_MAX_AHEAD_SEC) {
    return { ok: false, error: 'SCHEDULE_DATE_TOO_FAR' };
  }
  return { ok: true, scheduleDate };
};

/**
 * `setHours` works on the local clock, so 9:00 stays 9:00 on a day when the clocks change; adding
 * nine hours to midnight would miss it. Seconds are set to zero.
 */
export const composeScheduleDate = (dayStartMs: number, hours: number, minutes: number) =>
  toSeconds(new Date(dayStartMs).setHours(hours, minutes, 0, 0));

/**
 * Seconds within the minute are lost: 23:59:30 comes back as 23:59.
 */
export const splitScheduleDate = (seconds: number): ScheduleParts => {
  const date = new Date(seconds * 1000);
  return {
    dayStartMs: startOfDay(date).getTime(),
    hour: date.getHours(),
    minute: date.getMinutes(),
  };
};

const dayStart = (now: number, daysAhead: number) => startOfDay(now, daysAhead).getTime();

export const schedulePresets = (now: number): SchedulePreset[] => {
  const nowSeconds = toSeconds(now);
  // Offered only while more than ten seconds remain. At 18:59:50 exactly ten are left, so the
  // choice already moves to 9:00 tomorrow.
  const tonight = composeScheduleDate(dayStart(now, 0), 19, 0);
  const tomorrow = dayStart(now, 1);
  return [
    { label: 'Через 30 минут', scheduleDate: nowSeconds + 30 * 60 },
    { label: 'Через 1 час', scheduleDate: nowSeconds + 60 * 60 },
    tonight > nowSeconds + SCHEDULE_MIN_LEAD_SEC
      ? { label: 'Сегодня в 19:00', scheduleDate: tonight }
      : { label: 'Завтра в 9:00', scheduleDate: composeScheduleDate(tomorrow, 9, 0) },
    { label: 'Завтра в 19:00', scheduleDate: composeScheduleDate(tomorrow, 19, 0) },
  ].filter(({ scheduleDate }) => validateScheduleDate(scheduleDate, nowSeconds).ok);
};

const dayLabel = (startMs: number, now: number, daysAhead: number) => {
  if (daysAhead === 0) return 'Сегодня';
  if (daysAhead === 1) return 'Завтра';
  return shortDateSeenFrom(new Date(startMs), now);
};

export const buildDayOptions = (now: number, count = SCHEDULE_DAY_COUNT): ScheduleDayOption[] =>
  Array.from({ length: count }, (_, daysAhead) => {
    const startMs = dayStart(now, daysAhead);
    return { startMs, label: dayLabel(startMs, now, daysAhead) };
  });

/**
 * Missing and zero times become NaN and so an invalid date, as do numbers too large for a `Date`;
 * all of them give an empty text. A time earlier today still reads as today.
 */
export const formatScheduleAt = (seconds: number | null | undefined, now: number) => {
  const date = new Date((seconds || NaN) * 1000);
  if (!isValid(date)) return '';
  const time = clockTime(date);
  if (isOnDay(date, now)) return `Сегодня в ${time}`;
  if (isOnDay(date, now, 1)) return `Завтра в ${time}`;
  return `${dateSeenFrom(date, now)} в ${time}`;
};

/**
 * The forms stand in the order for 1, 3 and 5; 21 takes the first and 11 the last.
 */
export const scheduledCountLabel = (count: number) =>
  `${count} ${pluralRu(count, [
    'отложенное сообщение',
    'отложенных сообщения',
    'отложенных сообщений',
  ])}`;
