/*
 * Checks when sending is hidden, blocked or allowed, and what is said of a text that is too long.
 * The cases for sendState start from a plain message or an edit and change only the facts they are
 * about.
 */
import type { UploadItem } from '@/media/uploads/types';

import { lengthNotice, sendState, type SendFacts } from './rules';

const item = (status: UploadItem['status']): UploadItem => ({
  clientKey: status,
  kind: 'image',
  localUri: '',
  status,
  progress: 0,
});

const message: SendFacts = {
  staged: [],
  isEditing: false,
  editAllowsEmpty: false,
  forwarding: false,
  isLimited: true,
};
const edit = { ...message, isEditing: true };
/**
 * One character more than a message holds, hence the excess of 1 in the last notice.
 */
const LONG = 'a'.repeat(4097);

// The case with markers has 4100 characters as typed but 4096 once the asterisks are gone, so it
// just fits.
test.each<[string, string, SendFacts, string]>([
  ['nothing written', ' \n', message, 'hidden'],
  ['a text', 'a', message, 'allowed'],
  ['a long text', LONG, message, 'allowed'],
  ['a forward without a word', '', { ...message, forwarding: true }, 'allowed'],
  ['media on their way', '', { ...message, staged: [item('uploading')] }, 'allowed'],
  ['a text with media that failed', 'a', { ...message, staged: [item('failed')] }, 'blocked'],
  ['an edit without a word', '', edit, 'blocked'],
  ['the same with media left', '', { ...edit, editAllowsEmpty: true }, 'allowed'],
  [
    'an edit whose media are on their way',
    'a',
    { ...edit, staged: [item('uploading')] },
    'blocked',
  ],
  ['an edit that is too long', LONG, edit, 'blocked'],
  ['an edit that only its markers make so', `**${LONG.slice(1)}**`, edit, 'allowed'],
  ['a long comment edited', LONG, { ...edit, isLimited: false }, 'allowed'],
])('%s', (_, text, facts, expected) => {
  // isAllowed counts only for a button that is shown.
  const { isShown, isAllowed } = sendState(text, facts);
  expect(isShown ? (isAllowed ? 'allowed' : 'blocked') : 'hidden').toBe(expected);
});

// The first text is too long only by its four outer spaces, which are trimmed.
test.each([
  [`  ${LONG.slice(1)}  `, false, null],
  [LONG, false, 'Будет отправлено сообщениями: 2'],
  [LONG, true, 'Слишком длинно: −1'],
])('the notice %#', (text, isEditing, expected) =>
  expect(lengthNotice(text, isEditing)).toBe(expected),
);
