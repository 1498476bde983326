/*
 * Checks the texts that stand in for a message: the label of its attachments, the bar shown while
 * editing and the one-line quote.
 */
import { attachmentLabel, editPreviewText, quotedPreviewText } from './labels';
import type { Attachment, Message } from './types';

// The order of the label table decides, not that of the list: `video` comes first here, yet
// `image` names the message.
test.each([
  [['video', 'image'], '📷 Фото'],
  [['forward', 'videoNote', 'audio'], '🎤 Голосовое сообщение'],
  [['videoNote'], '📹 Видеосообщение'],
  [['call'], '📎 Вложение'],
  [[], null],
])('attachments %j', (types, expected) => {
  expect(attachmentLabel(types.map((type) => ({ type }) as Attachment))).toBe(expected);
});

test.each([
  [{ text: '&lt;3', imageUrl: 'old' }, '<3'],
  [{ attachments: [{ type: 'video', url: null }] }, '📹 Видео'],
  [{ imageUrl: 'old' }, '📷 Фото'],
  [{}, ''],
])('editing %j shows "%s"', (fields, expected) => {
  expect(editPreviewText({ id: 1, date: 1, ...fields } as Message)).toBe(expected);
});

// Text made of blanks counts as none, and a deletion hides text that is still there.
test.each<[Partial<Message>, string]>([
  [{ text: '  Том &amp; Джерри\n' }, 'Том & Джерри'],
  [{ text: 'Было', deletedAt: 5 }, 'Сообщение удалено'],
  [{ text: ' ', attachments: [{ type: 'image', url: '/a.jpg' }] }, '📷 Фото'],
  [{ text: ' \n' }, 'Сообщение'],
])('%j in one line', (fields, preview) => {
  expect(quotedPreviewText({ id: 1, date: 0, ...fields })).toBe(preview);
});
