import { useMemo } from 'react';

import { selectChatList } from '@/chats/selectors/chatList';
import { createAppSelector } from '@/store/createAppSelector';
import { useAppSelector } from '@/store/hooks';
import { joinedYear } from '@/ui/format/time';

import type { UserSearchHit } from '../types';

/** In an order that no new message changes. */
const selectCompanionIds = createAppSelector([selectChatList], (rows) =>
  rows
    .filter(({ isGroup, isChannel }) => !isGroup && !isChannel)
    .map(({ chatId }) => chatId)
    .sort((a, b) => a - b),
);

const hintsOf = (companionIds: readonly number[]) => {
  const companions = new Set(companionIds);

  const statusOf = ({ id, joined_date }: UserSearchHit) => {
    if (companions.has(id)) return 'в ваших чатах';
    const year = joinedYear(joined_date);
    return year && `на Зелори с ${year}`;
  };

  return {
    /** The line under a person's name. */
    subtitle: (person: UserSearchHit) =>
      [person.handle && `@${person.handle}`, statusOf(person)].filter(Boolean).join(' · ') || null,
    /** Whoever the user has a chat with comes first. */
    sortKnownFirst: <Person extends { id: number }>(people: readonly Person[]): Person[] => {
      const isKnown = ({ id }: Person) => companions.has(id);
      return [...people.filter(isKnown), ...people.filter((person) => !isKnown(person))];
    },
  };
};

/** Tells strangers from people the user has a chat with. The functions change only with the chats. */
export const useContactHints = () => {
  const companionIds = useAppSelector(selectCompanionIds);
  return useMemo(() => hintsOf(companionIds), [companionIds]);
};
