/** Days and dates in the device's time zone, worded as the app writes them. */
const MONTHS =
  'января февраля марта апреля мая июня июля августа сентября октября ноября декабря'.split(' ');
const SHORT_MONTHS = 'янв. фев. мар. апр. мая июн. июл. авг. сент. окт. нояб. дек.'.split(' ');
const WEEKDAYS = 'вс пн вт ср чт пт сб'.split(' ');

const twoDigits = (number: number) => String(number).padStart(2, '0');

export const isValid = (date: Date) => !Number.isNaN(date.getTime());

export const startOfDay = (time: Date | number, daysLater = 0) => {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater);
};

/** True when `date` lies on the day of `now`, or so many days after it. */
export const isOnDay = (date: Date, now: Date | number, daysLater = 0) =>
  startOfDay(date).getTime() === startOfDay(now, daysLater).getTime();

/** 09:05 */
export const clockTime = (date: Date) =>
  `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;

/** 02.01.26 */
export const dateInDigits = (date: Date) =>
  [date.getDate(), date.getMonth() + 1, date.getFullYear() % 100].map(twoDigits).join('.');

/** 29 декабря 2025 */
export const fullDate = (date: Date) => `${dayAndMonth(date)} ${date.getFullYear()}`;

/** 29 декабря, and the year unless it is that of `now`. */
export const dateSeenFrom = (date: Date, now: Date | number) =>
  isSameYear(date, now) ? dayAndMonth(date) : fullDate(date);

/** 9 мая, сб; in another year 9 янв. 2027. */
export const shortDateSeenFrom = (date: Date, now: Date | number) =>
  isSameYear(date, now)
    ? `${dayAndMonth(date)}, ${WEEKDAYS[date.getDay()]}`
    : `${date.getDate()} ${SHORT_MONTHS[date.getMonth()]} ${date.getFullYear()}`;

const dayAndMonth = (date: Date) => `${date.getDate()} ${MONTHS[date.getMonth()]}`;

const isSameYear = (date: Date, now: Date | number) =>
  date.getFullYear() === new Date(now).getFullYear();
