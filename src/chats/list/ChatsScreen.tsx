/*
 * Holds the search text and shows either the chat list or the results for that text, never both.
 * Chats from either place are opened by the same function, which turns an id and a type into a
 * selection for the navigation. In the expanded layout the open chat is also marked in the list,
 * and the player bar gives way to it.
 */
import { type ReactNode, useCallback, useState } from 'react';

import { InviteOnboardingCard } from '@/chats/InviteOnboardingCard';
import { ChatSearchResults } from '@/chats/search/ChatSearchResults';
import { useOpenFromTab } from '@/navigation/openFunctions';
import { useChatSelection } from '@/navigation/paneSelection';
import { chatSelection } from '@/navigation/routes';
import type { PaneSelection } from '@/navigation/types';
import { SearchField } from '@/people/search/SearchField';
import { chatKey, type ChatType } from '@/store/chatKey';
import { useExpanded } from '@/ui/layout/breakpoint';
import { Screen } from '@/ui/layout/Screen';

import { ChatListView } from './ChatListView';
import { OfflineNotice } from './OfflineNotice';

interface ChatsScreenProps {
  /** Beside an open chat, the chat shows it. */
  playerBar?: ReactNode;
  /**
   * Called during a search too and told of it, so that the caller decides what remains of the row.
   */
  storiesRow?: (isHidden: boolean) => ReactNode;
}

/** The first tab: the chats, and in their place what a search finds. */
export function ChatsScreen({ playerBar, storiesRow }: ChatsScreenProps) {
  const [query, setQuery] = useState('');
  // Spaces alone are no search. The results still get the text as it was typed.
  const isSearching = query.trim() !== '';
  const expanded = useExpanded();
  const { selected } = useChatSelection();
  const openFromTab = useOpenFromTab();

  // `ChatListView` needs a handler that keeps its identity, or all its rows are drawn again with
  // each letter typed.
  const open = useCallback(
    (chatId: number, chatType: ChatType) => openFromTab(chatSelection({ chatId, chatType })),
    [openFromTab],
  );
  const openFound = (id: number, chatType: ChatType) => {
    open(id, chatType);
    // In the expanded layout the results stay beside the chat for the next choice. Otherwise the
    // search ends with the choice, and the list is back in its place.
    if (!expanded) setQuery('');
  };

  return (
    <Screen edges={NO_EDGES} background="surface">
      {!(expanded && selected) && playerBar}
      <InviteOnboardingCard hidden={isSearching} />
      {storiesRow?.(isSearching)}
      <SearchField
        value={query}
        onChangeText={setQuery}
        placeholder="Поиск чатов, каналов и людей"
      />
      {isSearching ? (
        <ChatSearchResults query={query} onSelect={openFound} />
      ) : (
        <ChatListView onSelect={open} selectedKey={expanded ? keyOfPane(selected) : null} />
      )}
      <OfflineNotice />
    </Screen>
  );
}

/** The tab bar keeps clear of the screen's edge. */
const NO_EDGES: never[] = [];

/**
 * Information about a bot marks the bot's own row. Any other kind of pane, or none, marks no row.
 */
const keyOfPane = (pane: PaneSelection | null) => {
  if (pane?.kind === 'chat') return chatKey(pane.chatId, pane.chatType);
  if (pane?.kind === 'channel') return chatKey(pane.channelId, 'channel');
  return pane?.kind === 'botInfo' ? chatKey(pane.botId, 'bot') : null;
};
