/*
 * Builds the function the composer calls on send and routes it one of three ways: an edit wins
 * over a schedule date, and a schedule date over an immediate send. The card switch, the reply and
 * the pending forward are read before they are cleared, since clearing comes right after the
 * request is started. Edits and scheduled messages keep what they took and bring it back on a
 * refusal, provided the session is still the same and nothing else has begun in the chat.
 */
import type { ComposerSend } from '@/composer/types';
import { uploadsToMedia } from '@/media/uploads/outgoing';
import { editMediaDraftKey } from '@/media/uploads/rules';
import { selectChatUploads } from '@/media/uploads/selectors';
import { takeUploads } from '@/media/uploads/takeUploads';
import { isGone } from '@/messages/chatMessages';
import { forwardMessages } from '@/messages/outbox/forwardMessages';
import { sendMessage } from '@/messages/outbox/sendMessage';
import { editMessage } from '@/messages/requests';
import { hasEditableMedia } from '@/messages/rights';
import { scheduleMessage } from '@/messages/scheduled/requests';
import { scheduleErrorText } from '@/messages/scheduled/rules';
import { selectLoadedChat } from '@/messages/selectors';
import { messagesActions, type PendingForward } from '@/messages/slice';
import type { Mention, Message, TextEntity } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { sessionMark } from '@/store/sameSession';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { previewEnabled, selectPreviewSwitch } from './previewSwitch';
import { writingActions } from './slice';
import type { Writing } from './useWriting';

interface Written {
  text: string;
  mentions?: Mention[];
  entities?: TextEntity[];
}

/** What a send from the composer does: a new message, an edit, or a message for later. */
export const useSending = ({ chatId, chatType }: ChatRef, writing: Writing): ComposerSend => {
  const { dispatch, getState } = useAppStore();
  const show = useKeyboardSafeSheet();
  const key = chatKey(chatId, chatType);
  const { replyTo, editing, forwards } = writing;

  // Reads the store at the moment of the call, not of the render, so it has to run before
  // resetLink or cancelEdit wipes the choice.
  const isCardOff = () => !previewEnabled(selectPreviewSwitch(key)(getState()));
  const resetLink = () => dispatch(writingActions.linkChosen({ chatKey: key }));
  const pendingForward = () => (forwards.length ? getState().messages.pendingForward : null);
  /** Another one may have been started meanwhile. */
  const finishForward = (sent: PendingForward | null) => {
    if (sent && sent === getState().messages.pendingForward) {
      dispatch(messagesActions.forwardCleared());
    }
  };

  const saveEdit = async (edited: Message, { text, mentions }: Written) => {
    const stillSame = sessionMark(getState);
    // Kept before cancelEdit empties it, so that a refusal can restore text, mentions and card
    // choice together.
    const before = getState().writing.byChat[key];
    const isOff = isCardOff();
    // For a message saved with noPreview true and still off, true !== true gives false and the
    // request leaves the field out. Once the card is turned on, false !== true sends noPreview:
    // false.
    const isSwitched = isOff !== (edited.noPreview === true);
    // Or they would end with the edit.
    const taken = dispatch(takeUploads(editMediaDraftKey(edited.id)));
    writing.cancelEdit();
    const isSaved = await dispatch(
      editMessage(edited.id, text, mentions, {
        allowEmpty: hasEditableMedia(edited),
        media: uploadsToMedia(taken.items),
        noPreview: isSwitched ? isOff : undefined,
      }),
    );
    if (!stillSame()) return;
    const isDeleted = () => isGone(selectLoadedChat(key)(getState()), edited.id);
    // A message deleted in the meantime counts as settled: there is no edit left to return the
    // media to.
    if (isSaved || isDeleted()) return taken.remove(taken.items);
    const title = `Не удалось изменить ${chatType === 'channel' ? 'пост' : 'сообщение'}`;
    const message = 'Возможно, истекло время редактирования.';
    // The new words are nowhere else. With them the keyboard opens, so the sheet has to be gone.
    show(title, message, undefined, undefined, undefined, () => {
      if (!before || !stillSame()) return;
      if (!isDeleted()) dispatch(writingActions.broughtBack({ chatKey: key, writing: before }));
      // broughtBack does nothing when a reply or another edit has begun, so the store is asked
      // whether this edit really returned. Media given back without it would belong to no edit.
      const isBack = getState().writing.byChat[key]?.edit?.message.id === edited.id;
      if (isBack) taken.giveBack();
      else taken.remove(taken.items);
    });
  };

  const sendLater = async (written: Written, scheduleDate: number) => {
    const stillSame = sessionMark(getState);
    const pending = pendingForward();
    const before = getState().writing.byChat[key];
    const ids = forwards.filter(({ id, deletedAt }) => id > 0 && !deletedAt).map(({ id }) => id);
    const answer = dispatch(
      scheduleMessage({
        ...written,
        chatId,
        chatType,
        scheduleDate,
        replyTo: replyTo?.id,
        noPreview: isCardOff(),
        forward: ids.length ? ids : undefined,
        mediaKey: key,
      }),
    );
    // The next message, which needn't wait for the answer, is one of its own.
    finishForward(pending);
    writing.cancelReply();
    resetLink();

    const result = await answer;
    // The result is how much of the text has gone: all of it here, 0 when everything stays, or
    // `taken` when just the beginning went.
    if (result.ok) return written.text.length;
    if (!stillSame()) return 0;
    show('Не удалось отложить', scheduleErrorText(result.error));
    // The answer and the forwarded messages have gone with the beginning.
    if (result.taken !== undefined) return result.taken;
    if (before) dispatch(writingActions.broughtBack({ chatKey: key, writing: before }));
    if (pending && !getState().messages.pendingForward) {
      dispatch(messagesActions.forwardStarted(pending));
    }
    return 0;
  };

  const sendNow = ({ text, ...marks }: Written, silent?: boolean) => {
    // With neither text nor uploads, as in a bare forward, the reply stays for the next message.
    const isFilled = !!text || selectChatUploads(key)(getState()).length > 0;
    const pending = pendingForward();
    if (pending) {
      const options = { silent, sourceKey: pending.fromKey };
      void dispatch(forwardMessages(chatId, chatType, forwards, options));
      finishForward(pending);
    }
    const options = { ...marks, replyTo: replyTo?.id, noPreview: isCardOff(), silent };
    void dispatch(sendMessage(chatId, chatType, text, options));
    resetLink();
    if (isFilled) writing.cancelReply();
  };

  // The scheduled path alone returns a promise to wait for; the other two are started and left to
  // run. A scheduleDate of 0 counts as none.
  return (text, mentions, entities, { silent, scheduleDate } = {}) => {
    const written = { text, mentions, entities };
    if (editing) void saveEdit(editing, written);
    else if (scheduleDate) return sendLater(written, scheduleDate);
    else sendNow(written, silent);
  };
};
