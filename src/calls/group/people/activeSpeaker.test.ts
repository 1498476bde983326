import { expect, test } from 'vitest';

import { audibleIds, INITIAL_ACTIVE_SPEAKER, pickBest, reduceActiveSpeaker } from './activeSpeaker';

/**
 * A line for each participant, a character for each quarter of a second: speaks (#, ! when loud), is silent (.),
 * is muted while making noise (m), isn't in the call ( ).
 */
const play = (lines: Record<string, string>) => {
  const length = Math.max(...Object.values(lines).map((line) => line.length));
  let state = INITIAL_ACTIVE_SPEAKER;
  return Array.from({ length }, (_, tick) => {
    // Past the time in which nobody may take over from a speaker who never was.
    const now = 5000 + tick * 250;
    const samples = Object.entries(lines)
      .filter(([, line]) => (line[tick] ?? ' ') !== ' ')
      .map(([id, line]) => ({
        id,
        speaking: line[tick] !== '.',
        level: line[tick] === '!' ? 0.9 : 0.1,
        muted: line[tick] === 'm',
      }));
    state = reduceActiveSpeaker(state, samples, now);
    return { active: state.activeId ?? '-', audible: audibleIds(state, now).join('') };
  });
};

test.each<[string, Record<string, string>, string]>([
  ['speech has to last', { a: '######', b: '......' }, '----aa'],
  ['a breath begins it anew', { a: '###.#####' }, '--------a'],
  ['the louder of two who began together', { a: '#####', b: '!!!!!' }, '----b'],
  ['the first of two alike', { b: '#####', a: '#####' }, '----b'],
  // Two seconds after the last change, whoever pauses can be followed at once …
  ['a pause after a long speech', { a: '############.', b: '..###########' }, '----aaaaaaaab'],
  // … and sooner only when the silence lasts.
  ['a short pause', { a: '#####..##', b: '#########' }, '----aaaaa'],
  ['a silence', { a: '!!!!!.......', b: '############' }, '----aaaaaabb'],
  ['somebody muted gives way at once', { a: '!!!!!m', b: '######' }, '----ab'],
  [
    'and stays when nobody else speaks',
    { a: '!!!!!mmmmmmmmmm', b: '...............' },
    '----aaaaaaaaaaa',
  ],
  ['somebody who left is nobody', { a: '!!!!! ', b: '......' }, '----a-'],
  ['or gives way', { a: '!!!!! ', b: '######' }, '----ab'],
])('active speaker: %s', (_, lines, expected) => {
  expect(
    play(lines)
      .map(({ active }) => active)
      .join(''),
  ).toBe(expected);
});

test('whoever speaks is marked after half a second, until the first silence', () => {
  const audible = play({ b: '####.###', a: '.###m.  ' }).map((tick) => tick.audible);
  expect(audible).toEqual(['', '', 'b', 'ab', '', '', '', 'b']);
});

test('the longest speech comes before the loudest', () => {
  const long = { id: 'a', runMs: 2000, level: 0.1 };
  const loud = { id: 'b', runMs: 1000, level: 0.9 };
  expect(pickBest([loud, long])).toBe(long);
  expect(pickBest([])).toBeUndefined();
});
