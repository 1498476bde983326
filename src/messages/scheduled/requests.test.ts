// @vitest-environment jsdom
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { Unheard } from '@/lib/requestsUnderWay';
import { selectChatUploads } from '@/media/uploads/selectors';
import { uploadsActions } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import type { ChatRef } from '@/store/chatKey';
import { forgetMakings } from '@/store/making';
import { createStore } from '@/store/store';

import {
  cancelScheduledMessage,
  loadScheduledMessages,
  scheduledSeen,
  scheduleMessage,
  updateScheduledMessage,
} from './requests';
import { scheduledActions } from './slice';
import { startServer, type LocalServer } from '../../../server/start';

const CHAT: ChatRef = { chatId: 2, chatType: 'user' };
const KEY = 'user:2';
/**
 * In seconds, and an hour ahead, so that nothing falls due during the tests.
 */
const LATER = Math.floor(Date.now() / 1000) + 3600;

let server: LocalServer;
let store = createStore();

beforeAll(async () => {
  server = await startServer({ quiet: true });
  Object.assign(config, { socketUrl: server.url });
  await Messenger.authenticated(server.tokenFor(1));
});
// The server and the login are shared, so each test has to begin without the requests and
// scheduled messages of the one before. forgetMakings takes no store: what it clears would outlive
// the new one.
beforeEach(() => {
  store = createStore();
  forgetMakings();
  server.received.length = 0;
  for (const { id } of server.world.scheduled.of(1)) server.world.scheduled.remove(id);
});
afterAll(async () => {
  Messenger.logout();
  await server.close();
  expect(server.complaints).toEqual([]);
});

const photo = (clientKey: string, fields: Partial<UploadItem> = {}): UploadItem => ({
  clientKey,
  kind: 'image',
  localUri: `file:///${clientKey}`,
  status: 'done',
  progress: 1,
  url: `/media/photo/tent-${clientKey}-4x3.png`,
  ...fields,
});
const stage = (...items: UploadItem[]) =>
  store.dispatch(uploadsActions.addItems({ chatKey: KEY, items }));
const staged = () => store.getState().uploads.byChat[KEY]?.map(({ clientKey }) => clientKey);

const scheduled = () => Object.values(store.getState().scheduled.items);
const schedule = (fields: Partial<Parameters<typeof scheduleMessage>[0]> = {}) =>
  store.dispatch(scheduleMessage({ ...CHAT, scheduleDate: LATER, text: 'Позже', ...fields }));

interface Sent {
  text: string;
  media?: object[];
  replyTo?: number;
}
const sent = () =>
  server.received
    .filter(({ type }) => type === 'message')
    .map(({ payload }) => (payload as { message: Sent }).message);

test('a message is scheduled, changed and cancelled, and each time the server agrees', async () => {
  const result = await schedule({ text: ' Позже ', silent: true });
  const [item] = scheduled();
  expect(result).toEqual({ ok: true, scheduledId: item.id });
  expect(item).toMatchObject({ ...CHAT, scheduleDate: LATER, text: 'Позже', silent: true });
  // Asks for the server's own list, so the next line compares what the client assumed with what
  // was stored.
  await store.dispatch(loadScheduledMessages(CHAT));
  expect(scheduled()).toEqual([{ ...item, createdAt: expect.any(Number) }]);

  const change = { text: 'Ещё позже', scheduleDate: LATER + 60 };
  await store.dispatch(updateScheduledMessage(item.id, change));
  expect(scheduled()).toMatchObject([change]);
  const refused = await store.dispatch(updateScheduledMessage(item.id, { scheduleDate: 5 }));
  expect(refused).toEqual({ ok: false, error: 'SCHEDULE_DATE_PAST' });
  expect(scheduled()).toMatchObject([change]);

  await store.dispatch(cancelScheduledMessage(item.id));
  expect(scheduled()).toEqual([]);
  await store.dispatch(loadScheduledMessages());
  expect(scheduled()).toEqual([]);
});

// Ten photos go with one message, so 12 make two. The text begins with the first, and its rest
// follows the photos: 9000 letters are 4096 + 4096 + 808. The reply and the preview setting go
// with one of the four messages, and the result names the first id.
test('a long text with many photos takes several messages', async () => {
  stage(...Array.from({ length: 12 }, (_, i) => photo(`p${i}`)));
  const result = await schedule({
    text: 'а'.repeat(9000),
    mediaKey: KEY,
    replyTo: server.say(2, { chatId: 1, chatType: 'user' }, 'Когда?').id,
    noPreview: true,
  });
  expect(sent().map(({ text, media = [] }) => [text.length, media.length])).toEqual([
    [4096, 10],
    [0, 2],
    [4096, 0],
    [808, 0],
  ]);
  expect(sent().filter((message) => 'replyTo' in message || 'noPreview' in message)).toHaveLength(
    1,
  );
  expect(scheduled()).toHaveLength(4);
  expect(result).toMatchObject({ scheduledId: scheduled()[0].id });
  expect(staged()).toBeUndefined();
});

// The first part is accepted as 900 and the second refused, so ten photos are gone and p10 and p11
// stay. `taken` counts the letters that went with the first part: all 4 of 'Дача', or 4000 of the
// long text, which is cut at its line break instead of at 4096.
test.each([
  ['short', 'Дача', 4],
  ['long', `${'а'.repeat(4000)}\n${'а'.repeat(4000)}`, 4000],
])('when the server refuses a part, what it has not taken stays: %s', async (_, text, taken) => {
  stage(...Array.from({ length: 12 }, (_, i) => photo(`p${i}`)));
  const accepted = { status: true, scheduled: true, scheduledId: 900 };
  server.faults.answerNext('message', accepted);
  server.faults.refuseNext('message', ['SCHEDULE_LIMIT_REACHED']);
  const result = await schedule({ text, mediaKey: KEY });
  expect(result).toEqual({ ok: false, error: 'SCHEDULE_LIMIT_REACHED', taken });
  expect(scheduled()).toMatchObject([{ id: 900, scheduleDate: LATER }]);
  expect(staged()).toEqual(['p10', 'p11']);
});

// While the answer is awaited, `a` and `b` are missing from selectChatUploads, so another send
// can't pick them up; `later` was added after the call and is free. Acceptance removes the two, a
// refusal frees them again.
test.each([
  ['accepted', undefined, ['later']],
  ['refused', 'SCHEDULE_LIMIT_REACHED', ['a', 'b', 'later']],
])('nobody else sends photos that wait for their answer: %s', async (_, error, left) => {
  stage(photo('a'), photo('b'));
  if (error) server.faults.refuseNext('message', [error]);
  const scheduling = schedule({ mediaKey: KEY });
  stage(photo('later'));
  const free = () => selectChatUploads(KEY)(store.getState()).map(({ clientKey }) => clientKey);
  expect(free()).toEqual(['later']);
  expect((await scheduling).ok).toBe(!error);
  expect(free()).toEqual(left);
  expect(staged()).toEqual(left);
});

test('nothing goes out while an upload runs, or without anything to send', async () => {
  expect(await schedule({ text: ' ' })).toEqual({ ok: false, error: 'SCHEDULE_DATE_INVALID' });
  stage(photo('a'), photo('b', { status: 'uploading' }));
  expect(await schedule({ mediaKey: KEY })).toEqual({ ok: false, error: 'MEDIA_PENDING' });
  expect(sent()).toEqual([]);
});

// Success takes a status and the scheduled mark together. The first reply lacks the mark and the
// second the status, so both fail with SCHEDULE_FAILED, while a refusal keeps the server's own
// code.
test.each([
  ['sent at once', { status: true, id: 5, order: 5 }, 'SCHEDULE_FAILED'],
  ['unclear', { scheduled: true, scheduledId: 5 }, 'SCHEDULE_FAILED'],
  ['refused', { status: false, errors: ['SCHEDULE_DISABLED'] }, 'SCHEDULE_DISABLED'],
])('a message that was %s is not scheduled', async (_, reply, error) => {
  server.faults.answerNext('message', reply);
  expect(await schedule()).toMatchObject({ ok: false, error });
  expect(scheduled()).toEqual([]);
});

test.each([
  ['has it', true],
  ['never got it', false],
])('when the answer is lost, the list tells that the server %s', async (_, isThere) => {
  await store.dispatch(loadScheduledMessages());
  Messenger.socket!.io.reconnectionDelay(1);
  server.faults.holdAnswers('message');
  // The prepared empty answer is used in place of handling the message, so it never gets
  // scheduled. In the other case the server schedules it and just the answer is held back.
  if (!isThere) server.faults.answerNext('message', {});
  // The first request for the list fails too, so a single try isn't enough to learn what became of
  // the message.
  server.faults.refuseNext('getScheduledMessages', ['BUSY']);
  const result = schedule();
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  // It sends at full minutes alone.
  for (const item of server.world.scheduled.of(1)) item.scheduleDate -= 30;
  // Breaks the connection with the answer still held, so the client has to reconnect, with a delay
  // of 1 ms here, and look in the list.
  server.faults.cut();
  expect(await result).toMatchObject({ ok: isThere });
  expect(scheduled()).toHaveLength(isThere ? 1 : 0);
  server.faults.clear();
});

test.each([
  ['the same text for another chat', 'Позже', 3, 'meanwhile'],
  ['the same text that another device had scheduled', 'Позже', 2, 'before'],
  ['photos that another device had scheduled', '', 2, 'before'],
  ['photos of which nobody knows since when they are there', '', 2, 'unlisted'],
])('what the server never got is not taken for %s', async (_, text, chatId, moment) => {
  await store.dispatch(loadScheduledMessages());
  const scheduleOther = () => {
    const message = { to: chatId, text, localId: 'other' };
    // The other message is due at the same time, and its createdAt lies 59 minutes ahead. It is
    // thus younger than the attempt, and its age alone can't rule it out.
    const facts = { ...CHAT, chatId, from: 1, scheduleDate: LATER, createdAt: LATER - 60 };
    server.world.scheduled.add({ ...facts, message });
  };
  if (moment !== 'meanwhile') scheduleOther();
  for (let i = 0; i < 2 && moment === 'unlisted'; i++) {
    server.faults.refuseNext('getScheduledMessages', ['BUSY']);
  }
  stage(photo('a'));
  const emit = Messenger.emit.bind(Messenger);
  // Requests of type `message` never leave the client, the others pass. The server therefore holds
  // nothing but the other device's message, and taking that for one's own would lose the photo.
  const lost = vi.spyOn(Messenger, 'emit').mockImplementation(async (event, payload, ...rest) => {
    if ((payload as { type: string }).type !== 'message') return emit(event, payload, ...rest);
    if (moment === 'meanwhile') scheduleOther();
    throw new Unheard('operation has timed out');
  });
  expect(await schedule({ text, mediaKey: KEY })).toMatchObject({ ok: false });
  expect(staged()).toEqual(['a']);
  lost.mockRestore();
  expect(await schedule({ text, mediaKey: KEY })).toMatchObject({ ok: true });
  expect(server.world.scheduled.of(1)).toHaveLength(2);
});

// The server takes the message, but both the answer and the list that would tell of it fail.
// Scheduling again then replaces the first one, which leaves just LATER + 60. Once the user has
// seen the first in the list, the second counts as another message, and both stay.
test.each([
  ['once', false, [LATER + 60]],
  ['twice, if its user has seen the first', true, [LATER, LATER + 60]],
])('what is scheduled again, since nobody answered, is there %s', async (_, isSeen, times) => {
  const emit = Messenger.emit.bind(Messenger);
  const silence = vi.spyOn(Messenger, 'emit').mockImplementation(async (event, payload) => {
    const answer = await emit(event, payload);
    if ((payload as { type: string }).type !== 'message') return answer;
    server.faults.refuseNext('getScheduledMessages', ['FORBIDDEN']);
    throw new Unheard('operation has timed out');
  });
  expect(await schedule()).toMatchObject({ ok: false });
  silence.mockRestore();
  await store.dispatch(loadScheduledMessages());
  if (isSeen) scheduledSeen(scheduled());
  expect(await schedule({ scheduleDate: LATER + 60 })).toMatchObject({ ok: true });
  const dates = server.world.scheduled.of(1).map(({ scheduleDate }) => scheduleDate);
  expect(dates).toEqual(times);
  expect(scheduled().map(({ scheduleDate }) => scheduleDate)).toEqual(times);
});

test('late answers bring nothing back and take nothing away', async () => {
  const emit = Messenger.emit.bind(Messenger);
  let scheduling: Promise<unknown> | undefined;
  // The server makes its list before the message is scheduled, but the client gets it afterwards.
  // The new item is missing there and still has to stay in the store.
  vi.spyOn(Messenger, 'emit').mockImplementationOnce(async (...question) => {
    const answer = await emit(...question);
    await scheduling;
    return answer;
  });
  const list = store.dispatch(loadScheduledMessages());
  scheduling = schedule();
  await list;
  const [{ id }] = scheduled();

  server.faults.holdAnswers('editScheduledMessage');
  const change = store.dispatch(updateScheduledMessage(id, { text: 'Раньше' }));
  await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe('editScheduledMessage'));
  // The message goes out and leaves the store while the answer to its edit is held. That answer
  // still reports success, but it must not put the item back.
  server.sendScheduled();
  store.dispatch(scheduledActions.removed(id));
  server.faults.releaseAnswers('editScheduledMessage');
  expect(await change).toMatchObject({ ok: true });
  expect(scheduled()).toEqual([]);
});

test('a list counts unless it is refused, and only with what makes sense', async () => {
  const item = { id: 1, ...CHAT, scheduleDate: LATER, text: null };
  // The record whose id is a string and the null are left out; a null text is fine.
  server.faults.answerNext('getScheduledMessages', { items: [item, { ...item, id: '2' }, null] });
  await store.dispatch(loadScheduledMessages());
  expect(scheduled()).toEqual([item]);
  // Neither reply counts as an empty list: the first is a refusal in spite of its items, the
  // second has none.
  for (const reply of [{ status: false, items: [] }, { status: true }]) {
    server.faults.answerNext('getScheduledMessages', reply);
    await store.dispatch(loadScheduledMessages());
  }
  expect(scheduled()).toEqual([item]);

  // The server never had item 1. Its answer is reported as a failure, and the item leaves the
  // store all the same.
  const gone = { ok: false, error: 'SCHEDULE_NOT_FOUND' };
  expect(await store.dispatch(cancelScheduledMessage(1))).toEqual(gone);
  expect(scheduled()).toEqual([]);
});
