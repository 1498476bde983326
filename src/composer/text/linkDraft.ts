import { AppState } from 'react-native';

import { createListeners } from '@/lib/listeners';
import {
  draftCleared,
  draftEdited,
  draftSetAside,
  flushDraftSave,
} from '@/messages/drafts/requests';
import type { Draft } from '@/messages/drafts/slice';
import type { ChatKey } from '@/store/chatKey';
import type { AppStore } from '@/store/types';

import type { Editor } from './editor';
import { followText } from './followText';

const fields = createListeners();

/** Whatever chats are open: their drafts hold from now on what has been typed so far. */
export const tellDrafts = fields.tell;

/** Keeps the chat's draft and what is being written the same, until it is stopped; the newer one wins. */
export const linkDraft = (
  { dispatch, getState, subscribe }: AppStore,
  key: ChatKey,
  editor: Editor,
) => {
  /** As it was looked at last; null before the first look. */
  let seen: Draft | null | undefined = null;

  const following = followText(editor, (text) => {
    // After a logout nothing may come back.
    if (getState().auth.userId === null) return;
    const { changedAt, mentions } = editor.get();
    dispatch(draftEdited(key, text, changedAt, [...mentions]));
  });

  const adopt = () => {
    const draft = getState().drafts.byChat[key];
    if (draft === seen) return;
    const before = seen;
    seen = draft;
    const { text = '', date = 0, mentions = [] } = draft ?? {};
    const { text: written, changedAt } = editor.get();
    if (text === written) return;
    // What somebody is typing yields only to newer words, not to their absence or to a later date alone.
    const hasNewWords = text && text !== before?.text && date > changedAt;
    if (following.isBehind() && !hasNewWords) return;
    editor.write(text, { mentions });
    following.catchUp();
  };
  adopt();
  const unsubscribe = subscribe(adopt);
  const stopTelling = fields.subscribe(following.tellNow);

  const save = () => {
    following.tellNow();
    flushDraftSave(key);
  };
  // The system may end the app there without another word.
  const appState = AppState.addEventListener('change', (state) => {
    if (state !== 'active') save();
  });

  const empty = (focus: boolean) => {
    editor.clear(focus);
    following.catchUp();
  };

  return {
    tellNow: following.tellNow,
    /** What was written may be on its way. */
    setAside() {
      empty(false);
      dispatch(draftSetAside(key));
    },
    /** What was written has been sent. */
    clear(focus: boolean) {
      empty(focus);
      dispatch(draftCleared(key));
    },
    /** A chat that was deleted keeps no draft. */
    stop(isKept: boolean) {
      unsubscribe();
      stopTelling();
      appState.remove();
      if (isKept) save();
      following.stop();
    },
  };
};
