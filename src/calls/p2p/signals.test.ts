import { createStore } from '@/store/store';

import { ingestP2pSignal, openLink, resetP2pOnLogout, stopP2pSession } from './signals';
import { callsActions } from '../slice';

const { dispatch } = createStore();

const dial = (callId: string) => {
  const call = { callId, seq: 1, media: 'audio', chatType: 'user', chatId: 7 } as const;
  dispatch(callsActions.outgoingStarted({ ...call, alreadyActive: true, grant: null }));
};
const receive = (callId: string, payload: unknown, toDeviceUuid = 'mine') =>
  dispatch(ingestP2pSignal({ callId, toDeviceUuid, payload }, 'mine'));

/** Starts a link and tells what it has taken, and whether it has ended. */
const link = (callId: string) => {
  const seen = { taken: [] as unknown[], isOver: false };
  const take = (payload: unknown) => void seen.taken.push(payload);
  openLink(callId, () => ({ take, end: () => void (seen.isOver = true) }));
  return seen;
};

afterEach(resetP2pOnLogout);

test('what comes before the link waits for it, as far as it is for this device and call', () => {
  dial('a');
  receive('a', 0, 'tablet');
  receive('other', 0);
  for (let n = 1; n <= 65; n++) receive('a', n);
  stopP2pSession('other');
  const first = link('a');
  expect(first.taken).toEqual(Array.from({ length: 64 }, (_, i) => i + 1));
  receive('a', 'next');
  expect(first.taken).toHaveLength(65);
  stopP2pSession('other');
  expect(first.isOver).toBe(false);
  expect([link('a').taken, first.isOver]).toEqual([[], true]);
});

test('signals go with their call', () => {
  for (const end of [
    () => stopP2pSession('a'),
    resetP2pOnLogout,
    () => {
      dispatch(callsActions.left({ callId: 'a' }));
      dial('b');
      receive('b', 'new');
      expect(link('b').taken).toEqual(['new']);
    },
  ]) {
    resetP2pOnLogout();
    receive('a', 'old');
    end();
    expect(link('a').taken).toEqual([]);
  }
});
