/*
 * Checks how a chat's identity is read from a real store: the set-up fills it once with a session,
 * presence, a bot and a member count, and the table then only reads it. The people get no names,
 * so that the fallback titles show.
 */
import { chatsActions } from '@/chats/slice';
import { authActions } from '@/session/slice';
import type { ChatRef } from '@/store/chatKey';
import { presenceActions } from '@/store/presenceSlice';
import { createStore } from '@/store/store';

import { chatIdentity } from './chatIdentity';

const { dispatch, getState } = createStore();
dispatch(authActions.tokenReceived({ jwt: 'a', userId: 1 }));
// The reader, 1, is online as well, yet the first row expects `online: false`, because the chat
// with oneself doesn't show it.
dispatch(presenceActions.setManyOnline([1, 2, 3].map((userId) => ({ userId, online: true }))));
// Offline with no time of last being seen, which must give an empty subtitle; user 4 gets no entry
// at all and must give null.
dispatch(presenceActions.setManyOnline([{ userId: 8, online: false }]));
dispatch(chatsActions.botInfoLoaded({ botId: 5, handle: 'echo_bot', about: ' ', verified: true }));
dispatch(chatsActions.setMemberCount({ roomId: 7, count: 22 }));

const user = (chatId: number): ChatRef => ({ chatId, chatType: 'user' });

test.each<[string, ChatRef, string | null, object]>([
  ['oneself', user(1), null, { title: 'Избранное', subtitle: '', online: false, saved: true }],
  ['a nameless person', user(2), null, { title: 'Чат', subtitle: 'в сети', online: true }],
  ['somebody who types', user(3), 'печатает…', { subtitle: 'печатает…', online: true }],
  ['somebody not asked about yet', user(4), null, { subtitle: null, online: false }],
  ['somebody who hides it', user(8), null, { subtitle: '', online: false }],
  [
    'a bot',
    { chatId: 5, chatType: 'bot' },
    null,
    { title: '@echo_bot', subtitle: 'бот', verified: true },
  ],
  ['an unknown group', { chatId: 6, chatType: 'group' }, null, { title: 'Группа', subtitle: '' }],
  ['a group', { chatId: 7, chatType: 'group' }, null, { subtitle: '22 участника' }],
  ['comments', { chatId: 1, chatType: 'external-resource' }, null, { title: 'Комментарии' }],
])('%s', (_, chat, typingLabel, identity) => {
  expect(chatIdentity(getState(), chat, typingLabel)).toMatchObject(identity);
});
