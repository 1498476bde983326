import { previewLabel } from './previewLabel';

test.each([
  [{ text: 'a &amp; b', media: { image: 1 } }, 'a & b'],
  [{ text: '', media: { image: 1 }, forward: 1 }, '📷 Фото'],
  [{ media: { image: 3, audio: 1 } }, '📷 3 фото'],
  [{ media: { video: 1 } }, '📹 Видео'],
  [{ media: { video: 2 } }, '📹 2 видео'],
  [{ media: { image: 1, video: 2 } }, '📷 1 фото и 2 видео'],
  [{ media: { audio: 1, videoNote: 1 } }, '⭕ Кружок'],
  [{ media: { audio: 1 } }, '🎤 Голосовое сообщение'],
  [{ media: {}, forward: 1, postId: 5 }, 'Пересланное сообщение'],
  [{ forward: 2 }, 'Пересланные сообщения'],
  [{ forward: 0, postId: 5 }, 'Пересланная публикация'],
  [{}, ''],
  [undefined, ''],
])('the preview %j', (preview, expected) => {
  expect(previewLabel(preview)).toBe(expected);
});
