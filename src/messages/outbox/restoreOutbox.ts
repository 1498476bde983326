/*
 * Puts what an earlier run left unsent back into the chats and the outbox. The signed-in user's
 * records are read first, and each is then shown as pending, gets its uploads back and is lined up
 * under its old `localId`. The outbox map's order is the order of sending, so restored messages
 * are placed before those written meanwhile. A flush at the end starts whatever can go.
 */
import { warnBg } from '@/lib/warnBg';
import { uploadsToPendingAttachments } from '@/media/uploads/outgoing';
import type { restoreUploads as RestoreUploads } from '@/media/uploads/thunks';
import { chatKey } from '@/store/chatKey';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { applyEditedMedia } from '../attachments';
import { messagesActions } from '../slice';
import { addEntry, flushOutbox, outbox } from './outbox';
import { goOnBelow } from './sendMessage';
import { readUnsent, type Unsent, unsentRecord } from './unsent';

const lineUp =
  (userId: number, unsent: Unsent, restoreUploads?: typeof RestoreUploads): AppThunk =>
  (dispatch) => {
    const { message: shown, hasDeparted, uploads = [], ...outgoing } = unsent;
    const { chatId, chatType, localId } = outgoing;
    const key = chatKey(chatId, chatType);
    const items = uploads.map(({ item }) => item);
    const attachments = applyEditedMedia(shown.attachments, uploadsToPendingAttachments(items));
    const message = {
      ...shown,
      attachments: attachments.length ? attachments : undefined,
      clientId: localId,
      pending: true,
      waitsFor: hasDeparted ? undefined : 'turn',
    } as const;
    dispatch(messagesActions.unsentRestored({ chatKey: key, message }));
    const assets = uploads.map(({ asset }) => asset);
    // Has to come before `addEntry`, which at once overwrites the record's uploads with those it
    // finds in the store.
    if (items.length && restoreUploads) dispatch(restoreUploads(key, items, assets));
    dispatch(
      addEntry({
        ...outgoing,
        chatKey: key,
        tempId: message.id,
        mediaKeys: items.map(({ clientKey }) => clientKey),
        record: unsentRecord(userId, unsent),
        isRestored: true,
        // The server may have it as it is.
        attempts: hasDeparted ? 1 : 0,
      }),
    );
  };

/** Brings back what the last run of the app couldn't send, to go out before anything new. Never fails. */
export const restoreOutbox = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const { userId } = getState().auth;
  if (userId === null) return;
  try {
    const kept = await readUnsent(userId);
    // Most starts need none of it.
    const hasUploads = kept.some(({ uploads }) => uploads?.length);
    const uploading = hasUploads ? await import('@/media/uploads/thunks') : undefined;
    // A message written while the records were being read may be among them, and is lined up
    // already.
    const unsent = kept.filter(({ localId }) => !outbox.has(localId));
    if (!unsent.length || !stillSame()) return;
    // The last has the lowest id: after -100 and -101, new ones start at -102 or lower.
    goOnBelow(unsent[unsent.length - 1].message.id);
    // A map keeps the order of insertion, so the newer entries are taken out and put back behind.
    // Nothing is awaited in between, so no other code finds them gone.
    const newer = [...outbox];
    outbox.clear();
    for (const one of unsent) dispatch(lineUp(userId, one, uploading?.restoreUploads));
    for (const [localId, entry] of newer) outbox.set(localId, entry);
    dispatch(flushOutbox());
  } catch (error) {
    warnBg('outbox.restore', error);
  }
};
