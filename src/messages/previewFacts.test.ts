/*
 * Checks which facts a raw message leaves for its preview, and which text a notification takes.
 * Facts are compared whole, so one that says nothing must not turn up as zero or null.
 */
import { notifyMessageText, previewFacts } from './previewFacts';

const of = (...types: unknown[]) => types.map((type) => ({ type }));

// A list that isn't empty hides imageUrl, even if nothing in it is counted. A videoId of 0 still
// counts, being neither null nor ''. '12, ,15' splits into three parts and the blank one drops
// out: 2.
test.each([
  [{ media: of('image', 'image', 'audio'), videoId: 7 }, { media: { image: 2, audio: 1 } }],
  [{ media: [...of('file', 'toString'), null], imageUrl: 'a.jpg' }, {}],
  [{ media: [], imageUrl: 'a.jpg', videoId: 0 }, { media: { image: 1, video: 1 } }],
  [{ imageUrl: '', videoId: '' }, {}],
  [{ imageUrl: null, videoId: null }, {}],
  [{ forward: '12, ,15' }, { forward: 2 }],
  [{ forward: [12, null, ' '] }, { forward: 1 }],
  [{ forward: 0 }, { forward: 1 }],
  [{ forward: '' }, {}],
  [{ forward: { id: 1 } }, {}],
  [{ attachments: [{ type: 'call', media: 'video' }] }, { call: 'video' }],
  [{ postId: '12' }, { postId: 12 }],
  [{ postId: 3.5 }, {}],
  [{ postId: 'двенадцать' }, {}],
])('%j holds %j', (message, facts) => expect(previewFacts(message)).toEqual(facts));

test('a notification says what a message without a text holds', () => {
  const photo = { media: of('image') };
  expect(notifyMessageText({ ...photo, text: 'Чай &amp; кофе' })).toBe('Чай &amp; кофе');
  expect(notifyMessageText({ ...photo, text: '' })).toBe('📷 Фото');
  expect(notifyMessageText({})).toBeNull();
});
