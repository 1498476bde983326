import { createStore } from '@/store/store';

import { ingestP2pSignal, resetP2pOnLogout, stopP2pSession, takeEarlySignals } from './session';
import { callsActions } from '../slice';

const { dispatch } = createStore();

const dial = (callId: string) => {
  const call = { callId, seq: 1, media: 'audio', chatType: 'user', chatId: 7 } as const;
  dispatch(callsActions.outgoingStarted({ ...call, alreadyActive: true, grant: null }));
};
const receive = (callId: string, payload: unknown, toDeviceUuid = 'mine') =>
  dispatch(ingestP2pSignal({ callId, toDeviceUuid, payload }, 'mine'));

test('what comes before the link waits for it, as far as it is for this device and call', () => {
  dial('a');
  receive('a', 0, 'tablet');
  receive('other', 0);
  for (let n = 1; n <= 65; n++) receive('a', n);
  stopP2pSession('other');
  expect(takeEarlySignals('a')).toEqual(Array.from({ length: 64 }, (_, i) => i + 1));
  expect(takeEarlySignals('a')).toEqual([]);
});

test('signals go with their call', () => {
  for (const end of [
    () => stopP2pSession('a'),
    resetP2pOnLogout,
    () => {
      dispatch(callsActions.left({ callId: 'a' }));
      dial('b');
      receive('b', 'new');
      expect(takeEarlySignals('b')).toEqual(['new']);
    },
  ]) {
    receive('a', 'old');
    end();
    expect(takeEarlySignals('a')).toEqual([]);
  }
});
