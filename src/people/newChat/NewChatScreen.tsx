/*
 * Lets the user search for people and bots and opens a chat with the one that is pressed. The two
 * lists of the search are joined into one, so a single `RowList` can draw it all. A press goes
 * through `useOpenFound`, which notes a bot's handle and then leaves the modal for the chat.
 */
import { useRouter } from 'expo-router';
import { useCallback, useMemo } from 'react';
import { View } from 'react-native';

import { botSearchSubtitle } from '@/bots/labels';
import { SectionHeader } from '@/chats/search/SearchResult';
import { chatsActions } from '@/chats/slice';
import { chatSelection } from '@/navigation/routes';
import { useOpenFromModal } from '@/navigation/useOpenFromModal';
import { useAppDispatch } from '@/store/hooks';
import { NavRow } from '@/ui/cards';
import { Screen } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';
import { useFocusOnOpen } from '@/ui/useFocusOnOpen';

import { NoResults } from '../search/NoResults';
import { isSearchable } from '../search/rules';
import { SearchField } from '../search/SearchField';
import { useContactHints } from '../search/useContactHints';
import { UserResultRow } from '../search/UserResultRow';
import { useUserSearch } from '../search/useUserSearch';
import type { UserSearchHit } from '../types';

/**
 * The heading is a plain string among the hits, so comparing with it tells a heading from a hit
 * and narrows the type.
 */
const BOTS = 'Боты';
type Row = UserSearchHit | typeof BOTS;

/**
 * With the kind in the key, `user:5` and `bot:5` stay apart though the ids are equal.
 */
const keyOf = (row: Row) => (row === BOTS ? row : `${row.kind ?? 'user'}:${row.id}`);

/** Finds somebody to write to, and leads to new groups and channels. */
export function NewChatScreen() {
  const router = useRouter();
  const field = useFocusOnOpen();
  const { query, results, bots, loading, onChangeText } = useUserSearch({ includeBots: true });
  // Two people and one bot give four rows; without bots there is no heading.
  const rows = useMemo<Row[]>(
    () => (bots.length ? [...results, BOTS, ...bots] : results),
    [results, bots],
  );
  const { subtitle } = useContactHints();
  const open = useOpenFound();
  const renderRow = useCallback(
    (row: Row) =>
      row === BOTS ? (
        <SectionHeader title={BOTS} />
      ) : (
        <UserResultRow
          user={row}
          subtitle={row.kind === 'bot' ? botSearchSubtitle(row.handle) : subtitle(row)}
          onPress={open}
        />
      ),
    [subtitle, open],
  );
  // `NoResults` waits for a query that can be searched; before that an empty list shows just the
  // header.
  return (
    <Screen background="surface">
      <RowList
        items={rows}
        keyOf={keyOf}
        renderRow={renderRow}
        header={
          <View>
            <NavRow
              icon="users"
              label="Новая группа"
              onPress={() => router.navigate('/(app)/new-group')}
            />
            <NavRow
              icon="radio"
              label="Новый канал"
              divided
              onPress={() => router.navigate('/(app)/new-channel')}
            />
            <SearchField
              ref={field}
              value={query}
              onChangeText={onChangeText}
              placeholder="Поиск по имени или @юзернейму"
            />
          </View>
        }
        empty={isSearchable(query) ? <NoResults loading={loading} /> : undefined}
        keyboardDismissMode="on-drag"
      />
    </Screen>
  );
}

const useOpenFound = () => {
  const dispatch = useAppDispatch();
  const openFromModal = useOpenFromModal();
  return ({ id, kind, handle }: UserSearchHit) => {
    // A hit without a `kind` counts as a person, and nothing is noted for it. The handle is noted
    // first, so it is in the store before the chat opens.
    if (kind && handle) dispatch(chatsActions.rememberBot({ botId: id, handle }));
    openFromModal(chatSelection({ chatId: id, chatType: kind ?? 'user' }));
  };
};
