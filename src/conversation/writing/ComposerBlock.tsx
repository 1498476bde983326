import { useMemo } from 'react';

import { Composer } from '@/composer/Composer';
import { editMediaDraftKey } from '@/media/uploads/mediaKey';
import { decodeEntities } from '@/messages/decodeEntities';
import { hasEditableMedia } from '@/messages/editRules';
import { editPreviewText, quotedPreviewText } from '@/messages/labels';
import type { Message } from '@/messages/types';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { authorName } from '../authors';
import { LinkBar } from './LinkBar';
import { useSending } from './useSending';
import { useTypingSignal } from './useTypingSignal';
import type { Writing } from './useWriting';
import { BarSlot } from '../bars/BarSlot';
import { PreviewBar } from '../bars/PreviewBar';

export interface ComposerBlockProps {
  chat: ChatRef;
  writing: Writing;
}

/** The composer, under the bars that say what the next send will do. */
export function ComposerBlock({ chat, writing }: ComposerBlockProps) {
  const { replyTo, editing, forwards, link, composer } = writing;
  const key = chatKey(chat.chatId, chat.chatType);
  const onSend = useSending(chat, writing);
  const onTyping = useTypingSignal(chat);
  const edited = useEdited(writing);
  return (
    <>
      <BarSlot>
        {editing ? (
          <PreviewBar
            title="Изменение"
            preview={editPreviewText(editing)}
            cancelLabel="Отменить редактирование"
            onCancel={writing.cancelEdit}
          />
        ) : (
          replyTo && <ReplyBar chatKey={key} message={replyTo} onCancel={writing.cancelReply} />
        )}
      </BarSlot>
      <LinkBar chatKey={key} writing={writing} />
      <Composer
        {...edited}
        ref={composer}
        mediaKey={editing ? undefined : key}
        onSend={onSend}
        onTyping={editing ? undefined : onTyping}
        onEditTextChange={link.setEditText}
        mentionContext={chat}
        forwarding={forwards.length > 0 && !editing}
      />
    </>
  );
}

interface ReplyBarProps {
  chatKey: ChatKey;
  message: Message;
  onCancel: () => void;
}

function ReplyBar({ chatKey, message, onCancel }: ReplyBarProps) {
  const author = useAppSelector((state) => authorName(state, message, chatKey));
  return (
    <PreviewBar
      title={`Ответ · ${author}`}
      preview={quotedPreviewText(message)}
      cancelLabel="Отменить ответ"
      onCancel={onCancel}
    />
  );
}

/** What the composer is told of the message being edited. */
const useEdited = ({ editing }: Writing) =>
  useMemo(() => {
    if (!editing) return {};
    const hasMedia = hasEditableMedia(editing);
    return {
      editingText: decodeEntities(editing.text),
      editingMentions: editing.mentions ?? [],
      editAllowsEmpty: hasMedia,
      editMediaKey: hasMedia ? editMediaDraftKey(editing.id) : undefined,
    };
  }, [editing]);
