import type { UserMap } from '@/people/mergeUsers';
import type { ChatType } from '@/store/chatKey';

/** Ends in one ellipsis character, not in three dots. */
export const TYPING_LABEL = 'печатает…';

const SAVED_CHAT_TITLE = 'Избранное';

/** How the user's chat with themself is shown, wherever it appears. */
export const SAVED_CHAT_PRESENTATION = {
  title: SAVED_CHAT_TITLE,
  avatar: null,
  saved: true,
} as const;

export interface PreviewAuthor {
  name: string;
  avatar: string | null;
}

export const firstName = (name: string | null | undefined) =>
  name?.trim().split(/\s+/)[0] || 'Пользователь';

/** Who wrote the last message of a group; null for a line of the system. */
export const groupPreviewAuthor = (
  authorId: number | null | undefined,
  ownId: number | null,
  users: UserMap,
): PreviewAuthor | null => {
  if (!authorId || authorId < 0) return null;
  const author = users.get(authorId);
  const name = authorId === ownId ? 'Вы' : firstName(author?.name);
  return { name, avatar: author?.avatar ?? null };
};

export const groupTypingLabel = (names: readonly string[]) => {
  const [first, second] = names;
  if (!names.length) return null;
  if (names.length === 1) return `${first} ${TYPING_LABEL}`;
  if (names.length === 2) return `${first} и ${second} печатают…`;
  return `${first} и ещё ${names.length - 1} печатают…`;
};

export const isSavedChat = (chatType: ChatType, chatId: number, ownId: number | null) =>
  chatType === 'user' && ownId !== null && chatId === ownId;

export const savedChatMatchesQuery = (text: string) => {
  const query = text.trim().toLowerCase();
  return query !== '' && SAVED_CHAT_TITLE.toLowerCase().startsWith(query);
};

/** The answer on screen may be to an earlier query, which still counts while the user types on. */
export const selfInPeopleResults = ({
  query,
  answeredQuery,
  selfInAnswer,
}: {
  query: string;
  answeredQuery: string;
  selfInAnswer: boolean;
}) => {
  if (!selfInAnswer) return false;
  if (answeredQuery === query) return true;
  if (!answeredQuery) return false;
  return query.startsWith(answeredQuery) || answeredQuery.startsWith(query);
};

export const shouldSurfaceSavedInSearch = (
  text: string,
  isListed: boolean,
  isAmongPeople: boolean,
) => !isListed && (isAmongPeople || savedChatMatchesQuery(text));
