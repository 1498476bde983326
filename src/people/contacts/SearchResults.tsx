/*
 * Lists what a contact search has found as one flat list with up to two headed groups: the user's
 * own contacts first, then the people the server found. The props already hold the matches, so
 * nothing is searched or filtered here. Both groups become tagged rows, and the tag decides which
 * key a row gets and which component draws it. A tap on either kind of person ends in onOpen with
 * the user's id.
 */
import { useCallback, useMemo } from 'react';

import { SectionHeader } from '@/chats/search/SearchResult';
import { RowList } from '@/ui/list/RowList';

import { NoResults } from '../search/NoResults';
import { useContactHints } from '../search/useContactHints';
import { UserResultRow } from '../search/UserResultRow';
import type { User, UserSearchHit } from '../types';
import { ContactRow } from './ContactRow';

interface SearchResultsProps {
  contacts: readonly User[];
  /** Whom the server found beside them. */
  people: readonly UserSearchHit[];
  searching: boolean;
  /** The text is long enough for the server to be asked. */
  isAsked: boolean;
  onOpen: (userId: number) => void;
}

type Row =
  | { kind: 'header'; title: string }
  | { kind: 'contact'; contact: User }
  | { kind: 'person'; person: UserSearchHit };

/**
 * The prefix keeps somebody who is in both groups apart: user 5 gives contact:5 and person:5. A
 * header goes by its title, so no two groups may share one.
 */
const keyOf = (row: Row) => {
  if (row.kind === 'header') return row.title;
  return row.kind === 'contact' ? `contact:${row.contact.id}` : `person:${row.person.id}`;
};

/**
 * An empty group loses its header as well, so two empty groups make an empty list and not two lone
 * headings.
 */
const section = (title: string, rows: Row[]): Row[] =>
  rows.length ? [{ kind: 'header', title }, ...rows] : [];

/** Takes the place of the contacts while the user searches. */
export function SearchResults(props: SearchResultsProps) {
  const { contacts, people, searching, isAsked, onOpen } = props;
  const { subtitle } = useContactHints();
  const rows = useMemo(
    () => [
      ...section(
        'Контакты',
        contacts.map((contact) => ({ kind: 'contact', contact })),
      ),
      ...section(
        'Глобальный поиск',
        people.map((person) => ({ kind: 'person', person })),
      ),
    ],
    [contacts, people],
  );
  // Kept stable because renderRow depends on it.
  const openPerson = useCallback(({ id }: UserSearchHit) => onOpen(id), [onOpen]);
  const renderRow = useCallback(
    (row: Row) => {
      if (row.kind === 'header') return <SectionHeader title={row.title} />;
      if (row.kind === 'contact') return <ContactRow contact={row.contact} onPress={onOpen} />;
      const { person } = row;
      return <UserResultRow user={person} subtitle={subtitle(person)} onPress={openPerson} />;
    },
    [onOpen, openPerson, subtitle],
  );
  return (
    <RowList
      items={rows}
      keyOf={keyOf}
      renderRow={renderRow}
      empty={isAsked ? <NoResults loading={searching} /> : undefined}
      keyboardDismissMode="on-drag"
    />
  );
}
