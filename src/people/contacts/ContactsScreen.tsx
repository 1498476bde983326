import { useCallback, useMemo, useState } from 'react';

import { VoicePlayerBar } from '@/conversation/bars/VoicePlayerBar';
import { useOpenFromTab } from '@/navigation/openFunctions';
import { useChatSelection } from '@/navigation/paneSelection';
import { useExpanded } from '@/ui/layout/breakpoint';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { JustOpened } from '@/ui/layout/JustOpened';
import { LoadingNote } from '@/ui/layout/LoadingNote';
import { Screen } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';

import { SearchField } from '../search/SearchField';
import type { User } from '../types';
import { ContactRow } from './ContactRow';
import { ContactsPermissionBanner } from './ContactsPermissionBanner';
import { SearchResults } from './SearchResults';
import { useContacts } from './useContacts';
import { useContactsQuestion } from './useContactsQuestion';
import { findPeople, NOBODY_FOUND } from '../search/requests';
import { dedupeGlobal, filterContacts, isSearchable } from '../search/rules';
import { useFound } from '../search/useFound';

/** The tab with everybody the user has written with; its search finds all others, too. */
export function ContactsScreen() {
  const [text, setText] = useState('');
  const query = text.trim();
  const expanded = useExpanded();
  const { selected } = useChatSelection();
  const openFromTab = useOpenFromTab();
  const { contacts, reload } = useContacts();
  const question = useContactsQuestion(reload);
  const { found, loading } = useFound(query, findPeople, NOBODY_FOUND);
  const matches = useMemo(() => filterContacts(contacts ?? [], query), [contacts, query]);
  // What was found for the last text stays for a while. A contact who no longer matches isn't a stranger then.
  const listed = (loading && contacts) || matches;
  const strangers = useMemo(() => dedupeGlobal(found.people, listed), [found.people, listed]);

  const open = useCallback(
    (userId: number) => {
      if (!expanded) setText('');
      openFromTab({ kind: 'chat', chatId: userId, chatType: 'user' });
    },
    [expanded, openFromTab],
  );
  const renderRow = useCallback(
    (contact: User) => <ContactRow contact={contact} onPress={open} />,
    [open],
  );

  return (
    <Screen edges={NO_EDGES} background="surface">
      {!(expanded && selected) && <VoicePlayerBar />}
      <SearchField
        value={text}
        onChangeText={setText}
        placeholder="Поиск по имени или @юзернейму"
      />
      {query ? (
        <SearchResults
          // Begins at the top with each text.
          key={query}
          contacts={matches}
          people={strangers}
          searching={loading}
          isAsked={isSearchable(query)}
          onOpen={open}
        />
      ) : (
        // The contacts move up to where the answer was pressed.
        <JustOpened opening={question.isAsking}>
          <RowList
            items={matches}
            keyOf={keyOf}
            renderRow={renderRow}
            // Above the list it would leave no room for it on a phone that lies on its side.
            header={<ContactsPermissionBanner {...question} />}
            empty={<NoContacts isLoading={!contacts} />}
            keyboardDismissMode="on-drag"
          />
        </JustOpened>
      )}
    </Screen>
  );
}

/** The tab bar keeps clear of the screen's edge. */
const NO_EDGES: never[] = [];

const keyOf = ({ id }: User) => String(id);

function NoContacts({ isLoading }: { isLoading: boolean }) {
  return isLoading ? (
    <LoadingNote />
  ) : (
    <EmptyNote
      icon="users"
      text="Контактов пока нет — они появляются, когда вы начинаете переписку"
    />
  );
}
