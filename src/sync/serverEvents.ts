/*
 * Takes what the server sends to the code that deals with it. The tables of all areas are merged
 * into one Map from event type to handler; if two tables named the same type, the later one would
 * win. Raw input passes parseServerEvent first, and handleServerEvent then calls the handler with
 * the event and the store.
 */
import { callEvents } from '@/calls/serverEvents';
import { channelEvents } from '@/channels/serverEvents';
import { memberEvents } from '@/chats/member/serverEvents';
import { chatEvents } from '@/chats/serverEvents';
import { typingEvents } from '@/chats/typing/serverEvents';
import { unreadEvents } from '@/chats/unread/serverEvents';
import { isRecord } from '@/lib/readers';
import { draftEvents } from '@/messages/drafts/serverEvents';
import { scheduledEvents } from '@/messages/scheduled/serverEvents';
import { messageEvents } from '@/messages/serverEvents';
import { groupEvents } from '@/people/groups/serverEvents';
import { peopleEvents } from '@/people/serverEvents';
import { sessionEvents } from '@/session/serverEvents';
import type { ServerEvent } from '@/store/onEvent';
import type { AppStore } from '@/store/types';

/** Types that nobody knows are ignored. */
const handlers = new Map(
  Object.entries({
    ...sessionEvents,
    ...messageEvents,
    ...draftEvents,
    ...scheduledEvents,
    ...chatEvents,
    ...unreadEvents,
    ...memberEvents,
    ...typingEvents,
    ...peopleEvents,
    ...groupEvents,
    ...channelEvents,
    ...callEvents,
  }),
);

/**
 * Only the type is checked: { type: 5 } gives null, but { type: 'start' } passes without a body. A
 * handler can't rely on the other fields.
 */
export const parseServerEvent = (raw: unknown): ServerEvent | null =>
  isRecord(raw) && typeof raw.type === 'string' ? (raw as ServerEvent) : null;

/**
 * The lookup is in a Map, so a type such as 'constructor' finds nothing; a plain object would
 * return the function it inherits.
 */
export const handleServerEvent = (store: AppStore, event: ServerEvent) =>
  handlers.get(event.type)?.(event, store);
