import { AppState } from 'react-native';

import { draftCleared, draftEdited, flushDraftSave } from '@/messages/drafts/requests';
import type { ChatKey } from '@/store/chatKey';
import type { AppStore } from '@/store/types';

import type { Editor } from './editor';
import { followText } from './followText';

/** Keeps the chat's draft and what is being written the same, until it is stopped; the newer one wins. */
export const linkDraft = (
  { dispatch, getState, subscribe }: AppStore,
  key: ChatKey,
  editor: Editor,
) => {
  const following = followText(editor, (text) => {
    // After a logout nothing may come back.
    if (getState().auth.userId !== null) dispatch(draftEdited(key, text, editor.get().changedAt));
  });

  const adopt = () => {
    const draft = getState().drafts.byChat[key];
    const { text, changedAt } = editor.get();
    if (!draft || draft.date <= changedAt || draft.text === text) return;
    editor.write(draft.text, { mentions: [], changedAt: draft.date });
    following.catchUp();
  };
  adopt();
  const unsubscribe = subscribe(adopt);

  const save = () => {
    following.tellNow();
    flushDraftSave(key);
  };
  // The system may end the app there without another word.
  const appState = AppState.addEventListener('change', (state) => {
    if (state !== 'active') save();
  });

  return {
    tellNow: following.tellNow,
    /** What was written has been sent. */
    clear(focus: boolean) {
      editor.clear(focus);
      following.catchUp();
      dispatch(draftCleared(key, editor.get().changedAt));
    },
    stop() {
      unsubscribe();
      appState.remove();
      save();
      following.stop();
    },
  };
};
