import { useCallback, useMemo } from 'react';

import { selectChatList } from '@/chats/selectors/chatList';
import { NoResults } from '@/people/search/NoResults';
import { isSearchable, normalizeQuery } from '@/people/search/rules';
import { selectMyUserId } from '@/session/selectors';
import type { ChatType } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { RowList } from '@/ui/list/RowList';

import { SearchResult, SectionHeader } from './SearchResult';
import { type Found, matchingChats, type SearchRow, searchRows } from './searchRows';
import { useServerSearch } from './useServerSearch';

interface ChatSearchResultsProps {
  /** As typed. */
  query: string;
  onSelect: (id: number, chatType: ChatType) => void;
}

const keyOf = (row: SearchRow) =>
  row.kind === 'header' ? row.title : `${row.kind}:${row.type}:${row.id}`;

/** Takes the place of the chat list while the user searches. */
export function ChatSearchResults({ query, onSelect }: ChatSearchResultsProps) {
  const { found, loading } = useServerSearch(query);
  const rows = useSearchRows(query, found);
  const renderRow = useCallback(
    (row: SearchRow) =>
      row.kind === 'header' ? (
        <SectionHeader title={row.title} />
      ) : (
        <SearchResult {...row} onSelect={onSelect} />
      ),
    [onSelect],
  );
  return (
    <RowList
      // Begins anew with each text: at the top, and with the few rows that show at first.
      key={normalizeQuery(query)}
      items={rows}
      keyOf={keyOf}
      renderRow={renderRow}
      empty={isSearchable(query) ? <NoResults loading={loading} /> : undefined}
      keyboardDismissMode="on-drag"
    />
  );
}

/** The matching among all chats is worked out only when the chats or the text change. */
const useSearchRows = (query: string, found: Found) => {
  const chats = useAppSelector(selectChatList);
  const ownId = useAppSelector(selectMyUserId);
  const users = useAppSelector((state) => state.users.entities);
  const bots = useAppSelector((state) => state.chats.bots);
  const matches = useMemo(() => matchingChats(chats, query), [chats, query]);
  return useMemo(
    () => searchRows({ query, matches, found, ownId, users, bots }),
    [query, matches, found, ownId, users, bots],
  );
};
