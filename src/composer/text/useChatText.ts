import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

import { draftCleared, draftEdited } from '@/messages/drafts/requests';
import type { Mention } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';

import { createEditor } from './editor';
import { followText } from './followText';
import { linkDraft } from './linkDraft';

interface ChatTextProps {
  mediaKey?: ChatKey;
  editingText?: string;
  editingMentions?: Mention[];
  onEditTextChange?: (text: string) => void;
}

const withoutSent = (text: string, sent: string) =>
  text.startsWith(sent) ? text.slice(sent.length) : text;

/** Fills the composer: with the chat's draft, or with the text of a message that is being edited. */
export const useChatText = ({
  mediaKey,
  editingText,
  editingMentions,
  onEditTextChange,
}: ChatTextProps) => {
  const store = useAppStore();
  const [editor] = useState(() => {
    const draft = mediaKey && store.getState().drafts.byChat[mediaKey];
    return createEditor(draft?.text, draft?.date);
  });
  const draft = useRef<ReturnType<typeof linkDraft>>(null);
  const edit = useRef<ReturnType<typeof followText>>(null);
  const isEditing = editingText !== undefined;

  useLayoutEffect(() => {
    if (!mediaKey) return;
    const link = linkDraft(store, mediaKey, editor);
    draft.current = link;
    return () => {
      draft.current = null;
      link.stop();
    };
  }, [store, mediaKey, editor]);

  // The draft waits while a message is edited.
  useLayoutEffect(() => {
    if (!isEditing) return;
    const kept = editor.get();
    return () => editor.write(kept.text, kept);
  }, [isEditing, editor]);

  const tellEdit = useEffectEvent((text: string) => onEditTextChange?.(text));
  useLayoutEffect(() => {
    if (editingText === undefined) return;
    editor.write(editingText, { mentions: editingMentions ?? [] });
    editor.focus();
    tellEdit(editingText);
    const following = followText(editor, (text) => tellEdit(text));
    edit.current = following;
    return () => {
      edit.current = null;
      following.stop();
    };
  }, [editingText, editingMentions, editor]);

  const clear = (focus: boolean) => {
    if (draft.current) draft.current.clear(focus);
    else editor.clear(focus);
  };

  return {
    editor,
    clear,

    /** For somebody who is about to read the draft. */
    tellNow: () => (draft.current ?? edit.current)?.tellNow(),

    /** Something was sent a while ago: what has been written since stays, here or in the chat's draft. */
    removeSent(sent: string) {
      const isShown = draft.current !== null || !mediaKey;
      const held = store.getState().drafts.byChat;
      const text = isShown ? editor.get().text : (held[mediaKey]?.text ?? '');
      const rest = withoutSent(text, sent);
      if (!rest && isShown) clear(false);
      else if (!rest) store.dispatch(draftCleared(mediaKey!));
      else if (rest === text) return;
      else if (isShown) editor.write(rest);
      else store.dispatch(draftEdited(mediaKey!, rest));
    },
  };
};

export type ChatText = ReturnType<typeof useChatText>;
