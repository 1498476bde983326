/*
 * Runs messages through bubbleContent and bubbleForm together, the way MessageBubble does, and
 * checks which look and parts come out. The draw helper merges both results into one flat object,
 * and each case names only the fields it cares about. No album layout is passed, so the cases
 * cover the form as it is before the photos have been arranged.
 */
import type { Attachment, Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';

import { bubbleContent } from './bubbleContent';
import { bubbleForm } from './bubbleForm';

const photo: Attachment = { type: 'image', url: 'https://a.ru/1.png' };
/**
 * The address is a blank, not an empty string, so a mere check for length would let it through.
 */
const noPhoto: Attachment = { type: 'image', url: ' ' };
const note: Attachment = { type: 'videoNote', url: 'https://a.ru/1.mp4', durationMs: 900 };
const call: Attachment = { type: 'call', media: 'audio', outcome: 'missed' };
const forward = (text: string, ...attachments: Attachment[]): Attachment => ({
  type: 'forward',
  message: { text, date: 1, attachments },
});

/**
 * The sender is always given, so a false showSenderPlate has to come from the form. The default
 * chat is a group, where calls are shown.
 */
const draw = (fields: Partial<Message>, chatKey: ChatKey = 'group:1') => {
  const message: Message = { id: 1, date: 1, ...fields };
  const content = bubbleContent(message, chatKey);
  const around = { hasQuote: false, hasSender: true, deleted: Boolean(message.deletedAt) };
  const form = bubbleForm(content, around);
  // Tests in the same order as MessageBubble picks its component: the lone video note comes before
  // flush.
  const look = form.isLoneVideoNote ? 'bare' : form.flush ? 'flush' : 'padded';
  // The form is spread last, so its media replaces the content's, and shown counts hoisted photos
  // too.
  return { ...content, ...form, look, shown: form.media.length };
};

// Without an album the parity of the count decides whether the time may lie on the media: one
// photo passes, three leave a gap in the last row and don't. The cast lets an attachment type
// through that the types don't know.
test.each<[string, Partial<Message>, object]>([
  ['words', { text: 'a' }, { look: 'padded', label: null }],
  ['a photo', { attachments: [photo] }, { look: 'flush', shown: 1, overlayMeta: true }],
  ['an odd number of tiles', { attachments: [photo, photo, photo] }, { overlayMeta: false }],
  ['a photo without an address', { attachments: [noPhoto] }, { look: 'padded' }],
  ['a video note', { attachments: [note] }, { look: 'bare', showSenderPlate: false }],
  ['a video note with words', { attachments: [note], text: 'a' }, { look: 'padded' }],
  [
    "a forwarded photo becomes the bubble's",
    { attachments: [forward('', photo)] },
    { look: 'flush', shown: 1, isForwardHoisted: true, topSection: true, overlayMeta: true },
  ],
  [
    'a forwarded photo with words',
    { attachments: [forward('a', photo)] },
    { look: 'padded', shown: 0, isForwardHoisted: false },
  ],
  [
    'a forwarded photo without an address',
    { attachments: [forward('', noPhoto)] },
    { look: 'padded', isForwardHoisted: true },
  ],
  [
    'a photo beside a forward in words',
    { attachments: [photo, forward('a')] },
    { look: 'flush', topSection: true },
  ],
  [
    'a photo beside a forwarded one',
    { attachments: [photo, forward('', photo)] },
    { look: 'padded' },
  ],
  ['something new', { attachments: [{ type: 'dice' } as never] }, { label: '📎 Вложение' }],
  [
    'a deleted message keeps only its words',
    { text: 'a', updatedAt: 5, deletedAt: 6, attachments: [photo], reactions: { like: 1 } },
    { look: 'padded', text: 'a', shown: 0, isEdited: false, hasReactions: false, label: null },
  ],
])('%s', (_, fields, expected) => {
  expect(draw(fields)).toMatchObject(expected);
});

// In the bot chat the call is dropped, which leaves nothing to draw, so the label takes its place.
it('shows calls where there are some', () => {
  expect(draw({ attachments: [call] }, 'user:1')).toMatchObject({ call, label: null });
  expect(draw({ attachments: [call] }, 'bot:1')).toMatchObject({
    call: null,
    label: '📎 Вложение',
  });
});
