import { type RefObject, useEffect, useRef, useState } from 'react';

import type { ComposerHandle } from '@/composer/types';
import { editMediaDraftKey } from '@/media/uploads/mediaKey';
import { removeUpload } from '@/media/uploads/removeUpload';
import { selectChatUploads } from '@/media/uploads/selectors';
import { decodeEntities } from '@/messages/decodeEntities';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import type { ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';

import { createLinkChoice, type LinkChoice } from './linkChoice';
import { selectForwards } from './selectForwards';

/** What the next send will do. */
export interface Writing {
  replyTo: Message | null;
  editing: Message | null;
  /** The messages that wait to be forwarded into this chat. */
  forwards: readonly Message[];
  /** An edit has one of its own. */
  link: LinkChoice;
  composer: RefObject<ComposerHandle | null>;
  startReply: (message: Message) => void;
  startEdit: (message: Message) => void;
  /** These two leave alone what has taken the place of that message. */
  cancelReply: () => void;
  cancelEdit: () => void;
}

const NONE: Message[] = [];

interface Target extends Pick<Writing, 'replyTo' | 'editing'> {
  editLink?: LinkChoice;
}

const NO_TARGET: Target = { replyTo: null, editing: null };

export const useWriting = ({ chatType }: ChatRef): Writing => {
  const [target, setTarget] = useState(NO_TARGET);
  const { replyTo, editing, editLink } = target;
  const [draftLink] = useState(() => createLinkChoice());
  const composer = useRef<ComposerHandle>(null);
  const forwards = usePendingForwards();
  useStagedMediaOf(editing);

  const cancel = () => setTarget((held) => (held === target ? NO_TARGET : held));
  return {
    replyTo,
    editing,
    // Comments can't hold forwarded messages.
    forwards: chatType === 'external-resource' ? NONE : forwards,
    link: editLink ?? draftLink,
    composer,
    startReply: (message) => {
      setTarget({ replyTo: message, editing: null });
      composer.current?.focus();
    },
    startEdit: (message) => {
      const link = createLinkChoice(decodeEntities(message.text));
      setTarget({ replyTo: null, editing: message, editLink: link });
    },
    cancelReply: cancel,
    cancelEdit: cancel,
  };
};

const usePendingForwards = () => {
  const dispatch = useAppDispatch();
  const forwards = useAppSelector(selectForwards);
  const isLost = useAppSelector(
    (state) => state.messages.pendingForward !== null && !selectForwards(state).length,
  );
  useEffect(() => {
    if (isLost) dispatch(messagesActions.forwardCleared());
  }, [dispatch, isLost]);
  return forwards;
};

/** New media for the message go when its edit ends, saved or not. */
const useStagedMediaOf = (editing: Message | null) => {
  const { dispatch, getState } = useAppStore();
  const mediaKey = editing && editMediaDraftKey(editing.id);
  useEffect(() => {
    if (!mediaKey) return;
    return () => {
      for (const { clientKey } of selectChatUploads(mediaKey)(getState())) {
        dispatch(removeUpload(mediaKey, clientKey));
      }
    };
  }, [dispatch, getState, mediaKey]);
};
