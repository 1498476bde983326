/*
 * Loads the reactors of one target page by page into local state. The first page is asked for when
 * the connection is there, later ones through `loadMore`, and `load` lets one request run at a
 * time. The number of rows shown is the offset of the next page, and a null page means failure.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import {
  appendReactors,
  type ReactorItem,
  type ReactorsPage,
  type ReactorsTarget,
} from '@/messages/reactions/reactors';
import { getChatReactors, getMessageReactors } from '@/messages/reactions/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

const PAGE_SIZE = 50;

interface ReactorList {
  rows: ReactorItem[];
  hasMore: boolean;
  phase: 'loading' | 'ready' | 'failed';
}

const START: ReactorList = { rows: [], hasMore: false, phase: 'loading' };

const requestPage = (target: ReactorsTarget, offset: number) =>
  target.kind === 'message'
    ? getMessageReactors(target.messageId, offset, PAGE_SIZE, target.reaction)
    : getChatReactors(target.chatId, target.chatType, offset, PAGE_SIZE, target.reaction);

/**
 * A failed later page keeps its rows as ready but clears `hasMore`, so nearing the end doesn't ask
 * again and again. With no rows the whole list counts as failed.
 */
const listWith = (shown: ReactorItem[], page: ReactorsPage | null): ReactorList =>
  page
    ? { rows: appendReactors(shown, page.items), hasMore: page.hasMore, phase: 'ready' }
    : // What is shown stays, without any further page.
      { rows: shown, hasMore: false, phase: shown.length ? 'ready' : 'failed' };

/** For one target: another one needs a new component. */
export const useReactors = (target: ReactorsTarget | null) => {
  const dispatch = useAppDispatch();
  const [list, setList] = useState<ReactorList>(target ? START : { ...START, phase: 'failed' });
  // A ref and not state, because two calls before the next render must already see the change.
  const isRunning = useRef(false);

  const load = (shown: ReactorItem[]) => {
    if (!target || isRunning.current) return;
    isRunning.current = true;
    void dispatch(requestPage(target, shown.length)).then((page) => {
      isRunning.current = false;
      setList(listWith(shown, page));
    });
  };

  const isConnected = useAppSelector(selectIsConnected);
  // Reads the latest list without making it a dependency of the effect; otherwise a failure would
  // start the next request by itself. Rows that are ready survive a reconnect.
  const loadFirst = useEffectEvent(() => {
    if (list.phase !== 'ready') load([]);
  });
  useEffect(() => {
    if (isConnected) loadFirst();
  }, [isConnected]);

  // The rows come by themselves with the connection; until then nothing is on its way.
  const isOffline = useAppSelector(
    ({ connection: { status } }) => status === 'disconnected' || status === 'error',
  );
  return {
    ...list,
    phase: isOffline && list.phase === 'loading' ? ('failed' as const) : list.phase,
    loadMore: () => {
      if (list.hasMore && list.phase === 'ready') load(list.rows);
    },
    // Back to loading first, so that the spinner replaces the failure note while the request runs.
    retry: () => {
      setList(START);
      load([]);
    },
  };
};
