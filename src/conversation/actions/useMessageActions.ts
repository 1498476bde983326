import type { RefObject } from 'react';

import { openReactors } from '@/bubble/menu/openScreens';
import { useDeletion } from '@/bubble/menu/useDeletion';
import { useMenus, type Menu } from '@/bubble/menu/useMenus';
import { useReacting } from '@/bubble/menu/useReacting';
import type { BubbleViews, MessageListHandle, RowActions } from '@/bubble/types';
import type { ChatRef } from '@/store/chatKey';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { useCopying } from './useCopying';
import { useMenuContent } from './useMenuContent';
import { useSelection, type Selection } from './useSelection';
import type { Writing } from '../writing/useWriting';

export interface MessageActions {
  /** The message whose menu is open. */
  activeId: number | null;
  /** In the order in which they were selected. */
  selectedIds: readonly number[];
  rowActions: RowActions;
  menu: Menu;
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
  const copying = useCopying(chat);
  const deleteMessages = useDeletion(list, views);
  const { copyMessages } = copying;
  const { selectedIds, selection, start, toggle } = useSelection(chat, {
    copyMessages,
    deleteMessages,
  });
  const contentOf = useMenuContent(chat, { writing, copying, select: start });
  const { activeId, menu, openFocusMenu, openSheet } = useMenus({
    contentOf,
    question: 'Удалить сообщение?',
    deleteMessages,
    views,
  });

  const { react } = useReacting();
  // A finger selects the message then, but a keyboard still finds its chips.
  const hasChips = selectedIds.length === 0;
  const rowActions = useStableFunctions<RowActions>({
    openFocusMenu,
    onLongPressMessage: openSheet,
    onReact: ({ id }, reaction) => hasChips && react(id, reaction),
    onLike: ({ id }) => react(id, 'love'),
    onOpenReactions: ({ id }, reaction) => hasChips && openReactors(id, reaction),
    onToggleSelect: toggle,
    onStartReply: writing.startReply,
    onJumpToQuoted: (messageId) => list.current?.jumpTo(messageId),
  });
  return { activeId, selectedIds, rowActions, menu, selection };
};
