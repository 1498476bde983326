import { useMemo } from 'react';

import { Composer } from '@/composer/Composer';
import { editMediaDraftKey } from '@/media/uploads/mediaKey';
import { hasEditableMedia } from '@/messages/editRules';
import { decodeEntities } from '@/messages/decodeEntities';
import { editPreviewText } from '@/messages/labels';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { PreviewBar } from '../bars/PreviewBar';
import { quotedPreviewText } from '../row/preview';
import { authorName } from './authorName';
import { LinkBar } from './LinkBar';
import { useSending } from './useSending';
import { useTypingSignal } from './useTypingSignal';
import type { Writing } from './useWriting';

export interface ComposerBlockProps {
  chat: ChatRef;
  writing: Writing;
  /** Names a one-to-one peer who has no name. */
  title: string;
}

/** The composer, under the bars that say what the next send will do. */
export function ComposerBlock({ chat, writing, title }: ComposerBlockProps) {
  const { replyTo, editing, forwards, link, composer } = writing;
  const key = chatKey(chat.chatId, chat.chatType);
  const onSend = useSending(chat, writing);
  const onTyping = useTypingSignal(chat);
  const edited = useEdited(writing);
  return (
    <>
      {editing && (
        <PreviewBar
          title="Изменение"
          preview={editPreviewText(editing)}
          cancelLabel="Отменить редактирование"
          onCancel={writing.cancelEdit}
        />
      )}
      {replyTo && (
        <ReplyBar chat={chat} message={replyTo} title={title} onCancel={writing.cancelReply} />
      )}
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

interface ReplyBarProps extends Pick<ComposerBlockProps, 'chat' | 'title'> {
  message: Message;
  onCancel: () => void;
}

function ReplyBar({ chat: { chatId, chatType }, message, title, onCancel }: ReplyBarProps) {
  const name = useAppSelector((state) => authorName(state, message, chatKey(chatId, chatType)));
  const author = name || (chatType === 'user' ? title : 'Пользователь');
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
