import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import type { Message } from '@/messages/types';
import { loadUnknownUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadChatMedia, type ChatMediaPage, type MediaChat } from './requests';
import type { ChatMediaCategory } from './tabs';

/** So many pages without anything are loaded in a row before the user is asked. */
const AUTO_SCAN_PAGES = 5;

const shouldKeepScanning = ({ items, nextCursor }: ChatMediaPage, pagesSoFar: number) =>
  !items.length && nextCursor !== null && pagesSoFar < AUTO_SCAN_PAGES;

interface Loaded {
  /** Which chat and category this is of. */
  of: string;
  items: readonly Message[];
  cursor: number | null;
  isLoading: boolean;
  /** Nothing has come of the last pages, however far the cursor went. */
  isDry: boolean;
}

const START = { items: [], cursor: 0, isLoading: true, isDry: false };

/** What was shown behind the end of the new first page stays, so that nobody loses their place. */
const renewed = (page: ChatMediaPage, shown: Loaded) => {
  const last = page.items.at(-1)?.id;
  const at = shown.items.findIndex(({ id }) => id === last);
  if (at < 0) return { items: page.items, cursor: page.nextCursor };
  return { items: [...page.items, ...shown.items.slice(at + 1)], cursor: shown.cursor };
};

const extended = (page: ChatMediaPage, shown: Loaded) => ({
  items: page.items.length ? [...shown.items, ...page.items] : shown.items,
  cursor: page.nextCursor,
});

/** The next page with something on it, or the last one that was looked at; null when it didn't come. */
const scan = async (
  chat: MediaChat,
  category: ChatMediaCategory,
  from: number,
  isWanted: () => boolean,
) => {
  let page = await loadChatMedia(chat, category, from);
  for (let pages = 1; page && shouldKeepScanning(page, pages) && isWanted(); pages++) {
    page = await loadChatMedia(chat, category, page.nextCursor ?? 0);
  }
  return page;
};

/** What a chat holds of a category, page by page from the newest on. Begins anew with each connection. */
export const useChatMedia = (chat: MediaChat, category: ChatMediaCategory | null) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const of = `${chat.chatType}:${chat.chatId}:${category}`;
  const [state, setState] = useState<Loaded>({ of, ...START });
  const shown = state.of === of ? state : { of, ...START };
  const underWay = useRef<object>(null);

  /** False when nobody answered. */
  const load = async (from: number, join: typeof extended) => {
    if (!category) return true;
    const mark = {};
    underWay.current = mark;
    const isWanted = () => underWay.current === mark;
    const page = await scan(chat, category, from, isWanted);
    if (!isWanted()) return true;
    underWay.current = null;
    // The player's bar names the speaker.
    if (page && category === 'voice') {
      void dispatch(loadUnknownUsers(page.items.map((message) => message.from)));
    }
    setState((before) => {
      const known = before.of === of ? before : { of, ...START };
      // Without a first page the list goes on loading; after a later one the user may ask again.
      if (!page) return { ...known, isLoading: from === 0 && !known.items.length, isDry: true };
      return { ...known, ...join(page, known), isLoading: false, isDry: !page.items.length };
    });
    return !!page;
  };

  const start = useEffectEvent(() => load(0, renewed));
  const stop = useEffectEvent(() => {
    underWay.current = null;
  });
  useEffect(() => {
    if (!isConnected) return undefined;
    const stopTrying = keepTrying(() => start());
    return () => {
      stopTrying();
      stop();
    };
  }, [of, isConnected]);

  const { items, cursor, isLoading, isDry } = shown;
  const hasMore = !isLoading && cursor !== null;
  const loadMore = () => {
    if (!hasMore || underWay.current) return;
    setState({ ...shown, isLoading: true });
    void load(cursor, extended);
  };
  return { items, isLoading, hasMore, isDry, loadMore };
};
