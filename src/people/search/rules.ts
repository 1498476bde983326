import type { User, UserSearchHit } from '../types';

const MIN_LENGTH = 2;

export const normalizeQuery = (text: string) => text.trim().toLowerCase();

/** One letter would find nearly everybody. */
export const isSearchable = (text: string) => text.trim().length >= MIN_LENGTH;

/** How a search field's text is read: "@" begins a handle. */
export const isHandleQuery = (text: string) => text.trim().startsWith('@');

/** Whoever types the "@" twice means it once. */
const withoutAt = (text: string) => text.trim().replace(/^@+/, '');

/** Empty unless the text is a handle. */
export const handlePrefix = (text: string) => (isHandleQuery(text) ? withoutAt(text) : '');

/** Bots are found by their handle only, with or without the "@". */
export const botSearchPrefix = withoutAt;

const matcher = (text: string) => {
  const part = normalizeQuery(text);
  const prefix = normalizeQuery(handlePrefix(text));
  return (name: string | null | undefined, handle: string | null | undefined) =>
    isHandleQuery(text)
      ? !!handle && handle.toLowerCase().startsWith(prefix)
      : !!name?.toLowerCase().includes(part);
};

const matchingPeople = (people: readonly UserSearchHit[], query: string) => {
  if (!normalizeQuery(query) || normalizeQuery(query) === '@') return [];
  const matches = matcher(query);
  return people.filter(({ display_name, handle }) => matches(display_name, handle));
};

const withFactsOf = (person: UserSearchHit, found: UserSearchHit | undefined): UserSearchHit => {
  if (!found) return person;
  const { handle, joined_date } = found;
  return {
    ...person,
    handle: person.handle ?? handle,
    joined_date: person.joined_date ?? joined_date,
  };
};

/** The people whom the user writes with come first, as the user knows them. Nobody shows twice. */
export const mergeKnownFirst = (
  known: readonly UserSearchHit[],
  query: string,
  found: readonly UserSearchHit[],
): UserSearchHit[] => {
  const foundById = new Map(found.map((hit) => [hit.id, hit]));
  const people = matchingPeople(known, query).map((person) =>
    withFactsOf(person, foundById.get(person.id)),
  );
  for (const { id } of people) foundById.delete(id);
  return [...people, ...foundById.values()];
};

/** "@" alone leaves whoever has a handle. */
export const filterContacts = (contacts: User[], query: string) => {
  if (!normalizeQuery(query)) return contacts;
  const matches = matcher(query);
  return contacts.filter(({ name, handle }) => matches(name, handle));
};

/** By name; whoever has none comes last. */
export const sortContacts = (contacts: readonly User[]) => {
  const { compare } = new Intl.Collator('ru');
  return [...contacts].sort((a, b) =>
    a.name && b.name ? compare(a.name, b.name) : Number(!a.name) - Number(!b.name),
  );
};

export const dedupeGlobal = (
  found: readonly UserSearchHit[],
  contacts: readonly { id: number }[],
) => {
  const listed = new Set(contacts.map(({ id }) => id));
  return found.filter(({ id }) => !listed.has(id));
};
