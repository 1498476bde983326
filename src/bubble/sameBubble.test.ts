/*
 * Checks which changed props let a bubble stay as drawn. Each case spreads one change over the
 * same base props: handlers count by presence, avatar and quote by value, the message by identity.
 */
import { sameBubble } from './sameBubble';

const message = { id: 1, date: 1, text: 'a' };
/**
 * Props left out here are undefined on both sides and so count as equal.
 */
const drawn = {
  message,
  mine: false,
  avatar: { uri: 'a', name: 'A', show: true },
  quoted: { name: 'B', preview: 'b' },
  onReact: () => {},
};

test.each<[string, object, boolean]>([
  ['new handlers and equal values', { onReact: () => {}, avatar: { ...drawn.avatar } }, true],
  ['a handler taken away', { onReact: undefined }, false],
  ['a handler given', { onLongPress: () => {} }, false],
  ['a new version of the message', { message: { ...message } }, false],
  ['another quote', { quoted: { name: 'B', preview: 'c' } }, false],
  ['no avatar at the end of the run any more', { avatar: { ...drawn.avatar, show: false } }, false],
  ['its menu opens', { active: true }, false],
])('%s', (_, change, isSame) => {
  expect(sameBubble(drawn, { ...drawn, ...change })).toBe(isSame);
});
