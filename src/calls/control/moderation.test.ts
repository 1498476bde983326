// @vitest-environment jsdom
import { muteParticipant, setCallMediaVideo } from './moderation';
import { resetCallsOnLogout } from './reset';
import { startCall } from './startCall';
import { TestClient } from '../../../server/testClient';
import { signedIn } from '../../../test/signedIn';

const PEER = 2;
const GROUP = 101;

test('who may not mute the one who called is told so, and an empty answer is a yes', async () => {
  const client = await signedIn(1);
  const peer = new TestClient(client.server, client.server.tokenFor(PEER));
  await peer.next('start');
  const dial = { chatId: GROUP, chatType: 'group', media: 'audio' };
  // The peer calls first, which makes it the caller; the startCall below then leads the user into
  // the call that is already running.
  const { callId } = await peer.ask<{ callId: string }>('callStart', {
    ...dial,
    clientCallId: crypto.randomUUID(),
  });
  expect(await client.dispatch(startCall(GROUP, 'audio', 'group'))).toEqual({ error: null });

  // The user is in the call, but has no right over its caller.
  expect((await client.dispatch(muteParticipant(callId, PEER))).ok).toBe(false);
  // Turning on video needs no such right, and a reply without fields still gives ok.
  expect((await client.dispatch(setCallMediaVideo(callId))).ok).toBe(true);

  // Leaves the call while the connection is still open.
  await client.dispatch(resetCallsOnLogout());
  peer.close();
  await client.close();
});
