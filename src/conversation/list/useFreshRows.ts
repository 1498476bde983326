import { useEffect, useRef } from 'react';

import { rowKeyOf } from '@/bubble/onScreen/registry';
import { selectChannel } from '@/channels/selectors';
import { keepTrying } from '@/lib/keepTrying';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector, useAppStore } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { refreshNear } from '@/sync/catchUp/refreshPages';

/** A page is compared before the reader gets there. */
const ROWS_AHEAD = 10;

const pinnedIn = (state: RootState, { chatId, chatType }: ChatRef) =>
  chatType === 'channel'
    ? [selectChannel(chatId)(state)?.stickyPostId ?? 0]
    : (state.chats.sticky[chatKey(chatId, chatType)] ?? []);

/** The messages in sight and around, and those that are shown apart from their rows: quoted and pinned ones. */
const shownIn = (state: RootState, chat: ChatRef, inSight: ReadonlySet<string>) => {
  const { ids, entities } = selectLoadedChat(chatKey(chat.chatId, chat.chatType))(state);
  const isInSight = (id: number) => inSight.has(rowKeyOf(entities.get(id)!));
  const places = ids.flatMap((id, place) => (isInSight(id) ? [place] : []));
  const [oldest, newest] = [Math.min(...places), Math.max(...places)];
  const near = places.length
    ? ids.slice(Math.max(0, oldest - ROWS_AHEAD), newest + ROWS_AHEAD + 1)
    : [];
  const quoted = near.map((id) => entities.get(id)?.replyTo ?? 0);
  return [...near, ...quoted, ...pinnedIn(state, chat)];
};

/**
 * What is loaded may have changed while nobody listened: compares it with the server when the reader comes near.
 * Returns what to tell the keys of the rows in sight.
 */
export const useFreshRows = (chat: ChatRef) => {
  const { chatId, chatType } = chat;
  const { dispatch, getState } = useAppStore();
  const isConnected = useAppSelector(selectIsConnected);
  const inSight = useRef<ReadonlySet<string>>(new Set());
  const look = useRef(() => {});

  useEffect(() => {
    if (!isConnected) return;
    const ref = { chatId, chatType };
    let isLooking = false;
    let stop = () => {};
    look.current = () => {
      if (isLooking) return;
      isLooking = true;
      stop = keepTrying(async () => {
        const isDone = await dispatch(
          refreshNear(ref, () => shownIn(getState(), ref, inSight.current)),
        );
        isLooking = !isDone;
        return isDone;
      });
    };
    look.current();
    return () => {
      stop();
      look.current = () => {};
    };
  }, [dispatch, getState, isConnected, chatId, chatType]);

  return (rowKeys: readonly string[]) => {
    inSight.current = new Set(rowKeys);
    look.current();
  };
};
