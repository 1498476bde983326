/*
 * Checks that a received message can't point to local files, and when it counts as edited.
 */
import { asMessage } from './readers';

const photo = { type: 'image', url: 'https://media/1.jpg' };
const stranger = { ...photo, localUri: 'file:///secret', localPosterUri: 'file:///secret' };

// The last one has blanks in front and capitals, which must not hide the scheme.
test.each([
  'file:///secret',
  'content://secret',
  'blob:secret',
  'data:secret',
  ' \tFILE:///secret',
])('nobody else makes this device show its own files: %s', (address) => {
  const media = [stranger, { type: 'video', url: address, imageUrl: address }];
  const message = asMessage({
    id: 1,
    date: 1,
    imageUrl: address,
    attachments: [
      ...media,
      { type: 'forward', message: { text: '', date: 1, attachments: media, media } },
      { type: 'post', post: { id: 1, available: true, attachments: media } },
    ],
  });
  // The good address stays and only the local fields go; a refused url turns into null.
  expect(message?.attachments?.slice(0, 2)).toEqual([photo, { type: 'video', url: null }]);
  // Searches the whole result, so the forward and the post are covered at their depth too.
  expect(JSON.stringify(message)).not.toContain('secret');
});

test.each([
  [{ updatedAt: 0 }, undefined],
  [{ updatedAt: '0' }, undefined],
  [{ updatedAt: '1760000000' }, 1760000000],
])('a message counts as edited when it says when: %o', (fields, updatedAt) => {
  expect(asMessage({ id: 1, date: 1, ...fields })?.updatedAt).toBe(updatedAt);
});
