import { loadChatMemberStatus } from '@/chats/member/requests';
import { chatMemberActions } from '@/chats/member/slice';
import { EMIT_TIMEOUT_MS, Messenger } from '@/lib/messenger';
import { asId, asTime } from '@/lib/readers';
import { type Outcome, request } from '@/lib/request';
import { assetOf, forgetAssets } from '@/media/uploads/assets';
import { uploadsToMedia, uploadsToPendingAttachments } from '@/media/uploads/outgoing';
import { selectMessageUploads } from '@/media/uploads/selectors';
import { uploadsActions } from '@/media/uploads/slice';
import type { ChatKey } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import { atLogout } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';
import { refreshTail } from '@/sync/catchUp/refreshPages';

import { messagesActions } from '../slice';
import { findCopy } from './findCopy';
import { buildMessagePayload, type OutgoingMessage } from './payload';
import type { unsentRecord } from './unsent';

export interface OutboxEntry extends OutgoingMessage {
  chatKey: ChatKey;
  /** Of the pending message in the store. */
  tempId: number;
  /** The uploads that go with it. */
  mediaKeys: string[];
  /** The part before it of the same send. */
  afterLocalId?: string;
  /** What the device keeps of it, for the next run. */
  record: ReturnType<typeof unsentRecord>;
  /** From an earlier run of the app: what is left of its uploads starts with the next connection. */
  isRestored?: boolean;
  attempts: number;
  /** How long it has been tried in vain while there was a connection. */
  triedMs: number;
  inFlight: boolean;
  /** Runs while the entry waits for its next attempt. */
  timer?: ReturnType<typeof setTimeout>;
  /** Runs while what was written after it waits for its uploads. */
  lead?: ReturnType<typeof setTimeout>;
}

/** What the signed-in user has written and the server hasn't taken yet, by `localId`, oldest first. */
export const outbox = new Map<string, OutboxEntry>();

/**
 * Tests change them. Texts written after an album arrive after it, but not even a long video, an upload that
 * nobody tries again, or a message that never gets through may hold them up for more than a minute.
 */
export const patience = {
  answerMs: EMIT_TIMEOUT_MS,
  retryMs: 1000,
  uploadsMs: 60_000,
  triesMs: 60_000,
};

const retryDelay = (attempts: number) =>
  Math.min(30 * patience.retryMs, patience.retryMs * 2 ** Math.min(attempts, 5));

const stopTimer = (entry: OutboxEntry) => {
  clearTimeout(entry.timer);
  entry.timer = undefined;
};

/** Finished uploads needn't be repeated when the app ends before the message goes out. */
export const keepUploads =
  ({ chatKey, localId, record }: OutboxEntry): AppThunk =>
  (_dispatch, getState) => {
    const items = selectMessageUploads(chatKey, localId)(getState());
    const uploads = items.flatMap((item) => {
      const asset = assetOf(item.clientKey);
      return asset ? [{ item, asset }] : [];
    });
    record.keep({ uploads });
  };

/** Lines a message up. Its uploads are committed to it already. */
export const addEntry =
  (fields: Omit<OutboxEntry, 'triedMs' | 'inFlight' | 'timer' | 'lead'>): AppThunk =>
  (dispatch) => {
    const entry: OutboxEntry = { ...fields, triedMs: 0, inFlight: false };
    outbox.set(entry.localId, entry);
    dispatch(keepUploads(entry));
    if (entry.mediaKeys.length) dispatch(lead(entry));
  };

/** From now on, what was written after it waits for a while. */
export const lead =
  (entry: OutboxEntry): AppThunk =>
  (dispatch) => {
    clearTimeout(entry.lead);
    entry.lead = setTimeout(() => {
      entry.lead = undefined;
      dispatch(letOthersPass(entry));
    }, patience.uploadsMs);
  };

const withLaterParts = (entry: OutboxEntry) => {
  const localIds = new Set([entry.localId]);
  return [...outbox.values()].filter(({ localId, afterLocalId = '' }) => {
    if (localIds.has(afterLocalId)) localIds.add(localId);
    return localIds.has(localId);
  });
};

const letOthersPass =
  (entry: OutboxEntry): AppThunk =>
  (dispatch, getState) => {
    const { chatKey } = entry;
    if (hasItsMedia(entry, getState())) return;
    for (const { tempId } of withLaterParts(entry)) {
      dispatch(messagesActions.overtaken({ chatKey, tempId }));
    }
    void dispatch(trySend(chatKey));
  };

export const dropEntry = (entry: OutboxEntry) => {
  stopTimer(entry);
  clearTimeout(entry.lead);
  entry.record.drop();
  outbox.delete(entry.localId);
};

const hasItsMedia = ({ chatKey, localId, mediaKeys }: OutboxEntry, state: RootState) => {
  if (!mediaKeys.length) return true;
  const uploads = selectMessageUploads(chatKey, localId)(state);
  return uploads.length >= mediaKeys.length && uploads.every(({ status }) => status === 'done');
};

const isPassedBy = ({ triedMs }: OutboxEntry) => triedMs >= patience.triesMs;

/**
 * A chat's messages go one at a time and in order, or a failed attempt would let the next one overtake. One
 * that waits too long for its uploads, or fails for too long, holds up nothing but the further parts of its send.
 */
const nextIn = (chatKey: ChatKey, state: RootState) => {
  const held = new Set<string>();
  for (const entry of outbox.values()) {
    if (entry.chatKey !== chatKey) continue;
    const { localId, afterLocalId = '' } = entry;
    const isBusy = entry.inFlight || entry.timer;
    if (!held.has(afterLocalId) && hasItsMedia(entry, state)) {
      if (!isBusy || !isPassedBy(entry)) return entry;
    } else if (entry.lead) return undefined;
    held.add(localId);
  }
};

/** Makes one attempt to send the chat's next message, unless it is under way or waits for its turn. */
export const trySend =
  (chatKey: ChatKey): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const entry = nextIn(chatKey, getState());
    // Every connection begins with a flush, so nothing needs to be tried before.
    if (!entry || entry.inFlight || entry.timer || !Messenger.getConnectedToken()) return;
    const { localId, tempId } = entry;
    const uploads = selectMessageUploads(chatKey, localId)(getState());
    entry.inFlight = true;
    entry.attempts += 1;
    entry.record.departed();
    const media = uploadsToPendingAttachments(uploads);
    dispatch(messagesActions.departed({ chatKey, tempId, media }));
    const message = buildMessagePayload(entry, uploadsToMedia(uploads));
    if (isPassedBy(entry)) void dispatch(trySend(chatKey));
    const begunAt = performance.now();
    const reply = await request('message', { message }, { timeoutMs: patience.answerMs });
    entry.inFlight = false;
    // After a logout the store is somebody else's.
    if (outbox.get(localId) !== entry) return;
    if (reply.ok) dispatch(accepted(entry, reply));
    else if (reply.retryable) dispatch(retryLater(entry, performance.now() - begunAt));
    else dispatch(refused(entry, reply));
  };

const retryLater =
  (entry: OutboxEntry, tookMs: number): AppThunk =>
  (dispatch) => {
    const delayMs = retryDelay(entry.attempts);
    entry.timer = setTimeout(() => {
      entry.timer = undefined;
      void dispatch(trySend(entry.chatKey));
    }, delayMs);
    // A lost connection is no fault of the message.
    if (Messenger.getConnectedToken()) entry.triedMs += tookMs + delayMs;
    if (isPassedBy(entry)) void dispatch(trySend(entry.chatKey));
  };

/** Whether the server may have a message of the chat without having told its id yet. */
const isAnyUnderWay = (key: ChatKey) =>
  [...outbox.values()].some(({ chatKey, attempts }) => chatKey === key && attempts > 0);

const compareTail = needed(refreshTail);

const accepted =
  (entry: OutboxEntry, { fields }: Outcome): AppThunk =>
  (dispatch) => {
    const { chatId, chatType, chatKey, tempId, localId: clientId, mediaKeys } = entry;
    const id = fields.status === true && asId(fields.id);
    dropEntry(entry);
    if (!id) dispatch(findCopy(entry, () => isAnyUnderWay(chatKey)));
    else {
      const order = asTime(fields.order);
      dispatch(messagesActions.sentAck({ chatKey, tempId, clientId, id, order }));
      // An earlier attempt may have arrived, and the message been deleted since under an id unknown here.
      if (entry.attempts > 1) void dispatch(compareTail(chatId, chatType));
    }
    forgetAssets(mediaKeys);
    dispatch(uploadsActions.dropCommitted({ chatKey, localId: clientId }));
    void dispatch(trySend(chatKey));
  };

/** The later parts of the same send make no sense without this one. */
export const giveUp =
  (entry: OutboxEntry): AppThunk =>
  (dispatch) => {
    const { chatKey } = entry;
    for (const part of withLaterParts(entry)) {
      dropEntry(part);
      dispatch(messagesActions.markFailed({ chatKey, tempId: part.tempId }));
    }
    void dispatch(trySend(chatKey));
  };

const refused =
  (entry: OutboxEntry, { errors }: Outcome): AppThunk =>
  (dispatch) => {
    const { chatId, chatType, chatKey } = entry;
    dispatch(giveUp(entry));
    // The server may have refused this one message for a fault of its own: what it says of the user's rights holds.
    const asking = Promise.resolve().then(() => dispatch(loadChatMemberStatus(chatId, chatType)));
    void dispatch(
      load(asking, (_, since) => {
        const isTold = since.some(
          (fact) => chatMemberActions.setStatus.match(fact) && fact.payload.chatKey === chatKey,
        );
        if (isTold || !errors.length) return [];
        return [
          chatMemberActions.setStatus({ chatKey, status: { errors, canSendMessages: false } }),
        ];
      }),
    );
  };

/** Tries at once whatever can go: after every connect, and whenever an upload has ended. */
export const flushOutbox = (): AppThunk => (dispatch) => {
  const waiting = [...outbox.values()];
  waiting.forEach(stopTimer);
  for (const entry of waiting) if (entry.mediaKeys.length) dispatch(keepUploads(entry));
  for (const chatKey of new Set(waiting.map((entry) => entry.chatKey))) {
    void dispatch(trySend(chatKey));
  }
};

/** At logout; or of one chat, when it is deleted with everything in it. */
export const clearOutbox = (chatKey?: ChatKey) => {
  for (const entry of outbox.values()) {
    if (!chatKey || entry.chatKey === chatKey) dropEntry(entry);
  }
};
atLogout('outbox', clearOutbox);
