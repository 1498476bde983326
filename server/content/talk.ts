/** Talks are written down as they are read; dates, ranges and references are worked out here. */
import { readMarkup } from './markup';
import type { Line } from './types';

type Reaction = 'like' | 'love' | 'lol' | 'norm' | 'sad' | 'angry' | 'dislike';

interface Extras {
  media?: Line['media'];
  /** A piece of the earlier line that this one answers. */
  re?: string;
  /** Who gave which reaction. */
  got?: Partial<Record<Reaction, number[]>>;
  edited?: boolean;
  keyboard?: Line['keyboard'];
}

interface Said extends Extras {
  from: number;
  source: string;
}

/** From here on the lines go on from so many minutes ago. */
interface Pause {
  minutesAgo: number;
}

// Whole minutes, so that the dates made from them are whole seconds.
const now = Math.floor(Date.now() / 60_000);
const minutesOfNight = 6 * 60;

/**
 * A time of the day, so that nobody says good morning at night. Days change at six: whatever
 * `ago` says about the last hours then comes after yesterday's talks, also shortly after midnight.
 */
export function day(daysAgo: number, time: string): Pause {
  const date = new Date((now - minutesOfNight) * 60_000);
  const [hours, minutes] = time.split(':').map(Number);
  date.setDate(date.getDate() - daysAgo);
  date.setHours(hours, minutes, 0, 0);
  return { minutesAgo: now - date.getTime() / 60_000 };
}

/** For talks of today; less than six hours. */
export const ago = (minutes: number): Pause => ({ minutesAgo: minutes });

export const by =
  (from: number) =>
  (source: string, extras: Extras = {}): Said => ({ from, source, ...extras });

export function talk(...entries: (Said | Pause)[]): Line[] {
  const lines: Line[] = [];
  let minutesAgo = 0;
  for (const entry of entries) {
    if ('minutesAgo' in entry) {
      minutesAgo = entry.minutesAgo;
      continue;
    }
    const { from, source, media, re, got, edited, keyboard } = entry;
    const { text, entities, mentions } = readMarkup(source);
    const line: Line = { from, minutesAgo };
    if (text) line.text = text;
    if (entities.length > 0) line.entities = entities;
    if (mentions.length > 0) line.mentions = mentions;
    if (media) line.media = media;
    if (re) line.repliesTo = findLine(lines, re);
    if (got) line.reactions = listReactions(got);
    if (edited) line.edited = true;
    if (keyboard) line.keyboard = keyboard;
    lines.push(line);
    minutesAgo -= minutesToWrite(text);
  }
  return lines;
}

/** In quarters of a minute: 15 seconds for a word, two minutes for a long text. */
const minutesToWrite = (text: string) => Math.min(8, 1 + Math.ceil(text.length / 40)) / 4;

function findLine(lines: Line[], piece: string) {
  const place = lines.findLastIndex(({ text }) => text?.includes(piece));
  if (place < 0) throw new Error(`No earlier line says: ${piece}`);
  return place;
}

const listReactions = (got: NonNullable<Extras['got']>) =>
  Object.entries(got).flatMap(([reaction, people]) =>
    people.map((person) => ({ person, reaction })),
  );
