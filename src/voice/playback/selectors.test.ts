/*
 * Runs the selectors against a real store filled through dispatched actions. One test walks a
 * short history to find the next clip; the other checks, row by row, which source of an author's
 * name wins.
 */
import { channelsActions } from '@/channels/slice';
import type { Channel } from '@/channels/types';
import { messagesActions } from '@/messages/slice';
import type { Attachment, Message } from '@/messages/types';
import { usersActions } from '@/people/slice';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import type { Clip } from './clip';
import { selectNextClip, selectNextPlayableAfter, selectNowPlayingAuthor } from './selectors';

const voice: Attachment = { type: 'audio', url: '/voice', durationMs: 1000 };
const note: Attachment = {
  type: 'videoNote',
  url: '/note',
  durationMs: 2000,
  posterUrl: '/poster',
};

test('the next clip skips what is deleted or silent', () => {
  const { dispatch, getState } = createStore();
  // After message 1, the deleted voice message 2 and the plain text 3 are passed over, so the note
  // in 4 comes next.
  const messages: Message[] = [
    { id: 1, date: 1, attachments: [voice] },
    { id: 2, date: 2, attachments: [voice], deletedAt: 5 },
    { id: 3, date: 3, text: 'Привет' },
    { id: 4, date: 4, attachments: [note], from: 7 },
  ];
  dispatch(messagesActions.historyLoaded({ chatKey: 'group:1', messages, hasMore: false }));
  const next = (messageId: number) => selectNextClip('group:1', messageId)(getState());
  expect(next(1)).toEqual({
    kind: 'videoNote',
    uri: '/note',
    durationMs: 2000,
    posterUrl: '/poster',
    chatKey: 'group:1',
    messageId: 4,
    from: 7,
  });
  expect(selectNextPlayableAfter('group:1', 1)(getState())).toEqual({
    messageId: 4,
    kind: 'videoNote',
  });
  // Message 4 is the last one and 5 isn't in the chat; neither has a next clip.
  expect(next(4)).toBeNull();
  expect(next(5)).toBeNull();
});

const channel = (id: number, title: string) => ({ id, title }) as Channel;

// Channel 2 is in the list with an empty title, so it gets the general word even though its info
// has a title; channel 3 is known only by its info. In the row with message 1, the stored author 9
// beats the clip's 7. User 8 has no name, so the other side of a private chat or the clip's
// `authorName` steps in, while a group's id is never looked up as a user. A stored name beats
// `authorName`.
test.each<[string, Partial<Clip>]>([
  ['Новости', { chatKey: 'channel:1' }],
  ['Канал', { chatKey: 'channel:2' }],
  ['Погода', { chatKey: 'channel:3' }],
  ['Канал', { chatKey: 'channel:4' }],
  ['Вы', { chatKey: 'user:7', from: 9 }],
  ['Вы', { chatKey: 'user:7', messageId: 1, from: 7 }],
  ['Анна', { chatKey: 'group:1', from: 7 }],
  ['Анна', { chatKey: 'user:7', from: 8 }],
  ['Пользователь', { chatKey: 'group:7', from: 8 }],
  ['Пользователь', {}],
  ['Анна', { from: 7, authorName: 'Аня' }],
  ['Борис', { from: 8, authorName: 'Борис' }],
])('the player names %s for %j', (author, clip) => {
  const { dispatch, getState } = createStore();
  // User 9 is the one signed in, whom the player calls «Вы».
  dispatch(authActions.tokenReceived({ jwt: '', userId: 9 }));
  dispatch(usersActions.upsertMany([{ id: 7, name: 'Анна' }, { id: 8 }]));
  dispatch(channelsActions.setChannels([channel(1, 'Новости'), channel(2, '')]));
  // Channel 2 gets a title here too, which shows that the list is asked first.
  for (const id of [2, 3]) dispatch(channelsActions.setChannelInfo(channel(id, 'Погода')));
  const message: Message = { id: 1, date: 1, from: 9 };
  dispatch(messagesActions.optimisticAdd({ chatKey: 'user:7', message }));
  const playing: Clip = { kind: 'audio', uri: '', durationMs: 0, ...clip };
  expect(selectNowPlayingAuthor(getState(), playing)).toBe(author);
});
