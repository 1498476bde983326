/*
 * Draws the composer under a bar for the edit or the reply, and a second one for a link. An edit
 * goes before a reply and before waiting forwards: while it lasts, neither has a say in what is
 * shown. Text typed into an edit goes to the writing slice and returns through useEdited, which
 * must tell this composer's own changes from those made elsewhere. Channels get the settings of
 * POST instead of mentions and the typing signal.
 */
import { useId, useState } from 'react';

import { Composer } from '@/composer/Composer';
import { editMediaDraftKey } from '@/media/uploads/rules';
import { editPreviewText, quotedPreviewText } from '@/messages/labels';
import { hasEditableMedia } from '@/messages/rights';
import type { Mention, Message } from '@/messages/types';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';

import { authorName } from '../authors';
import { LinkBar } from './LinkBar';
import { writingActions } from './slice';
import { useSending } from './useSending';
import { useTypingSignal } from './useTypingSignal';
import type { Writing } from './useWriting';
import { BarSlot, PreviewBar } from '../bars/PreviewBar';

export interface ComposerBlockProps {
  chat: ChatRef;
  writing: Writing;
  capture: CaptureSession;
}

/** The composer, under the bars that say what the next send will do. */
export function ComposerBlock({ chat, writing, capture }: ComposerBlockProps) {
  const { replyTo, editing, forwards, composer } = writing;
  const key = chatKey(chat.chatId, chat.chatType);
  const onSend = useSending(chat, writing);
  const onTyping = useTypingSignal(chat);
  // Spread into the composer before POST, whose undefined editMediaKey thereby replaces the one
  // given here when a channel's post is edited.
  const edited = useEdited(key);
  const isPost = chat.chatType === 'channel';
  return (
    <>
      <BarSlot>
        {editing ? (
          <PreviewBar
            title={isPost ? 'Изменение поста' : 'Изменение'}
            preview={editPreviewText(editing)}
            cancelLabel="Отменить редактирование"
            onCancel={writing.cancelEdit}
          />
        ) : (
          replyTo && (
            <ReplyBar
              chatKey={key}
              message={replyTo}
              capture={capture}
              onCancel={writing.cancelReply}
            />
          )
        )}
      </BarSlot>
      {!isPost && <LinkBar chatKey={key} />}
      <Composer
        {...edited}
        {...(isPost
          ? { ...POST, placeholder: editing ? 'Изменить пост…' : 'Написать пост…' }
          : { mentionContext: chat, onTyping: editing ? undefined : onTyping })}
        ref={composer}
        mediaKey={editing ? undefined : key}
        onSend={onSend}
        capture={capture}
        forwarding={forwards.length > 0 && !editing}
      />
    </>
  );
}

/** No post comes in silence, and an old one gets no new media. */
const POST = { allowSilentSend: false, editMediaKey: undefined };

interface ReplyBarProps {
  chatKey: ChatKey;
  message: Message;
  capture: CaptureSession;
  onCancel: () => void;
}

function ReplyBar({ chatKey, message, capture, onCancel }: ReplyBarProps) {
  const isRecording = useTakes(capture, (state) => state.isRecording);
  const author = useAppSelector((state) => authorName(state, message, chatKey));
  return (
    <PreviewBar
      title={`Ответ · ${author}`}
      preview={quotedPreviewText(message)}
      cancelLabel="Отменить ответ"
      hidesCancel={isRecording}
      onCancel={onCancel}
    />
  );
}

/** What the composer is told of the message being edited. */
const useEdited = (key: ChatKey) => {
  const dispatch = useAppDispatch();
  const edit = useAppSelector(({ writing }) => writing.byChat[key]?.edit ?? null);
  // Signs the changes that this composer writes, as the slice holds one edit for each chat,
  // whichever composer typed it.
  const writtenBy = useId();
  /** As it last came from elsewhere: from then on the composer has the text. */
  const [begun, setBegun] = useState(edit);
  // After the user types, `edit` is a new object with this signature and the same message, so
  // `begun` stays and the composer isn't handed its own text back. Another signature or another
  // message makes it start afresh, and so does null, which ends the edit.
  const isOwn = edit?.writtenBy === writtenBy && edit.message === begun?.message;
  // Set while rendering, so React renders again at once, before the old text reaches the composer.
  // The next pass finds both equal, which ends the loop.
  if (edit !== begun && !isOwn) setBegun(edit);
  if (!begun) return {};

  const { message, text, mentions } = begun;
  // A message that keeps its media may lose all its text.
  const hasMedia = hasEditableMedia(message);
  return {
    editingText: text,
    editingMentions: mentions,
    editAllowsEmpty: hasMedia,
    editMediaKey: hasMedia ? editMediaDraftKey(message.id) : undefined,
    onEditTextChange(typed: string, named: Mention[]) {
      const changes = { text: typed, mentions: named, writtenBy };
      dispatch(writingActions.editTyped({ chatKey: key, ...changes }));
    },
  };
};
