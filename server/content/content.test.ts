import { afterEach, describe, expect, it, vi } from 'vitest';

import { photoNames } from '../pictures';
import { answerTo } from './answers';
import { content } from './index';
import { nameInText, readMarkup } from './markup';
import type { ConversationContent } from './types';

const { people, groups, channels, bots, conversations } = content;

/** Who can read a conversation; a channel's readers are its subscribers. */
function readersOf(talk: ConversationContent): number[] {
  if (talk.kind === 'user') return talk.between;
  if (talk.kind === 'saved') return [talk.of];
  if (talk.kind === 'wall') return people.map(({ id }) => id);
  if (talk.kind === 'bot') return [talk.with];
  if (talk.kind === 'group') return groups.find(({ id }) => id === talk.id)?.members ?? [];
  return channels.find(({ id }) => id === talk.id)?.subscribers ?? [];
}

function writersOf(talk: ConversationContent): number[] {
  if (talk.kind === 'wall') return [talk.of];
  if (talk.kind === 'bot') return [talk.id, talk.with];
  if (talk.kind !== 'channel') return readersOf(talk);
  const channel = channels.find(({ id }) => id === talk.id);
  return channel ? [channel.owner, ...(channel.admins ?? []), ...(channel.staff ?? [])] : [];
}

const named = conversations.map((talk, i) => {
  const who = 'id' in talk ? talk.id : writersOf(talk).join(' and ');
  return { name: `${i}: ${talk.kind} ${who}`, talk };
});

describe('markup', () => {
  it('counts ranges in the text as it is sent, emoji as two units', () => {
    const { text, entities, mentions } = readMarkup(
      '🌿 <b>жирно и <i>косо</i></b>, <@ 12>: <a https://example.org>тут</a>',
    );
    expect(text).toBe('🌿 жирно и косо, Артём Зимин: тут');
    expect(entities).toEqual([
      { type: 'bold', offset: 3, length: 12 },
      { type: 'italic', offset: 11, length: 4 },
      { type: 'text_url', offset: 30, length: 3, url: 'https://example.org' },
    ]);
    expect(mentions).toEqual([{ userId: 12, offset: 17, length: 11 }]);
  });

  it.each(['<b>open', 'closed</b>', '<b><i>crossed</b></i>', '<@ 99>'])('refuses %s', (source) => {
    expect(() => readMarkup(source)).toThrow();
  });
});

describe('the world at the start', () => {
  it('has an id only once, and the people whom one can sign in as', () => {
    const ids = [people, groups, channels, bots].flatMap((list) => list.map(({ id }) => id));
    expect(new Set(ids).size).toBe(ids.length);
    const phones = people.flatMap(({ phone }) => phone ?? []);
    expect(phones).toEqual(Array.from({ length: 9 }, (_, i) => `+7000000000${i + 1}`));
    for (const { handle } of [...people, ...channels]) {
      if (handle) expect(handle).toMatch(/^(?!.*(__|_bot$|_$))[a-z][a-z0-9_]{4,31}$/);
    }
  });

  it.each(named)('$name: everybody named belongs to it', ({ talk }) => {
    const readers = readersOf(talk);
    const writers = writersOf(talk);
    for (const { from, reactions = [], mentions = [] } of talk.lines) {
      expect(writers).toContain(from);
      for (const { person } of reactions) expect(readers).toContain(person);
      for (const { userId } of mentions) expect(readers).toContain(userId);
      for (const reader of readers) {
        expect(reactions.filter(({ person }) => person === reader).length).toBeLessThanOrEqual(3);
      }
    }
    for (const { person, lines } of talk.unread ?? []) {
      expect(readers).toContain(person);
      // Whoever wrote the last lines has read them.
      expect(talk.lines.slice(-lines).map(({ from }) => from)).not.toContain(person);
    }
  });

  it.each(named)('$name: ranges lie on whole words of the text', ({ talk }) => {
    for (const { text = '', entities = [], mentions = [], media = [] } of talk.lines) {
      expect(text || media.length).toBeTruthy();
      expect(text).toBe(text.trim());
      expect(text).not.toMatch(/<\/?\w|\*\*|\]\(/);
      expect(text.length).toBeLessThanOrEqual(4096);
      for (const { offset, length } of entities) {
        const covered = text.slice(offset, offset + length);
        expect(covered).toHaveLength(length);
        expect(covered.trim()).toBe(covered);
        expect(covered).not.toBe('');
      }
      for (const { userId, offset, length } of mentions) {
        expect(text.slice(offset, offset + length)).toBe(nameInText(userId));
      }
      const photos = media.flatMap((item) => (item.type === 'image' ? [item.url] : []));
      for (const url of photos) {
        const [, name] = /photo\/(.+?)(:\d+)?-\d+x/.exec(decodeURIComponent(url)) ?? [];
        expect(photoNames).toContain(name);
      }
    }
  });

  it('shows every kind of formatting', () => {
    const types = conversations.flatMap(({ lines }) =>
      lines.flatMap(({ entities = [] }) => entities.map(({ type }) => type)),
    );
    expect(new Set(types).size).toBe(9);
  });
});

describe('the dates', () => {
  afterEach(() => {
    vi.useRealTimers();
    vi.resetModules();
  });

  // Some lines have a time of the day, others count back from now: they must never cross.
  it.each(['00:01', '05:59', '06:00', '12:00', '23:59'])('fall at %s', async (time) => {
    vi.useFakeTimers({ now: new Date(`2031-05-20T${time}:30`), toFake: ['Date'] });
    vi.resetModules();
    const { content: fresh } = await import('./index');
    for (const { lines } of fresh.conversations) {
      const minutes = lines.map(({ minutesAgo }) => minutesAgo);
      expect(minutes).toEqual([...new Set(minutes)].sort((a, b) => b - a));
      expect(minutes.at(-1)).toBeGreaterThan(0);
      expect(minutes.every((value) => Number.isInteger(value * 60))).toBe(true);
    }
  });
});

describe('answers', () => {
  const answering = people.filter(({ answers }) => answers).map(({ id }) => id);
  const messages = [
    'Привет!',
    'Привет, как дела?',
    'Спасибо большое',
    'Пойдём завтра гулять?',
    'Пока!',
    'Ахаха',
    'А где ключи?',
    '',
    'Расскажу по порядку. '.repeat(20),
    'Понятно',
  ];

  it('come from exactly the people who answer', () => {
    const voices = people.filter(({ id }) => answerTo(id, 'Привет', 0)).map(({ id }) => id);
    expect(voices).toEqual(answering);
  });

  it.each(answering)('of person %i never repeat the last line, whatever is written', (person) => {
    for (let history = 0; history < 60; history++) {
      const lasts = messages.map((message) => answerTo(person, message, history)?.text);
      const nexts = messages.map((message) => answerTo(person, message, history + 1)?.text);
      expect(nexts.filter((next) => lasts.includes(next))).toEqual([]);
    }
  });

  it('fit what was written', () => {
    const answers = messages.map((message) => answerTo(8, message, 0)?.text);
    expect(new Set(answers).size).toBe(messages.length);
    // "показать" only begins like a farewell.
    expect(answerTo(8, 'Могу показать', 0)).toEqual(answerTo(8, 'Понятно', 0));
  });
});
