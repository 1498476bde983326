import { Messenger } from '@/lib/messenger';
import { asFlag, asNumber, asOpenRecord, asText } from '@/lib/readers';
import { notice, request } from '@/lib/request';
import { userRecords } from '@/lib/userStorage';
import { warnBg } from '@/lib/warnBg';
import { chatKey, type ChatKey, parseChatKey } from '@/store/chatKey';
import { needed } from '@/store/needed';
import { atLogout, sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState, SessionDispatch } from '@/store/types';

import type { Mention } from '../types';
import { asDrafts, type Draft, draftsActions, type WireDraft } from './slice';

const SAVE_DELAY_MS = 1500;
/** Clocks differ by seconds; one that is ahead by more says nothing about what is newer. */
const CLOCK_DIFFERENCE_MS = 60_000;

interface UnsavedDraft {
  text: string;
  date: number;
  /** It went out on an open connection, so the server may have it. */
  isHandedOver?: boolean;
}

/** What the server may lack, in case the app ends before it connects again. */
const unsaved = userRecords<UnsavedDraft>(
  'unsavedDraft',
  asOpenRecord({ text: asText, date: asNumber, isHandedOver: asFlag }, 'text', 'date'),
);

interface Edit extends UnsavedDraft {
  save: () => void;
  /** Runs until the draft is saved. */
  timer?: ReturnType<typeof setTimeout>;
}

/** What was written here and the server isn't known to have: nothing else is ever sent to it again. */
const edits = new Map<ChatKey, Edit>();

const removeEdit = (key: ChatKey) => {
  clearTimeout(edits.get(key)?.timer);
  return edits.delete(key);
};

atLogout('drafts', () => edits.forEach((_, key) => removeEdit(key)));

const forgetEdit = ({ auth }: RootState, key: ChatKey) => {
  if (removeEdit(key) && auth.userId !== null) unsaved.drop(auth.userId, key);
};

let isReadingBack = false;

/** Nobody acknowledges a saved draft, but the server's list tells; once for all that were saved together. */
const readBack = (): AppThunk => (dispatch) => {
  if (isReadingBack) return;
  isReadingBack = true;
  queueMicrotask(() => {
    isReadingBack = false;
    void dispatch(readDrafts());
  });
};

const rememberEdit = (
  dispatch: SessionDispatch,
  getState: () => RootState,
  key: ChatKey,
  draft: UnsavedDraft,
): Edit => {
  const { userId } = getState().auth;
  const keep = ({ text, date, isHandedOver }: UnsavedDraft) =>
    userId !== null && unsaved.keep(userId, key, { text, date, isHandedOver });
  const edit: Edit = {
    ...draft,
    save() {
      clearTimeout(edit.timer);
      edit.timer = undefined;
      // Without a connection it waits for the next one.
      if (!Messenger.getConnectedToken()) return;
      const draft = { ...parseChatKey(key), text: edit.text, date: edit.date };
      // A larger one stays on this device, as a whole.
      if (!Messenger.canCarry(draft)) return;
      notice('saveDraft', draft);
      edit.isHandedOver = true;
      keep(edit);
      dispatch(readBack());
    },
  };
  removeEdit(key);
  edits.set(key, edit);
  keep(edit);
  return edit;
};

/** Brings back what the last run of the app couldn't hand over. Never fails. */
export const restoreDrafts = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const isWanted = sessionMark(getState);
  const { userId } = getState().auth;
  if (userId === null) return;
  try {
    for (const { name, record: draft } of await unsaved.readAll(userId)) {
      const key = name as ChatKey;
      if (!isWanted() || edits.has(key)) continue;
      rememberEdit(dispatch, getState, key, draft);
      dispatch(draftsActions.applyRemote({ ...parseChatKey(key), ...draft }));
    }
  } catch (error) {
    warnBg('drafts.restore', error);
  }
};

/** Whether what was written here stays, though the server has a later version. */
const outlasts = ({ text, isHandedOver }: Edit, theirs: Draft) =>
  text !== '' &&
  !isHandedOver &&
  // The earlier text was sent or removed elsewhere, while somebody wrote on here.
  (!theirs.text || theirs.date > Date.now() + CLOCK_DIFFERENCE_MS);

/** Holds an edit against what the server has for the chat. */
const compare =
  (key: ChatKey, theirs: Draft | undefined): AppThunk =>
  (dispatch, getState) => {
    const edit = edits.get(key);
    if (!edit) return;
    if (!theirs) {
      if (!edit.text) forgetEdit(getState(), key);
    } else if (theirs.date >= edit.date) {
      if (outlasts(edit, theirs)) dispatch(draftEdited(key, edit.text, theirs.date + 1));
      else forgetEdit(getState(), key);
    }
  };

/** Takes the server's list. Not through `load`: a draft has a date, and of two versions the newer one counts. */
const readDrafts = needed(() => async (dispatch, getState) => {
  const stillSame = sessionMark(getState);
  const before = getState().drafts.byChat;
  const asked = [...edits];
  const { ok, raw } = await request('getDrafts');
  const list = asDrafts(raw);
  if (!list || !stillSame()) return ok;

  const theirs = new Map(list.map((draft) => [chatKey(draft.chatId, draft.chatType), draft]));
  for (const [key, edit] of asked) {
    if (edits.get(key) === edit) dispatch(compare(key, theirs.get(key)));
  }
  // The list doesn't know what has changed since it was asked for.
  const now = getState().drafts.byChat;
  const changed = (Object.keys(now) as ChatKey[]).filter((key) => now[key] !== before[key]);
  dispatch(draftsActions.setAll(list, [...edits.keys(), ...changed]));
  return true;
});

/** With each connection: takes the server's list, then hands over what it lacks. */
export const loadDrafts = (): AppThunk<Promise<void>> => async (dispatch) => {
  const waiting = [...edits];
  await dispatch(readDrafts());
  for (const [key, edit] of waiting) if (edits.get(key) === edit && !edit.timer) edit.save();
};

/** Later than the version that is held, even if that came from a clock that was ahead. */
const nextDate = ({ drafts }: RootState, key: ChatKey, date = Date.now()) =>
  Math.max(date, (drafts.byChat[key]?.date ?? 0) + 1);

/** Keeps what is being written, and saves it once the typing pauses. Mentions stay on this device. */
export const draftEdited =
  (key: ChatKey, text: string, editedAt?: number, mentions?: Mention[]): AppThunk =>
  (dispatch, getState) => {
    const date = nextDate(getState(), key, editedAt);
    dispatch(draftsActions.localEdit({ chatKey: key, text, date, mentions }));
    const edit = rememberEdit(dispatch, getState, key, { text, date });
    edit.timer = setTimeout(edit.save, SAVE_DELAY_MS);
  };

/** The text was sent or removed. */
export const draftCleared =
  (key: ChatKey): AppThunk =>
  (dispatch, getState) => {
    const draft = { text: '', date: nextDate(getState(), key) };
    dispatch(draftsActions.localEdit({ chatKey: key, ...draft }));
    rememberEdit(dispatch, getState, key, draft).save();
  };

/** The text may be on its way: no field shows it here, but the server keeps it until that is known. */
export const draftSetAside =
  (key: ChatKey): AppThunk =>
  (dispatch, getState) => {
    const held = getState().drafts.byChat[key];
    if (held) dispatch(draftsActions.localEdit({ chatKey: key, text: '', date: held.date }));
  };

/** The chat is gone, on the server too. */
export const draftForgotten =
  (key: ChatKey): AppThunk =>
  (dispatch, getState) => {
    forgetEdit(getState(), key);
    const date = nextDate(getState(), key);
    dispatch(draftsActions.localEdit({ chatKey: key, text: '', date }));
  };

/** From another device, or the echo of what this one saved. */
export const draftReceived =
  (draft: WireDraft): AppThunk =>
  (dispatch) => {
    dispatch(compare(chatKey(draft.chatId, draft.chatType), draft));
    dispatch(draftsActions.applyRemote(draft));
  };

/** Saves at once what waits for a pause in the typing. */
export const flushDraftSave = (key: ChatKey) => {
  const edit = edits.get(key);
  if (edit?.timer) edit.save();
};
