/*
 * Retells pushed events and push notifications in the forms that a `Mood` calls for. `eventForm`
 * first lets `dataForm` reshape the data by event type, then has `retell` go through the records
 * inside the result. `pushForm` stands apart and only renames fields.
 */
import type { PushMessage } from '@/platform/push/pushMessaging.types';

import { chatListForm } from './chatList';
import { isEmpty, isRecord, retell, singlePinned, type Fields } from './fields';
import type { Mood } from './mood';
import type { ServerEvent } from '../live/connections';

const FORMS: Record<string, (mood: Mood, data: Fields) => unknown> = {
  message: (mood, data) => (mood.has('unnamed') ? { ...data, users: {} } : data),
  groupsAndContacts: chatListForm,
  chatUpdated: (mood, data) =>
    mood.has('older') ? { ...data, data: singlePinned(data.data as Fields) } : data,
  // What an edit leaves out stays; whatever isn't a list removes it.
  messageWasEdited: (mood, data) => {
    // An absent keyboard means no change, so only one that is present and empty may turn into
    // null.
    const isRemoved = 'inlineKeyboard' in data && isEmpty(data.inlineKeyboard);
    return mood.has('empty') && isRemoved ? { ...data, inlineKeyboard: null } : data;
  },
  callIncoming: (mood, data) => {
    const from = data.from as Fields;
    return mood.has('unnamed') ? { ...data, from: { ...from, name: null, avatar: null } } : data;
  },
};

const dataForm = (mood: Mood, { type, data }: ServerEvent): unknown => {
  // Older forms wrap the list in a record, under one of two names.
  if (type === 'groupUsers' && mood.has('older')) return mood.oneOf([{ users: data }, { data }]);
  // Copied first, because `reverse` would change the event's own list.
  if (type === 'readmark' && mood.has('unsorted')) return [...(data as number[])].reverse();
  return isRecord(data) && Object.hasOwn(FORMS, type) ? FORMS[type](mood, data) : data;
};

export const eventForm = (mood: Mood, event: ServerEvent): ServerEvent => {
  const data = retell(mood, event.type, dataForm(mood, event));
  // An event without data goes out as it came, without gaining a `data` key.
  return data === undefined ? event : { ...event, data };
};

/**
 * `messageType` becomes `message_type`.
 */
const snakeCase = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/** Those of calls have two kinds of names. */
export const pushForm = (mood: Mood, push: PushMessage): PushMessage => {
  const { messageType, ...facts } = push.data ?? {};
  // Pushes without a `messageType` keep their names in any mood.
  if (!messageType || !mood.has('older')) return push;
  const renamed = Object.entries(facts).map(([name, value]) => [snakeCase(name), value]);
  const type = snakeCase(String(messageType));
  return { ...push, data: { message_type: type, ...Object.fromEntries(renamed) } };
};
