import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

import { useChatDeletedMeanwhile } from '@/chats/deletion/useChatDeletedMeanwhile';
import { draftCleared, draftEdited } from '@/messages/drafts/requests';
import type { Mention } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { type Composed, createEditor } from './editor';
import { followText } from './followText';
import { linkDraft, tellDrafts } from './linkDraft';
import { leftOf } from '../markup/toMessage';

interface ChatTextProps {
  mediaKey?: ChatKey;
  editingText?: string;
  editingMentions?: Mention[];
  onEditTextChange?: (text: string, mentions: Mention[]) => void;
}

type Written = Pick<Composed, 'text' | 'mentions'>;

/** A text that came back, and what was written since. */
const putBefore = (back: Written, { text, mentions }: Written) => {
  const start = text ? `${back.text}\n` : back.text;
  const moved = mentions.map((mention) => ({ ...mention, offset: mention.offset + start.length }));
  return { text: start + text, mentions: [...back.mentions, ...moved] };
};

/** The chat may have been left before the answer came, and opened anew: its draft is where the text goes. */
const settleDraft =
  (key: ChatKey, left: Written): AppThunk =>
  (dispatch, getState) => {
    tellDrafts();
    const { text = '', mentions = [] } = getState().drafts.byChat[key] ?? {};
    if (!left.text) {
      if (!text) dispatch(draftCleared(key));
      return;
    }
    const whole = putBefore(left, { text, mentions });
    dispatch(draftEdited(key, whole.text, undefined, whole.mentions));
  };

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
    return createEditor(draft || undefined);
  });
  const draft = useRef<ReturnType<typeof linkDraft>>(null);
  const edit = useRef<ReturnType<typeof followText>>(null);
  const isEditing = editingText !== undefined;
  const isChatDeleted = useChatDeletedMeanwhile(mediaKey);

  useLayoutEffect(() => {
    if (!mediaKey) return;
    const link = linkDraft(store, mediaKey, editor);
    draft.current = link;
    return () => {
      draft.current = null;
      link.stop(!isChatDeleted());
    };
  }, [store, mediaKey, editor, isChatDeleted]);

  // The draft waits while a message is edited.
  useLayoutEffect(() => {
    if (!isEditing) return;
    const kept = editor.get();
    return () => {
      // Another screen may go on with it.
      edit.current?.tellNow();
      editor.write(kept.text, kept);
    };
  }, [isEditing, editor]);

  const tellEdit = useEffectEvent((text: string) =>
    onEditTextChange?.(text, [...editor.get().mentions]),
  );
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

    /**
     * For a text that was handed over and may yet be refused: it leaves the field. Call the result once it is
     * known how much of the message has gone.
     */
    setAside() {
      const aside = editor.get();
      const stillSame = sessionMark(store.getState);
      draft.current?.setAside();
      return (sent: number) => {
        if (mediaKey && stillSame()) store.dispatch(settleDraft(mediaKey, leftOf(aside, sent)));
      };
    },
  };
};

export type ChatText = ReturnType<typeof useChatText>;
