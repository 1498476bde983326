/*
 * Feeds a long run of randomly damaged sample events to the message listeners and checks at
 * intervals that the state still fits what lists, rows and the cache need. One seeded generator
 * chooses the event, the place of the damage and the junk put there, so one more draw anywhere
 * changes all that follow. At the end a few sound events must still have their full effect, which
 * shows that the damage before them hasn't stopped the handling.
 */
import { selectChatList } from '@/chats/selectors/chatList';
import { Messenger } from '@/lib/messenger';
import type { Message } from '@/messages/types';
import type { RootState } from '@/store/types';
import { normalizeImageUri } from '@/ui/format/imageUri';

import { buildSnapshot } from './cache/snapshot';
import { attachSocketBridge } from './socketBridge';
import { filledStore, GROUP, NOW, placedCall, SAMPLES, VERA } from '../../test/sampleEvents';

let seed = 1;
/**
 * The product stays below 2^53, so the arithmetic is exact. From seed 1 the first draw makes the
 * seed 48271, and `random(4)` gives 3. With `below` at 0 the result is NaN, so `pick` gives
 * undefined for an empty list.
 */
const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
const pick = <T>(list: readonly T[]) => list[random(list.length)];

/** As texts, since only parsing gives a record a key of this name. */
const JUNK = [
  'null',
  'true',
  '""',
  '"текст"',
  '"5"',
  '-1',
  '0',
  '0.5',
  '1e300',
  '-1e300',
  '9007199254740993',
  '[]',
  '[[null]]',
  '{}',
  '{"id":"x"}',
  '{"__proto__":{"polluted":true}}',
  '{"constructor":{"prototype":{"polluted":true}}}',
];

/** Spoils one value somewhere in the record, or takes it away. */
const damage = (record: Record<string, unknown>) => {
  // A record without keys gets a new field instead.
  const name = pick(Object.keys(record)) ?? 'more';
  const value = record[name];
  // Goes deeper seven times out of eight; otherwise the whole nested value is replaced or removed,
  // like a plain one.
  if (value && typeof value === 'object' && Object.keys(value).length && random(8)) {
    damage(value as Record<string, unknown>);
  } else if (random(4)) {
    // Parsed anew each time, so that later damage can't change junk that an earlier event holds.
    record[name] = JSON.parse(pick(JUNK));
  } else {
    delete record[name];
  }
};

/** These two need no body, so that there is nothing to damage. */
const types = Object.keys(SAMPLES).filter((type) => !/^(entryDenied|phoneRequired)$/.test(type));

const hostileEvent = (id: number) => {
  const type = random(4) ? pick(types) : 'message';
  // A deep copy, because `damage` changes the record in place and the samples serve all rounds.
  const event = JSON.parse(JSON.stringify(SAMPLES[type].event));
  // Otherwise a sound message would soon cover up for a damaged one.
  if (type === 'message') event.data.message.id = id;
  // One or two faults: the count starts at 0 or 1 and the loop still runs at 0.
  for (let faults = random(2); faults >= 0; faults--) damage(event);
  // Put back last, since the damage may have hit the type itself, and then no handler would see
  // the rest. One in fifty gets a type that isn't among the samples, two of them names found on
  // every plain object.
  return { ...event, type: random(50) ? type : pick(['unheardOf', '__proto__', 'toString']) };
};

/**
 * Dates are in seconds. One like 1e300 is a finite number but beyond what `Date` can hold, so it
 * fails here.
 */
const isTime = (value: unknown) => !Number.isNaN(new Date(Number(value) * 1000).getTime());
const isText = (value: unknown) => typeof value === 'string';
const isRecords = (value: unknown) =>
  Array.isArray(value) && value.every((item) => item && typeof item === 'object');

const CHECKS: { [Field in keyof Message]?: (value: unknown) => boolean } = {
  id: Number.isFinite,
  date: isTime,
  // A sync asks for what follows it, so it must leave room for more.
  order: (value) => Number.isSafeInteger(Math.trunc(Number(value))),
  text: isText,
  entities: isRecords,
  mentions: isRecords,
  attachments: (value) =>
    isRecords(value) && (value as { type: unknown }[]).every(({ type }) => isText(type)),
  unread: (value) => ['number', 'boolean'].includes(typeof value),
  updatedAt: (value) => ['number', 'string'].includes(typeof value),
  pending: (value) => value === false,
};

const faultsOf = (message: Message) =>
  Object.entries(CHECKS).filter(([field, fits]) => {
    const value = message[field as keyof Message];
    // Only `id` and `date` have to be there; any other field may be absent, but if present it must
    // fit.
    return value === undefined ? field === 'id' || field === 'date' : !fits(value);
  });

/** What lists, rows and the cache make of the state must hold too. */
const expectSound = (state: RootState) => {
  const messages = state.messages.byChat.values().flatMap(({ entities }) => entities.values());
  expect(messages.filter((message) => faultsOf(message).length)).toEqual([]);
  for (const { title, preview, previewDate, avatar } of selectChatList(state)) {
    expect([typeof title, typeof preview, isTime(previewDate)]).toEqual(['string', 'string', true]);
    // The result doesn't matter, only that no avatar makes it throw.
    normalizeImageUri(avatar);
  }
  // Fails if the snapshot can't be turned into JSON or has no index.
  expect(JSON.parse(JSON.stringify(buildSnapshot(state, NOW)))).toMatchObject({ index: {} });
};

test('10,000 damaged events leave the client working and its state sound', async () => {
  const store = filledStore();
  store.dispatch(placedCall);
  attachSocketBridge(store);
  Messenger.token = 'token';
  const push = (type: string, fields: object) =>
    Messenger.listeners.get('message')?.forEach((take) => take({ ...fields, type }));

  for (let i = 1; i <= 10_000; i++) {
    const { type, ...fields } = hostileEvent(1000 + i);
    push(type, fields);
    // The state is checked after every 500th event, 20 times in all.
    if (i % 500) continue;
    // What events start goes on after them.
    await new Promise((resolve) => setTimeout(resolve));
    expectSound(store.getState());
  }
  // Without this the test would also pass if the client simply dropped whatever it received.
  expect(store.getState().messages.byChat.get(`group:${GROUP}`)?.ids.length).toBeGreaterThan(500);
  // A new object would inherit this field if junk had reached `Object.prototype`.
  expect(({} as Record<string, unknown>).polluted).toBeUndefined();

  const key = `user:${VERA}` as const;
  const chat = { chatId: VERA, chatType: 'user' };
  const message = { id: 900, from: VERA, date: NOW, text: 'Ты дома?', unread: 1 };
  push('typing', { ...chat, userId: VERA });
  expect(store.getState().typing.byChat[key]).toHaveProperty(`${VERA}`);
  // A message from the one who is typing must also end the typing.
  push('message', { data: { ...chat, message } });
  expect(store.getState().typing.byChat[key]).toBeUndefined();
  expect(store.getState().unread.byChat.get(key)).toContain(900);
  push('messageWasEdited', { data: { ...chat, messageId: 900, text: 'Дома?', updatedAt: NOW } });
  // Has to change both places that know of unread messages: the message itself and the chat's
  // list.
  push('readmark', { data: [900] });
  const { messages, unread } = store.getState();
  const held = messages.byChat.get(key)?.entities.get(900);
  expect(held).toMatchObject({ text: 'Дома?', unread: 0 });
  expect(unread.byChat.get(key) ?? []).not.toContain(900);
});
