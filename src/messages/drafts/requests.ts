import { Messenger } from '@/lib/messenger';
import { request } from '@/lib/request';
import { sessionMark } from '@/session/sameSession';
import { type ChatKey, parseChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { type Draft, draftsActions } from './slice';

const SAVE_DELAY_MS = 1500;

interface PendingSave extends Draft {
  timer: ReturnType<typeof setTimeout>;
  isWanted: () => boolean;
}

/** Drafts that the server doesn't have yet. */
const pendingSaves = new Map<ChatKey, PendingSave>();

const save = (key: ChatKey, { text, date }: Draft) =>
  Messenger.send('message', { type: 'saveDraft', ...parseChatKey(key), text, date });

const takePending = (key: ChatKey) => {
  const pending = pendingSaves.get(key);
  clearTimeout(pending?.timer);
  pendingSaves.delete(key);
  return pending;
};

export const loadDrafts = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const { raw } = await request('getDrafts');
  if (Array.isArray(raw) && stillSame()) dispatch(draftsActions.setAll(raw));
};

/**
 * Keeps what is being written, and saves it once the typing pauses. A composer that compares its own
 * time with the draft's hands it over as `date`.
 */
export const draftEdited =
  (key: ChatKey, text: string, date = Date.now()): AppThunk =>
  (dispatch, getState) => {
    dispatch(draftsActions.localEdit({ chatKey: key, text, date }));
    takePending(key);
    const timer = setTimeout(() => flushDraftSave(key), SAVE_DELAY_MS);
    pendingSaves.set(key, { text, date, timer, isWanted: sessionMark(getState) });
  };

/** The text was sent or removed. */
export const draftCleared =
  (key: ChatKey, date = Date.now()): AppThunk =>
  (dispatch) => {
    takePending(key);
    dispatch(draftsActions.localEdit({ chatKey: key, text: '', date }));
    save(key, { text: '', date });
  };

/** The chat is gone, on the server too. */
export const draftForgotten =
  (key: ChatKey): AppThunk =>
  (dispatch) => {
    takePending(key);
    dispatch(draftsActions.localEdit({ chatKey: key, text: '', date: Date.now() }));
  };

/** Saves at once what waits for a pause in the typing. */
export const flushDraftSave = (key: ChatKey) => {
  const pending = takePending(key);
  if (pending?.isWanted()) save(key, pending);
};
