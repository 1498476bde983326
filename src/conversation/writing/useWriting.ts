/*
 * Gathers what the next send in a chat will do: the reply or edit from the chat's writing state
 * and the messages waiting to be forwarded. Starting a reply or an edit first leaves the running
 * edit, so that its media go before its record is replaced. While the hook is mounted, one effect
 * ends a reply or edit whose message is gone, and another clears a forward that has no messages
 * left.
 */
import { type RefObject, useEffect, useMemo, useRef } from 'react';

import type { ComposerHandle } from '@/composer/types';
import { removeUpload } from '@/media/uploads/removeUpload';
import { editMediaDraftKey } from '@/media/uploads/rules';
import { selectChatUploads } from '@/media/uploads/selectors';
import { isGone } from '@/messages/chatMessages';
import { decodeEntities } from '@/messages/decodeEntities';
import { selectLoadedChat } from '@/messages/selectors';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk, RootState } from '@/store/types';

import { NOTHING_WRITTEN, writingActions } from './slice';

const sourceOf = ({ messages: { byChat, pendingForward } }: RootState) =>
  pendingForward ? byChat.get(pendingForward.fromKey) : undefined;

/** The messages chosen for forwarding that are still there. */
const selectForwards = createAppSelector(
  [({ messages }) => messages.pendingForward, sourceOf],
  (pending, source) =>
    (pending?.ids ?? [])
      .map((id) => source?.entities.get(id))
      .filter((message) => message !== undefined),
);

/** What the next send will do. */
export interface Writing {
  replyTo: Message | null;
  editing: Message | null;
  /** The messages that wait to be forwarded into this chat. */
  forwards: readonly Message[];
  composer: RefObject<ComposerHandle | null>;
  startReply: (message: Message) => void;
  startEdit: (message: Message) => void;
  /** These two leave alone what has taken the place of that message. */
  cancelReply: () => void;
  cancelEdit: () => void;
}

/**
 * Shared, so that chats without forwards get the same reference at every render.
 */
const NONE: Message[] = [];

export const useWriting = ({ chatId, chatType }: ChatRef): Writing => {
  const dispatch = useAppDispatch();
  const key = chatKey(chatId, chatType);
  const replyTo = useAppSelector(({ writing }) => writing.byChat[key]?.replyTo ?? null);
  const editing = useAppSelector(({ writing }) => writing.byChat[key]?.edit?.message ?? null);
  useEndWithDeleted(key);
  const composer = useRef<ComposerHandle>(null);
  const forwards = usePendingForwards();

  const changes = useMemo(
    () => ({
      startReply(message: Message) {
        // Has to come first: replyStarted sets `edit` to null, and leaveEdit would then find no
        // edit and leave its uploads behind.
        dispatch(leaveEdit(key));
        dispatch(writingActions.replyStarted({ chatKey: key, message }));
        composer.current?.focus();
      },
      startEdit(message: Message) {
        dispatch(leaveEdit(key));
        const { mentions = [] } = message;
        const text = decodeEntities(message.text);
        dispatch(writingActions.editStarted({ chatKey: key, message, text, mentions }));
      },
    }),
    [dispatch, key],
  );
  return {
    replyTo,
    editing,
    // Neither comments nor posts can hold forwarded messages.
    forwards: chatType === 'external-resource' || chatType === 'channel' ? NONE : forwards,
    composer,
    ...changes,
    // Passes the message of this render, and `ended` compares ids, so a late call can't end a
    // newer reply.
    cancelReply: () =>
      replyTo && dispatch(writingActions.ended({ chatKey: key, message: replyTo })),
    cancelEdit: () => editing && dispatch(leaveEdit(key, editing)),
  };
};

/** New media for the message go when its edit ends, saved or not. */
const leaveEdit =
  (key: ChatKey, message?: Message): AppThunk =>
  (dispatch, getState) => {
    // Without `message` the current edit ends, whichever it is; with one, just the edit of that
    // id.
    const edited = getState().writing.byChat[key]?.edit?.message;
    if (!edited || (message && message.id !== edited.id)) return;
    const mediaKey = editMediaDraftKey(edited.id);
    for (const { clientKey } of selectChatUploads(mediaKey)(getState())) {
      dispatch(removeUpload(mediaKey, clientKey));
    }
    dispatch(writingActions.ended({ chatKey: key, message: edited }));
  };

/** Somebody may delete the message while it is being edited or answered. */
const useEndWithDeleted = (key: ChatKey) => {
  const dispatch = useAppDispatch();
  // Gives the message itself and not a flag, so that the effect knows which one to end even if
  // another has begun by then.
  const deleted = useAppSelector((state) => {
    const { edit, replyTo } = state.writing.byChat[key] ?? NOTHING_WRITTEN;
    const message = edit?.message ?? replyTo;
    return message && isGone(selectLoadedChat(key)(state), message.id) ? message : null;
  });
  useEffect(() => {
    if (!deleted) return;
    // Drops the media and the edit, and does nothing when the message was being answered. The
    // `ended` below then covers the reply; after an edit it finds nothing left to clear.
    dispatch(leaveEdit(key, deleted));
    dispatch(writingActions.ended({ chatKey: key, message: deleted }));
  }, [dispatch, key, deleted]);
};

const usePendingForwards = () => {
  const dispatch = useAppDispatch();
  const forwards = useAppSelector(selectForwards);
  // With ids [5, 6] and 5 gone, [6] is left and the forward goes on. It is lost when none can be
  // found, which includes a source chat that is not in the store.
  const isLost = useAppSelector(
    (state) => state.messages.pendingForward !== null && !selectForwards(state).length,
  );
  useEffect(() => {
    if (isLost) dispatch(messagesActions.forwardCleared());
  }, [dispatch, isLost]);
  return forwards;
};
