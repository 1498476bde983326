import { notice, request } from '@/lib/request';
import { warnBg } from '@/lib/warnBg';
import { chatKey, type ChatKey, parseChatKey } from '@/store/chatKey';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

import { type Draft, draftsActions, type WireDraft } from './slice';
import { dropUnsaved, keepUnsaved, readUnsaved } from './unsaved';

const SAVE_DELAY_MS = 1500;

interface Edit extends Draft {
  isWanted: () => boolean;
  /** Runs until the draft is saved. */
  timer?: ReturnType<typeof setTimeout>;
}

/** What was written here since the server's last list. A line that died unnoticed may have lost any of it. */
const edits = new Map<ChatKey, Edit>();

const save = (key: ChatKey, { text, date }: Draft) =>
  notice('saveDraft', { ...parseChatKey(key), text, date });

const forgetEdit = ({ auth }: RootState, key: ChatKey) => {
  const edit = edits.get(key);
  if (!edit) return;
  clearTimeout(edit.timer);
  edits.delete(key);
  dropUnsaved(auth.userId, key);
};

const rememberEdit = ({ auth }: RootState, key: ChatKey, edit: Edit) => {
  clearTimeout(edits.get(key)?.timer);
  edits.set(key, edit);
  keepUnsaved(auth.userId, key, edit);
};

/** Brings back what the last run of the app couldn't hand over. Never fails. */
export const restoreDrafts = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const isWanted = sessionMark(getState);
  try {
    for (const [key, draft] of await readUnsaved(getState().auth.userId)) {
      if (!isWanted() || edits.has(key)) continue;
      edits.set(key, { ...draft, isWanted });
      dispatch(draftsActions.applyRemote({ ...parseChatKey(key), ...draft }));
    }
  } catch (error) {
    warnBg('drafts.restore', error);
  }
};

/** Hands over what the server may lack, then takes its list: of two versions it keeps the newer one. */
export const loadDrafts = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const { byChat } = getState().drafts;
  const handedOver = [...edits];
  for (const [key, edit] of handedOver) {
    clearTimeout(edit.timer);
    edit.timer = undefined;
    if (edit.isWanted() && byChat[key]?.date === edit.date) save(key, edit);
  }
  const { raw } = await request('getDrafts');
  if (!Array.isArray(raw) || !stillSame()) return;
  for (const [key, edit] of handedOver) if (edits.get(key) === edit) forgetEdit(getState(), key);
  dispatch(draftsActions.setAll(raw, [...edits.keys()]));
};

/**
 * Keeps what is being written, and saves it once the typing pauses. A composer that compares its own
 * time with the draft's hands it over as `date`.
 */
export const draftEdited =
  (key: ChatKey, text: string, date = Date.now()): AppThunk =>
  (dispatch, getState) => {
    dispatch(draftsActions.localEdit({ chatKey: key, text, date }));
    const timer = setTimeout(() => flushDraftSave(key), SAVE_DELAY_MS);
    rememberEdit(getState(), key, { text, date, timer, isWanted: sessionMark(getState) });
  };

/** The text was sent or removed. */
export const draftCleared =
  (key: ChatKey, date = Date.now()): AppThunk =>
  (dispatch, getState) => {
    const draft = { text: '', date };
    dispatch(draftsActions.localEdit({ chatKey: key, ...draft }));
    rememberEdit(getState(), key, { ...draft, isWanted: sessionMark(getState) });
    save(key, draft);
  };

/** The chat is gone, on the server too. */
export const draftForgotten =
  (key: ChatKey): AppThunk =>
  (dispatch, getState) => {
    forgetEdit(getState(), key);
    dispatch(draftsActions.localEdit({ chatKey: key, text: '', date: Date.now() }));
  };

/** From another device, or the echo of what this one saved. */
export const draftReceived =
  (draft: WireDraft): AppThunk =>
  (dispatch, getState) => {
    const key = chatKey(draft.chatId, draft.chatType);
    const edit = edits.get(key);
    if (edit && edit.date <= draft.date) forgetEdit(getState(), key);
    dispatch(draftsActions.applyRemote(draft));
  };

/** Saves at once what waits for a pause in the typing. */
export const flushDraftSave = (key: ChatKey) => {
  const edit = edits.get(key);
  if (!edit?.timer) return;
  clearTimeout(edit.timer);
  edit.timer = undefined;
  if (edit.isWanted()) save(key, edit);
};
