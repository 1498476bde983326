import { router } from 'expo-router';
import type { RefObject } from 'react';

import type { BubbleViews, MessageListHandle, RowActions } from '@/bubble/types';
import type { ReactionKey } from '@/messages/reactions/available';
import { setMessageReaction } from '@/messages/reactions/requests';
import type { ChatRef } from '@/store/chatKey';
import { useAppDispatch } from '@/store/hooks';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { useCopying } from './useCopying';
import { useDeletion } from './useDeletion';
import { useMenuContent } from './useMenuContent';
import { useMenus, type FocusMenu } from './useMenus';
import { useSelection, type Selection } from './useSelection';
import type { Writing } from '../writing/useWriting';

export interface MessageActions {
  /** The message whose menu is open. */
  activeId: number | null;
  /** In the order in which they were selected. */
  selectedIds: readonly number[];
  rowActions: RowActions;
  menu: {
    open: FocusMenu | null;
    close: () => void;
    setConfirming: (isConfirming: boolean) => void;
    /** Deletes the message. */
    runConfirmed: () => void;
  };
  selection: Selection;
}

interface Surroundings {
  chat: ChatRef;
  list: RefObject<MessageListHandle | null>;
  views: BubbleViews;
  writing: Writing;
}

/** What the user can do with the messages of a conversation. */
export const useMessageActions = ({ chat, list, views, writing }: Surroundings): MessageActions => {
  const dispatch = useAppDispatch();
  const copying = useCopying(chat);
  const deleteMessages = useDeletion(list, views);
  const { copyMessages } = copying;
  const { selectedIds, selection, start, toggle } = useSelection(chat, {
    copyMessages,
    deleteMessages,
  });
  const contentOf = useMenuContent(chat, { writing, copying, select: start });
  const { activeId, focusMenu, openFocusMenu, openSheet, ...menu } = useMenus({
    contentOf,
    deleteMessages,
    views,
  });

  const react = (messageId: number, reaction: ReactionKey) =>
    void dispatch(setMessageReaction(messageId, reaction, 'toggle'));
  // A finger selects the message then, but a keyboard still finds its chips.
  const hasChips = selectedIds.length === 0;
  const rowActions = useStableFunctions<RowActions>({
    openFocusMenu,
    onLongPressMessage: openSheet,
    onReact: ({ id }, reaction) => hasChips && react(id, reaction),
    onLike: ({ id }) => react(id, 'love'),
    onOpenReactions: ({ id }, reaction) =>
      hasChips &&
      router.push({ pathname: '/(app)/reactors', params: { messageId: String(id), reaction } }),
    onToggleSelect: toggle,
    onStartReply: writing.startReply,
    onJumpToQuoted: (messageId) => list.current?.jumpTo(messageId),
  });
  return { activeId, selectedIds, rowActions, menu: { open: focusMenu, ...menu }, selection };
};
