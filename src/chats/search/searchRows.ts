/*
 * Turns the user's matching chats and the server's answer into one flat list of rows with section
 * titles. `matchingChats` filters by title and is kept apart, so that its result can be reused
 * while the other sources change. `searchRows` puts these chats first, then adds those channels,
 * people and bots whose keys aren't among them. The answer may belong to an earlier text than the
 * typed one, which is why both texts are compared before the own chat is put on top.
 */
import type { ChannelHit } from '@/channels/requests';
import {
  SAVED_CHAT_PRESENTATION,
  selfInPeopleResults,
  shouldSurfaceSavedInSearch,
} from '@/chats/chatLabels';
import type { ById } from '@/chats/mergeTimeline';
import type { ChatListRow } from '@/chats/selectors/chatRow';
import type { Bot } from '@/chats/types';
import type { UserMap } from '@/people/mergeUsers';
import { normalizeQuery } from '@/people/search/rules';
import type { UserSearchHit } from '@/people/types';
import { chatKey, type ChatType } from '@/store/chatKey';

/** What the server found. */
export interface Found {
  /** What it was asked for, as typed. */
  query: string;
  people: UserSearchHit[];
  channels: ChannelHit[];
  bots: UserSearchHit[];
}

export interface ChatSearchItem {
  /** Only a `chat` is in the user's list already. */
  kind: 'chat' | 'channel' | 'person' | 'bot';
  /** Of the chat that a tap opens, like the type. */
  id: number;
  type: ChatType;
  title: string;
  avatar?: string | null;
  saved?: boolean;
  handle?: string | null;
}

export type SearchRow = ChatSearchItem | { kind: 'header'; title: string };

interface Sources {
  /** As typed. */
  query: string;
  /** The user's chats that match. */
  matches: readonly ChatListRow[];
  found: Found;
  ownId: number | null;
  users: UserMap;
  bots: ById<Bot>;
}

/**
 * A blank query has to give nothing by itself, because each title includes the empty string.
 */
export const matchingChats = (chats: readonly ChatListRow[], query: string) => {
  const part = normalizeQuery(query);
  return part ? chats.filter(({ title }) => title.toLowerCase().includes(part)) : [];
};

/**
 * The trim removes the space that is left when one of the two names is empty.
 */
const nameOf = ({ display_name, first_name, last_name }: UserSearchHit) =>
  display_name || `${first_name} ${last_name}`.trim();

const faceOf = ({ id, photo_small: avatar, handle }: UserSearchHit) => ({ id, avatar, handle });

const hasSavedOnTop = ({ query, matches, found, ownId }: Sources) => {
  // The own id in an answer counts only together with the text that was answered, as `found` can
  // lag behind `query`.
  const isAmongPeople = selfInPeopleResults({
    query: normalizeQuery(query),
    answeredQuery: normalizeQuery(found.query),
    selfInAnswer: found.people.some(({ id }) => id === ownId),
  });
  // Tells that the own chat is already in `matches`, so that it isn't put on top a second time.
  const isListed = matches.some(({ saved }) => saved);
  return shouldSurfaceSavedInSearch(query, isListed, isAmongPeople);
};

const chatItems = (sources: Sources): ChatSearchItem[] => {
  const { matches, found, ownId, users, bots } = sources;
  const people = new Map(found.people.map((hit) => [hit.id, hit]));
  // Bots and people have separate ids, so the type decides where to look. Groups, channels and the
  // own chat get no handle.
  const handleOf = ({ chatId, chatType, saved }: ChatListRow) => {
    if (chatType === 'bot') return bots[chatId]?.handle;
    if (chatType !== 'user' || saved) return null;
    // With `||` an empty handle in the store also gives way to the one from the answer.
    return users.get(chatId)?.handle || people.get(chatId)?.handle;
  };
  const items = matches.map((row): ChatSearchItem => {
    const { chatId: id, chatType: type, title, avatar, saved } = row;
    return { kind: 'chat', id, type, title, avatar, saved, handle: handleOf(row) };
  });
  // The row needs a real id to open, so without a known user nothing is put on top.
  return ownId !== null && hasSavedOnTop(sources)
    ? [{ kind: 'chat', id: ownId, type: 'user', ...SAVED_CHAT_PRESENTATION }, ...items]
    : items;
};

/** The results in titled sections. What is among the user's chats isn't repeated below them. */
export const searchRows = (sources: Sources): SearchRow[] => {
  const { matches, found, ownId } = sources;
  // Holds the keys of the matching chats, not of the whole chat list.
  const listed = new Set(matches.map(({ key }) => key));
  // The type is part of the key: a listed `user:1` doesn't hide channel 1.
  const isNew = (id: number, type: ChatType) => !listed.has(chatKey(id, type));

  // The rows follow the order in which these keys are written. A hit among people is checked as a
  // user and as a bot, so with `bot:4` listed person 4 is left out.
  const sections: Record<string, ChatSearchItem[]> = {
    Чаты: chatItems(sources),
    Каналы: found.channels
      .filter(({ id }) => isNew(id, 'channel'))
      .map(({ id, title, avatar }) => ({ kind: 'channel', id, type: 'channel', title, avatar })),
    Люди: found.people
      .filter(({ id }) => id !== ownId && isNew(id, 'user') && isNew(id, 'bot'))
      .map((hit) => ({ kind: 'person', type: 'user', title: nameOf(hit), ...faceOf(hit) })),
    Боты: found.bots
      .filter(({ id }) => isNew(id, 'bot'))
      .map((hit) => ({ kind: 'bot', type: 'bot', title: hit.display_name, ...faceOf(hit) })),
  };
  // A section without items loses its title too, so no results at all give an empty list.
  return Object.entries(sections).flatMap(([title, items]): SearchRow[] =>
    items.length ? [{ kind: 'header', title }, ...items] : [],
  );
};
