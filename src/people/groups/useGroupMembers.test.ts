// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { pauses } from '@/lib/keepTrying';
import { connectionActions } from '@/store/connectionSlice';

import { useGroupMembers, useMoreMembers } from './useGroupMembers';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

const FAMILY = 101;

let client: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  // A short first pause lets the repeated request come within the time that the tests wait.
  pauses.firstMs = 5;
  client = await signedIn(1);
  client.dispatch(connectionActions.setStatus('connected'));
  // The first request loses its answer and the second is refused, so exactly two are expected in
  // each test.
  client.loseAnswer('groupUsers');
  client.server.faults.answerNext('groupUsers', {});
  client.server.faults.refuseNext('groupUsers', ['FORBIDDEN']);
});
afterEach(() => client.close());

/**
 * Waits for the second request and then 100 ms more, far beyond the first pause of 5 ms, so that a
 * third one would show.
 */
const expectOneMore = async () => {
  const asked = () => client.sent('groupUsers').length;
  await vi.waitFor(() => expect(asked()).toBe(2));
  await aMoment(100);
  expect(asked()).toBe(2);
};

test('members whose answer got lost are asked for again, those that are refused are not', async () => {
  const { unmount } = await renderHook(client.store, useGroupMembers, FAMILY);
  await expectOneMore();
  await unmount();
});

test('so is the next page, however often its reader comes near it', async () => {
  // One loaded member with `hasMore` set, so there is a next page to ask for.
  const page = { roomId: FAMILY, userIds: [1], offset: 0, hasMore: true };
  client.dispatch(chatsActions.appendMembers(page));
  const { result, unmount } = await renderHook(client.store, useMoreMembers, FAMILY);
  result.current();
  // The second call comes while the first is still trying and must do nothing; a second round of
  // tries would push the count beyond two.
  result.current();
  await expectOneMore();
  await unmount();
});
