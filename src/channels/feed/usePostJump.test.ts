// @vitest-environment jsdom
import { act } from 'react';

import { pauses } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { loadHistory } from '@/messages/requests';
import { connectionActions } from '@/store/connectionSlice';
import { resetData } from '@/store/rootReducer';

import { usePostJump } from './usePostJump';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const CHANNEL = 201;

let client: Awaited<ReturnType<typeof signedIn>>;
let posts: number[];
// Writes 160 posts and loads the newest page, so posts[20] has 139 newer ones after it and must be
// searched for. This load is also the first getChatHistory that each test's client has sent.
beforeEach(async () => {
  pauses.firstMs = 5;
  client = await signedIn(1);
  const { world } = client.server;
  const chat = world.openChat(6, { chatId: CHANNEL, chatType: 'channel' })!;
  posts = Array.from({ length: 160 }, (_, i) => world.write(chat, { from: 6, text: `${i}` }).id);
  await client.dispatch(loadHistory(CHANNEL, 'channel'));
});
afterEach(() => client.close());

/**
 * Sets the status in the store, which is what the hook goes by: losing the connection ends a
 * running search, and regaining it starts a new one.
 */
const connect = (isConnected: boolean) =>
  act(async () => {
    client.dispatch(connectionActions.setStatus(isConnected ? 'connected' : 'disconnected'));
  });
/** Also lets what was sent arrive. */
const settle = () => act(() => aMoment(100));

/**
 * The feed counts as up to date from the start, so only the connection decides when the search
 * begins.
 */
const open = async (postId: number) => {
  const onEnd = vi.fn();
  const jump = { channelId: CHANNEL, postId, isUpToDate: true, onEnd };
  return { onEnd, ...(await renderHook(client.store, usePostJump, jump)) };
};

test('an old post is found, whatever gets lost on the way', async () => {
  const { faults } = client.server;
  faults.refuseNext('getChatHistory', ['BUSY']);
  faults.holdAnswers('getChatHistory');
  const { onEnd, unmount } = await open(posts[20]);
  await connect(true);
  await settle();
  // Ends the first search while answers are held back. The reconnection starts a second one, so
  // the answers released afterwards may belong to either.
  await connect(false);
  await connect(true);
  faults.releaseAnswers('getChatHistory');
  // Settles on each attempt, since several pages may have to come in turn. Comparing all calls
  // also proves that the abandoned search did not report an end of its own.
  await vi.waitFor(async () => {
    await settle();
    expect(onEnd.mock.calls).toEqual([[expect.objectContaining({ kind: 'jump' })]]);
  });
  await unmount();
});

test('a server that is busy now and then is not asked more and more rarely', async () => {
  // Ten times the pause of the other tests. If it grew from page to page, the search would not end
  // within waitFor's time limit.
  pauses.firstMs = 50;
  const chat = client.server.world.openChat(6, { chatId: CHANNEL, chatType: 'channel' })!;
  for (let i = 0; i < 500; i++) client.server.world.write(chat, { from: 6, text: '' });
  // Drops what was loaded, so the list begins again at the newest of now 660 posts. posts[20] then
  // has 639 newer ones after it, enough for many pages.
  client.dispatch(resetData());
  await connect(true);
  await client.dispatch(loadHistory(CHANNEL, 'channel'));
  // Taken before the spy replaces emit, or the mock would call itself.
  const emit = Messenger.emit.bind(Messenger);
  // Even turns are refused and odd ones go through, beginning with a refusal, so each request
  // succeeds at its second attempt if nothing else is sent between.
  let turn = 0;
  const busy = vi
    .spyOn(Messenger, 'emit')
    .mockImplementation(async (...request) =>
      turn++ % 2 ? emit(...request) : { status: false, errors: ['BUSY'], retryable: true },
    );
  const { onEnd, unmount } = await open(posts[20]);
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalled());
  busy.mockRestore();
  await unmount();
});

test('a feed that has closed looks for nothing any more', async () => {
  const { faults } = client.server;
  faults.holdAnswers('getChatHistory');
  await connect(true);
  const { onEnd, unmount } = await open(posts[20]);
  await settle();
  await unmount();
  faults.releaseAnswers('getChatHistory');
  await settle();
  expect(onEnd).not.toHaveBeenCalled();
  // One from beforeEach and one for the page that was held back. Its late answer leads to no
  // further page, because the search was stopped on unmounting.
  expect(client.sent('getChatHistory')).toHaveLength(2);
});
