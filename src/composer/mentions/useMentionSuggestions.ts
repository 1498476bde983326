/*
 * Gathers what the suggestions are built from and keeps it current: a group's member ids, the
 * stored users and the hits of a handle search. The search waits for a pause in typing, and until
 * it is answered the list is built from members alone. A group whose members are not in the store
 * yet is loaded.
 */
import { useEffect, useMemo, useState } from 'react';

import { loadGroupUsers } from '@/people/groups/memberPages';
import { type HandleHit, searchHandles } from '@/people/handles/requests';
import type { ChatRef } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { RootState } from '@/store/types';

import { buildMentionSuggestions } from './suggestions';

const SEARCH_DELAY_MS = 250;
/**
 * One shared array, so that having no hits does not rebuild the selector below on each render.
 */
const NO_HITS: HandleHit[] = [];

/** Only a handle can be searched for. */
const searchTermOf = (query: string) => (/^[a-z]\w*$/i.test(query) ? query.toLowerCase() : '');

const useHandleSearch = (term: string) => {
  const dispatch = useAppDispatch();
  const [found, setFound] = useState({ term: '', hits: NO_HITS });

  useEffect(() => {
    if (!term) return;
    // Clearing the timer stops a search that has not begun; this flag drops the answer of one
    // under way.
    let isWanted = true;
    const timer = setTimeout(async () => {
      const hits = await dispatch(searchHandles(term));
      if (isWanted) setFound({ term, hits });
    }, SEARCH_DELAY_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [dispatch, term]);

  return found.term === term ? found.hits : NO_HITS;
};

/** The members of the group, and everybody else with such a handle. */
export const useMentionSuggestions = (query: string, chat?: ChatRef) => {
  const dispatch = useAppDispatch();
  const groupId = chat?.chatType === 'group' ? chat.chatId : null;
  const hits = useHandleSearch(searchTermOf(query));
  // As a boolean it stays the same through other updates of the chats, so the load is not
  // dispatched again while the members are still missing.
  const areMembersMissing = useAppSelector(
    ({ chats }) => groupId !== null && !chats.members[groupId],
  );
  useEffect(() => {
    if (groupId !== null && areMembersMissing) void dispatch(loadGroupUsers(groupId));
  }, [dispatch, groupId, areMembersMissing]);

  // Made anew when the group, the query or the hits change, since it closes over them. Members
  // whose user is not in the store are skipped.
  const select = useMemo(
    () =>
      createAppSelector(
        [
          ({ chats }: RootState) => (groupId === null ? undefined : chats.members[groupId]),
          ({ users }: RootState) => users.entities,
          ({ auth }: RootState) => auth.userId,
        ],
        (memberIds = [], users, selfId) =>
          buildMentionSuggestions({
            query,
            members: memberIds.flatMap((id) => users.get(id) ?? []),
            selfId,
            globalHits: hits.map((hit) => {
              // Ids of other kinds are not looked up, since among the users the number could
              // belong to somebody else.
              const user = hit.kind === 'user' ? users.get(hit.id) : undefined;
              return { hit, name: user?.name ?? null, avatar: user?.avatar ?? null };
            }),
          }),
      ),
    [groupId, hits, query],
  );
  return useAppSelector(select);
};
