/** How a birthday is typed ("07.03.1990") and how the server gets it ("1990-03-07"). */
const DOTTED = /^(\d{1,2})\.(\d{1,2})\.(\d{4})$/;
const DASHED = /^(\d{4})-(\d{1,2})-(\d{1,2})$/;

interface CalendarDate {
  day: number;
  month: number;
  year: number;
}

const inDots = (text: string): CalendarDate | undefined => {
  const [day, month, year] = DOTTED.exec(text)?.slice(1).map(Number) ?? [];
  return year === undefined ? undefined : { day, month, year };
};

const inDashes = (text: string): CalendarDate | undefined => {
  const [year, month, day] = DASHED.exec(text)?.slice(1).map(Number) ?? [];
  return year === undefined ? undefined : { day, month, year };
};

const daysIn = ({ month, year }: CalendarDate) => {
  const isLeap = (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0;
  return [31, isLeap ? 29 : 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31][month - 1];
};

const isCalendarValid = (date: CalendarDate) =>
  date.year >= 1900 &&
  date.year <= 2100 &&
  date.month >= 1 &&
  date.month <= 12 &&
  date.day >= 1 &&
  date.day <= daysIn(date);

const twoDigits = (number: number) => String(number).padStart(2, '0');

const dotted = ({ day, month, year }: CalendarDate) =>
  `${twoDigits(day)}.${twoDigits(month)}.${year}`;

/** What the server keeps, as it stands in the field; empty when it is no date. */
export const birthdayToInput = (stored: string) => {
  const text = stored.trim();
  const date = inDashes(text) ?? inDots(text);
  return date && isCalendarValid(date) ? dotted(date) : '';
};

/** Empty for no birthday, null for what is no date. */
export const birthdayInputToIso = (typed: string) => {
  const text = typed.trim();
  if (!text) return '';
  const date = inDots(text);
  if (!date || !isCalendarValid(date)) return null;
  return `${date.year}-${twoDigits(date.month)}-${twoDigits(date.day)}`;
};

const isPartOf = (text: string, whole: string) => {
  let rest = whole;
  return [...text].every((character) => {
    const place = rest.indexOf(character);
    rest = rest.slice(place + 1);
    return place >= 0;
  });
};

/** Puts the points while somebody types; whoever deletes may delete them, too. */
export const maskBirthdayInput = (text: string, before = '') => {
  const pasted = inDashes(text);
  if (pasted) return dotted(pasted);
  if (text.length < before.length && isPartOf(text, before)) return text;
  const digits = text.replace(/\D/g, '');
  if (!digits && text.trim()) return before;
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4, 8)].filter(Boolean).join('.');
};
