import { warnBg } from '@/lib/warnBg';
import { chatKey } from '@/store/chatKey';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { messagesActions } from '../slice';
import { flushOutbox, outbox } from './outbox';
import { goOnBelow } from './sendMessage';
import { readUnsent, type Unsent, unsentRecord } from './unsent';

const lineUp =
  (userId: number, unsent: Unsent): AppThunk =>
  (dispatch) => {
    const { message: shown, hasDeparted, ...outgoing } = unsent;
    const { chatId, chatType, localId } = outgoing;
    const key = chatKey(chatId, chatType);
    const waitsFor = hasDeparted ? undefined : 'turn';
    const message = { ...shown, clientId: localId, pending: true, waitsFor } as const;
    outbox.set(localId, {
      ...outgoing,
      chatKey: key,
      tempId: message.id,
      mediaKeys: [],
      record: unsentRecord(userId, unsent),
      attempts: 0,
      inFlight: false,
    });
    dispatch(messagesActions.unsentRestored({ chatKey: key, message }));
  };

/** Brings back what the last run of the app couldn't send, to go out before anything new. Never fails. */
export const restoreOutbox = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const { userId } = getState().auth;
  if (userId === null) return;
  try {
    const unsent = (await readUnsent(userId)).filter(({ localId }) => !outbox.has(localId));
    if (!unsent.length || !stillSame()) return;
    goOnBelow(unsent[unsent.length - 1].message.id);
    const newer = [...outbox];
    outbox.clear();
    for (const one of unsent) dispatch(lineUp(userId, one));
    for (const [localId, entry] of newer) outbox.set(localId, entry);
    dispatch(flushOutbox());
  } catch (error) {
    warnBg('outbox.restore', error);
  }
};
