/*
 * Joins the store, the paging and the scroll hooks of one chat into the props of its list. The
 * selected items feed the list, and their count and newest message drive the two hooks that scroll
 * after an insertion or a deletion. The list's events go back the other way, to load older pages,
 * reveal what is new and compare the rows in sight with the server. All of them share one `list`
 * ref, which is null until the list is mounted.
 */
import { use, useImperativeHandle, useRef, useState, type Ref } from 'react';

import { OnScreenMessagesContext, rowKeyOf } from '@/bubble/onScreen/registry';
import type { MessageListHandle } from '@/bubble/types';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector, useAppStore } from '@/store/hooks';
import type { InvertedListHandle } from '@/ui/list/InvertedList';

import { createMessageItems, type MessageItem } from './messageItems';
import { useFreshRows } from './useFreshRows';
import { useOlderPages } from './useOlderPages';
import { useRevealOnInsert } from './useRevealOnInsert';
import { useSettleAfterDelete } from './useSettleAfterDelete';

const keyOf = ({ msg }: MessageItem) => rowKeyOf(msg);

interface Surroundings {
  ref: Ref<MessageListHandle>;
  /** The distance from the newest message. */
  onScroll: (offset: number) => void;
}

/** What every list of a chat's messages or posts gives its `InvertedList`, and the handle of that. */
export const useMessageRows = (chat: ChatRef, { ref, onScroll }: Surroundings) => {
  const key = chatKey(chat.chatId, chat.chatType);
  const list = useRef<InvertedListHandle>(null);
  // The selector remembers its last items, so it must outlive a render. It keeps the key of the
  // first render: another chat needs a new mount.
  const [selectItems] = useState(() => createMessageItems(key));
  const items = useAppSelector(selectItems);
  const onScreen = use(OnScreenMessagesContext);
  const loadOlder = useOlderPages(chat);
  const compareNear = useFreshRows(chat);
  // The items have the newest first, and an empty chat has no `items[0]`.
  const { reveal, isDue } = useRevealOnInsert(list, { count: items.length, newest: items[0]?.msg });
  const deletions = useSettleAfterDelete(list, items.length);
  const { getState } = useAppStore();

  /** On its way to the newest message, the list is as good as there: an album may be higher than a screen. */
  const tellScroll = (offset: number) =>
    onScroll(isDue.current || list.current?.isReturning ? 0 : offset);

  // Read when called, so the hook needs no subscription for it. A message that isn't loaded gives
  // an empty key.
  const rowKey = (messageId: number) => {
    const message = selectLoadedChat(key)(getState()).entities.get(messageId);
    return message ? rowKeyOf(message) : '';
  };
  useImperativeHandle(ref, () => ({
    // `!!` turns the undefined of a list that isn't mounted into false.
    jumpTo: (messageId, isAnimated = true) =>
      !!list.current?.scrollToKey(rowKey(messageId), isAnimated),
    scrollToNewest: () => list.current?.scrollToOffset(0, true),
    ...deletions,
  }));

  return {
    list,
    rows: {
      items,
      keyOf,
      onNearOldest: loadOlder,
      onScroll: tellScroll,
      onContentSizeChange: reveal,
      // Both need the same keys: the registry for what is on screen, the comparison for what lies
      // around it.
      onHalfVisible: (rowKeys: string[]) => {
        onScreen?.setViewable(rowKeys);
        compareNear(rowKeys);
      },
    },
  };
};
