/*
 * Pins down how finished calls are worded and marked: a table of outcomes, durations and
 * directions goes through callLabel, and a second test covers the missed mark, the direction and
 * the title.
 */
import { callDirection, callGlyph, callLabel, callTitle, type CallDirection } from './labels';

// 'constructor' stands for words that each plain object inherits: the lookup must not find them,
// but fall back to 'Звонок' as it does for 'abducted'.
test.each<[string, number | undefined, CallDirection, string]>([
  ['completed', undefined, 'incoming', '0:00'],
  ['completed', 59_999, 'incoming', '0:59'],
  ['completed', 60_000, 'outgoing', '1:00'],
  ['completed', 3_600_000, 'outgoing', '1:00:00'],
  ['completed', 3_725_000, 'outgoing', '1:02:05'],
  ['failed', 30_000, 'incoming', '0:30'],
  ['failed', undefined, 'incoming', 'Не удалось'],
  ['busy', 0, 'incoming', 'Занято'],
  ['missed', 0, 'outgoing', 'Нет ответа'],
  ['declined', undefined, 'incoming', 'Вы отклонили'],
  ['abducted', undefined, 'outgoing', 'Звонок'],
  ['constructor', undefined, 'outgoing', 'Звонок'],
])('a call that was %s and took %s ms, %s, reads %s', (outcome, durationMs, direction, label) =>
  expect(callLabel({ outcome, durationMs }, direction)).toBe(label),
);

test('only calls that came in and rang in vain are missed', () => {
  const glyphs = ['missed', 'cancelled', 'busy', 'declined', 'completed'].flatMap((outcome) =>
    (['incoming', 'outgoing'] as const).map((direction) => callGlyph(outcome, direction)),
  );
  // Two digits per outcome, incoming first: 10 for missed, cancelled and busy, 00 for declined and
  // completed.
  expect(glyphs.map(({ missed }) => Number(missed)).join('')).toBe('1010100000');
  expect(callDirection(1, 0)).toBe('incoming');
  expect(callTitle('video', callDirection(1, 1))).toBe('Исходящий видеозвонок');
});
