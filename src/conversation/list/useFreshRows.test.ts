// @vitest-environment jsdom
import { act } from 'react';

import { chatsActions } from '@/chats/slice';
import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import type { ChatRef } from '@/store/chatKey';
import { connectionActions } from '@/store/connectionSlice';
import { rememberCursors } from '@/sync/catchUp/cursors';

import { useFreshRows } from './useFreshRows';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const CHAT: ChatRef = { chatId: 2, chatType: 'user' };

test('what was deleted meanwhile goes once its row, a quote of it or its pin comes into sight', async () => {
  const client = await signedIn(1);
  const { world } = client.server;
  const chat = world.openChat(1, CHAT)!;
  const sent = Array.from({ length: 500 }, (_, i) => world.write(chat, { from: 2, text: `${i}` }));
  // The three lie 100 apart, so that rows near one of them don't include another.
  const [pinned, quoted, row] = [100, 200, 300].map((index) => sent[index]);
  // The newest message quotes number 200, which ties that one to a row far from its own.
  world.write(chat, { from: 2, text: 'Ответ', replyTo: quoted.id });
  const held = () => client.state().messages.byChat.get('user:2')!;
  await client.dispatch(loadHistory(2, 'user'));
  // Loads page by page to the start, so that all three are held before they are deleted.
  while (held().hasMore) await client.dispatch(loadHistory(2, 'user', held().ids[0]));
  client.dispatch(chatsActions.setSticky({ chatKey: 'user:2', stickyMessageIds: [pinned.id] }));

  // The row of a message that was sent since the start of the app.
  const own = { ...held().entities.get(sent[308].id)!, clientId: 'own' };
  // With a client id, its row is known by `own` instead of by the message id. Place 308 is within
  // ten rows of 300, so seeing it covers the deleted row too.
  client.dispatch(messagesActions.syncMerged({ chatKey: 'user:2', messages: [own] }));

  // Taken out of the server's data directly, so the client has to find out by comparing.
  chat.messages = chat.messages.filter((message) => ![pinned, quoted, row].includes(message));
  rememberCursors(client.store);
  client.dispatch(connectionActions.setStatus('connected'));
  const { result, unmount } = await renderHook(client.store, useFreshRows, CHAT);
  const isHeld = ({ id }: { id: number }) => held().entities.has(id);
  const see = (rowKey: string) => act(async () => result.current([rowKey]));
  // No row has been reported yet, so the pinned message is the one that gets compared.
  await vi.waitFor(() => expect([pinned, quoted, row].map(isHeld)).toEqual([false, true, true]));
  // The newest row brings in the message that it quotes, while number 300 is still too far away.
  await see(String(held().ids.at(-1)));
  await vi.waitFor(() => expect([quoted, row].map(isHeld)).toEqual([false, true]));
  await see('own');
  await vi.waitFor(() => expect(isHeld(row)).toBe(false));
  await unmount();
  await client.close();
});
