import { EMPTY_CHAT, type ChatMessages } from '@/messages/chatMessages';
import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { sameEnds } from '@/platform/sameEnds';
import { selectMyUserId } from '@/session/selectors';
import { parseChatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import type { RootState } from '@/store/types';
import { isSameDaySeconds } from '@/ui/format/time';

import { showsAuthor } from '../authors';

export interface MessageItem {
  readonly msg: Message;
  /** The first message of its day. */
  readonly showDate: boolean;
  /** The first unread one. */
  readonly showUnread: boolean;
  /** The newest of consecutive messages of one author, beside which the author is shown. */
  readonly lastOfRun: boolean;
}

interface Source {
  chat: ChatMessages;
  /** The oldest first; a copy, since the store's frozen lists are slow to walk through. */
  ids: readonly number[];
  boundary: number | undefined;
  ownId: number | null;
}

const itemAt = (source: Source, ref: ChatRef, index: number): MessageItem => {
  const { chat, ids, boundary, ownId } = source;
  const messageAt = (place: number) => (place in ids ? chat.entities.get(ids[place]) : undefined);
  const msg = messageAt(index)!;
  const newer = messageAt(index + 1);
  return {
    msg,
    showDate: !isSameDaySeconds(messageAt(index - 1)?.date, msg.date),
    showUnread: msg.id === boundary,
    // Where nobody is shown, the next message of the same author changes nothing.
    lastOfRun: !showsAuthor(msg, ref, ownId) || newer?.from !== msg.from,
  };
};

const isSameItem = (a: MessageItem, b: MessageItem) =>
  a.msg === b.msg &&
  a.showDate === b.showDate &&
  a.showUnread === b.showUnread &&
  a.lastOfRun === b.lastOfRun;

/** Most changes are near the newest message, so the search begins there. */
const placesOf = (wanted: ReadonlySet<number | undefined>, ids: readonly number[]) => {
  const places: number[] = [];
  for (let i = ids.length - 1; i >= 0 && places.length < wanted.size; i--) {
    if (wanted.has(ids[i])) places.push(i);
  }
  return places;
};

/** Where the items may differ from those held: at new and changed messages, and beside them. */
const changedPlaces = (
  held: Source,
  next: Source,
  { start, end }: { start: number; end: number },
) => {
  const changed = new Set<number | undefined>(next.chat.entities.keysChangedIn(held.chat.entities));
  if (held.boundary !== next.boundary) changed.add(held.boundary).add(next.boundary);
  const places = new Set<number>();
  for (let i = start - 1; i <= next.ids.length - end; i++) places.add(i);
  for (const place of placesOf(changed, next.ids)) {
    places
      .add(place - 1)
      .add(place)
      .add(place + 1);
  }
  return [...places].filter((place) => place >= 0 && place < next.ids.length);
};

/**
 * Makes the selector of a chat's rows, the newest first. A long chat changes one message at a time, so only
 * the items of what changed are made anew; all others keep their identity and aren't drawn again.
 */
export const createMessageItems = (key: ChatKey) => {
  const ref = parseChatKey(key);
  let held: Source = { chat: EMPTY_CHAT, ids: [], boundary: undefined, ownId: null };
  let items: readonly MessageItem[] = [];

  return (state: RootState) => {
    const chat = selectLoadedChat(key)(state);
    const boundary = state.unread.boundary[key];
    if (chat === held.chat && boundary === held.boundary) return items;

    const ids = chat.ids === held.chat.ids ? held.ids : [...chat.ids];
    const next = { chat, ids, boundary, ownId: selectMyUserId(state) };
    const same = sameEnds(held.ids, ids);
    const fresh = new Array<MessageItem>(ids.length - same.start - same.end);
    const list = items.slice(0, same.end).concat(fresh, items.slice(items.length - same.start));
    let isChanged = list.length !== items.length;
    for (const place of changedPlaces(held, next, same)) {
      const index = ids.length - 1 - place;
      const item = itemAt(next, ref, place);
      if (list[index] && isSameItem(list[index], item)) continue;
      list[index] = item;
      isChanged = true;
    }
    if (isChanged) items = list;
    held = next;
    return items;
  };
};
