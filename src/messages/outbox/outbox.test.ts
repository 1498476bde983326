// @vitest-environment jsdom
import { setTimeout as sleep } from 'node:timers/promises';

import { selectCanSend } from '@/chats/member/selectors';
import { chatsActions } from '@/chats/slice';
import { pauses } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { uploadsActions } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import { usersActions } from '@/people/slice';
import type { ChatKey } from '@/store/chatKey';
import { resetData } from '@/store/rootReducer';

import { signedIn } from '../../../test/signedIn';
import { loadHistory } from '../requests';
import type { Message } from '../types';
import { cancelPendingMedia } from './cancelPendingMedia';
import { forwardMessages } from './forwardMessages';
import { clearOutbox, flushOutbox, outbox, patience } from './outbox';
import type { buildMessagePayload } from './payload';
import { sendMessage, type SendOptions } from './sendMessage';

const [ANYA, MAX, NIKOLAI] = [1, 2, 4];
const KEY: ChatKey = `user:${MAX}`;

let client: Awaited<ReturnType<typeof signedIn>>;

beforeAll(async () => {
  patience.retryMs = 5;
  client = await signedIn(ANYA);
});
// One client and one server serve all tests. The server's messages and the values in `patience`
// are not reset here, so a test that shortens `triesMs` or `uploadsMs` has to put it back itself.
beforeEach(() => {
  clearOutbox();
  client.dispatch(resetData());
  client.server.faults.clear();
  client.server.received.length = 0;
});
afterAll(() => client.close());

const send = (text: string, options?: SendOptions, to = MAX) =>
  client.dispatch(sendMessage(to, 'user', text, options));
const shown = () => {
  const chat = client.state().messages.byChat.get(KEY);
  return (chat?.ids ?? []).map((id) => chat!.entities.get(id)!);
};
const marks = () =>
  shown().map(({ pending, failed }) => (pending ? 'pending' : failed ? 'failed' : 'sent'));
/**
 * Each attempt that reaches the server counts, refused ones too: a text that is refused three
 * times and then taken stands here four times.
 */
const requests = () =>
  client.sent('message').map(({ message }) => message as ReturnType<typeof buildMessagePayload>);
const texts = () => requests().map(({ text }) => text);
/**
 * An empty outbox doesn't mean that all went well: a refused message has left it as failed, and
 * one with an unclear answer has left it while its row is still pending.
 */
const settled = () => vi.waitFor(() => expect(outbox.size).toBe(0));
const asked = (count: number) => vi.waitFor(() => expect(requests()).toHaveLength(count));

/**
 * Puts items straight into the store, without a real upload. Their keys are "0", "1" and so on,
 * which `finishUploads` and the cancelling tests rely on.
 */
const stage = (count: number, status: UploadItem['status'] = 'queued') => {
  const items = Array.from({ length: count }, (_, i): UploadItem => {
    const url = `/media/photo/tent${i}-4x3.png`;
    return { clientKey: `${i}`, kind: 'image', localUri: `file:///${i}`, status, progress: 0, url };
  });
  client.dispatch(uploadsActions.addItems({ chatKey: KEY, items }));
};
const finishUploads = (count: number) => {
  for (let i = 0; i < count; i++) {
    const result = { chatKey: KEY, clientKey: `${i}`, url: `/media/photo/tent${i}-4x3.png` };
    client.dispatch(uploadsActions.setDone(result));
  }
  // The items are marked as done behind the back of the upload code, so the outbox has to be told
  // to look again.
  client.dispatch(flushOutbox());
};
const staged = () => client.state().uploads.byChat[KEY]?.length ?? 0;

test('messages of one chat go one at a time, other chats do not wait', async () => {
  client.server.faults.holdAnswers('message');
  // The 10,000 letters are cut into parts of 4096, 4096 and 1808. With "Потом" that makes four
  // rows in this chat, of which only the first is on its way while the answers are held.
  void send('а'.repeat(10_000), { replyTo: 5, noPreview: true, silent: true });
  void send('Потом');
  void send('Николаю', {}, NIKOLAI);
  await asked(2);
  // Another flush must not send the first message again while its answer is still out.
  client.dispatch(flushOutbox());
  expect(texts()).toEqual(['а'.repeat(4096), 'Николаю']);
  expect(marks()).toEqual(['pending', 'pending', 'pending', 'pending']);

  client.server.faults.releaseAnswers('message');
  await settled();
  const [first, , second, third, last] = requests();
  expect([second, third, last].map(({ text }) => text.length)).toEqual([4096, 1808, 5]);
  expect(first).toMatchObject({ to: MAX, replyTo: 5, noPreview: true, silent: true });
  // The exact match shows that the reply and `noPreview` belong to the first part alone, while
  // `silent` goes with the second as well.
  expect(second).toEqual({
    to: MAX,
    text: second.text,
    localId: expect.any(String),
    silent: true,
  });
  expect(marks()).toEqual(['sent', 'sent', 'sent', 'sent']);
});

test.each([
  ['whoever is blocked', { canSendMessages: false, errors: ['BLOCKED_BY_OPPONENT'] }, false],
  ['whoever met a passing fault', { canSendMessages: true, errors: [] }, true],
  ['whose status is kept secret', { status: false }, false],
  ['who may not even ask', { status: false, errors: ['FORBIDDEN'] }, false],
])('a refusal fails the rest of its send; then %s may write: %s', async (_, status, canSend) => {
  client.server.faults.refuseNext('message', ['INTERNAL']);
  client.server.faults.answerNext('getChatMemberStatus', status);
  // Two parts, of 4096 and 904 letters. The refusal of the first fails the second too, but "Потом"
  // is a send of its own and goes through.
  void send('а'.repeat(5000));
  void send('Потом');
  await settled();
  expect(marks()).toEqual(['failed', 'failed', 'sent']);
  // The refusal makes the client ask whether the user may still write. That answer comes apart
  // from the outbox, so an empty outbox is not enough to wait for.
  await vi.waitFor(() => expect(client.state().chatMember.byChat[KEY]).toBeDefined());
  expect(selectCanSend(KEY)(client.state())).toBe(canSend);
});

test('a refusal that allows another try holds the line and shows nothing', async () => {
  for (let i = 0; i < 3; i++) {
    client.server.faults.refuseNext('message', ['TOO_BUSY'], { retryable: true });
  }
  void send('Раз');
  void send('Два');
  await settled();
  expect(texts()).toEqual(['Раз', 'Раз', 'Раз', 'Раз', 'Два']);
  // All four attempts at "Раз" carry the same `localId`, by which they can be known as one
  // message; "Два" has the second one.
  expect(new Set(requests().map(({ localId }) => localId)).size).toBe(2);
  expect(marks()).toEqual(['sent', 'sent']);
  expect(client.state().chatMember.byChat[KEY]).toBeUndefined();
});

test('a comment larger than the server takes fails, and the next one goes', async () => {
  const posts = [...client.server.world.messages.values()];
  const post = posts.find(({ chat }) => chat.type === 'channel')!;
  const comment = (text: string) =>
    client.dispatch(sendMessage(post.id, 'external-resource', text, { noDraft: true }));
  // A comment is never cut, so it goes as one piece: 600,000 Cyrillic letters are 1.2 million
  // bytes in UTF-8. It fails without showing up among the requests.
  void comment('ы'.repeat(600_000));
  void comment('Коротко');
  await settled();
  const { entities, ids } = client.state().messages.byChat.get(`external-resource:${post.id}`)!;
  expect(ids.map((id) => !!entities.get(id)!.failed)).toEqual([true, false]);
  expect(texts()).toEqual(['Коротко']);
});

test('a message that never gets through holds up its own send only, and goes on trying', async () => {
  patience.triesMs = 20;
  const long = 'а'.repeat(5000);
  const emit = Messenger.emit.bind(Messenger);
  // Both parts of the long text begin with "а" and are turned away here, before they reach the
  // server, so `requests` doesn't count them. All else goes through the real `emit`, which was
  // bound before the spy took its place.
  const busy = vi.spyOn(Messenger, 'emit').mockImplementation(async (event, payload, ...rest) => {
    const { message } = payload as { message?: { text: string } };
    const isStuck = message?.text.startsWith('а');
    return isStuck ? { status: false, retryable: true } : emit(event, payload, ...rest);
  });
  void send(long);
  void send('Раз');
  void send('Два');
  await asked(2);
  // Nor does it come to a standstill with the next connection.
  client.dispatch(flushOutbox());
  void send('Три');
  await asked(3);
  busy.mockRestore();
  await settled();
  patience.triesMs = 60_000;
  expect(texts()).toEqual(['Раз', 'Два', 'Три', long.slice(0, 4096), long.slice(4096)]);
  // The rows follow the order of arrival: the long text was written first, but stands last once
  // the others have overtaken it.
  expect(shown().map(({ text }) => text)).toEqual(texts());
});

test('after an unclear answer the message waits for its copy, and the next one goes', async () => {
  // An empty answer neither refuses the message nor tells its id. It must not be sent again, so it
  // leaves the outbox and its row stays pending until a copy turns up.
  client.server.faults.answerNext('message', {});
  void send('Раз');
  void send('Два');
  await settled();
  expect(marks()).toEqual(['sent', 'pending']);
});

/** Into a chat that holds a "Привет": the server takes the text, and tells no id. */
const sendWithoutId = async (text: string) => {
  // Shortens the pauses between the rounds of `findCopy`, whose first round only waits and asks
  // the server nothing.
  pauses.firstMs = 5;
  client.server.say(MAX, { chatId: ANYA, chatType: 'user' }, 'Привет');
  await client.dispatch(loadHistory(MAX, 'user'));
  client.server.faults.answerNext('message', {});
  await send(text);
};

test.each([
  ['there', 'Раз'],
  ['there in other words', 'Раз.'],
  ['deleted', null],
])('without an id and a copy, the chat tells what became of a message: %s', async (_, taken) => {
  const { server } = client;
  await sendWithoutId('Раз');
  expect(marks().at(-1)).toBe('pending');
  // Plays the copy that the server made of the message. With `null` there is none, and the row has
  // to go, which leaves "Привет" as the last one.
  if (taken) server.say(ANYA, { chatId: MAX, chatType: 'user' }, taken);
  await vi.waitFor(() => expect(marks()).not.toContain('pending'));
  expect(shown().at(-1)?.text).toBe(taken ?? 'Привет');
});

test('a message that was deleted before anybody saw it does not come back once an equal one is known', async () => {
  const { server } = client;
  await sendWithoutId('Раз');
  server.faults.holdAnswers('message');
  void send('Раз');
  // The server's copy of the second "Раз" is taken for the first, as their texts are equal. The
  // first row therefore reads as sent, and the second still waits for its held answer.
  await vi.waitFor(() => expect(marks().slice(-2)).toEqual(['sent', 'pending']));
  // Nobody has a reason to look for the first one now.
  await sleep(50);
  // The answer gives the copy's id to the second message, so the first turns out to have none. In
  // the end a single "Раз" may be left after "Привет".
  server.faults.releaseAnswers('message');
  await settled();
  await vi.waitFor(() => expect(marks()).not.toContain('pending'));
  const [before, last] = shown().slice(-2);
  expect([before.text, last.text]).toEqual(['Привет', 'Раз']);
});

test('photos go ten at a time once they are uploaded, and the texts written after them follow', async () => {
  stage(12);
  void send('Дача');
  expect(shown().map(({ attachments }) => attachments?.length)).toEqual([10, 2]);
  await send('Как вам?');
  // With 11 uploads done the group of ten can go, but the group of two still lacks its last photo.
  // That one and the text behind it are the two left in the outbox.
  finishUploads(11);
  await vi.waitFor(() => expect(outbox.size).toBe(2));
  finishUploads(12);
  await settled();
  expect(requests().map(({ text, media }) => [text, media?.length])).toEqual([
    ['Дача', 10],
    ['', 2],
    ['Как вам?', undefined],
  ]);
  expect(shown().map(({ text }) => text)).toEqual(texts());
  expect(staged()).toBe(0);
});

test('an upload that goes on too long, or is never tried again, holds up its own send only', async () => {
  // The short wait has to be taken up by the send itself, as the value goes back to a minute right
  // after it, before "Не ждите" is written.
  patience.uploadsMs = 20;
  stage(1);
  const long = 'а'.repeat(5000);
  void send(long);
  patience.uploadsMs = 60_000;
  const failed = { chatKey: KEY, clientKey: '0', error: 'Не удалось загрузить' };
  client.dispatch(uploadsActions.setFailed(failed));
  void send('Не ждите');
  // At first the later text waits behind the photo. It goes when the 20 ms are over, and the long
  // text follows once its upload is done, in the store's rows as well.
  expect(texts()).toEqual([]);
  await asked(1);
  finishUploads(1);
  await settled();
  expect(texts()).toEqual(['Не ждите', long.slice(0, 4096), long.slice(4096)]);
  expect(shown().map(({ text }) => text)).toEqual(texts());
});

test.each([
  ['one of two photos', 2, '', [1]],
  ['the only photo of a text', 1, 'Дача', [0]],
  ['all that there was', 1, '', []],
])('a cancelled upload: %s', async (_, count, text, left) => {
  stage(count);
  void send(text);
  void send('Потом');
  client.dispatch(cancelPendingMedia(KEY, shown()[0].clientId!, '0'));
  // The closing 0 is the row of "Потом". When the cancelled photo was all there was, its whole row
  // is gone and only that 0 remains.
  const photos = shown().map(({ attachments }) => attachments?.length ?? 0);
  expect(photos).toEqual([...left, 0]);
  // This reports the cancelled photo as done too, which must not bring it back: of two photos one
  // is sent, of one none.
  finishUploads(count);
  await settled();
  expect(requests()).toHaveLength(photos.length);
  expect(requests().flatMap(({ media = [] }) => media)).toHaveLength(count - 1);
});

test('a shared post leaves the photos in the composer', async () => {
  stage(1, 'done');
  const attachment = { type: 'post', post: { id: 9, available: false } } as const;
  await send('', { post: { postId: 9, attachment } });
  expect(requests()).toEqual([{ to: MAX, text: '', localId: expect.any(String), postId: 9 }]);
  expect(shown()[0].attachments).toEqual([attachment]);
  expect(staged()).toBe(1);
});

test('a logout forgets what waits, and the answer that comes after it', async () => {
  client.server.faults.holdAnswers('message');
  void send('Раз');
  void send('Два');
  await asked(1);
  // At this point "Раз" is on its way and "Два" waits behind it. The temporary id is kept to
  // compare it with one given after the logout.
  const [{ id: oldId }] = shown();
  clearOutbox();
  client.dispatch(resetData());
  const empty = client.state();
  client.server.faults.releaseAnswers('message');
  // A full round trip on the same connection gives the released answer time to come in before the
  // state is compared.
  await Messenger.emit('message', { type: 'getDrafts' });
  client.dispatch(flushOutbox());
  // The very same object, not just an equal one: neither the late answer nor the flush changed
  // anything in the store.
  expect(client.state()).toBe(empty);

  void send('Три');
  // Temporary ids go on downwards across a logout, so a late answer for an old message can't meet
  // a new one with the same id.
  expect(shown()[0].id).toBeLessThan(oldId);
  await settled();
  expect(texts()).toEqual(['Раз', 'Три']);
});

test('a chat that is deleted takes its waiting messages along', async () => {
  client.server.faults.holdAnswers('message');
  void send('Максиму');
  void send('Николаю', {}, NIKOLAI);
  await asked(2);
  // With a key only that chat is forgotten; without one, as in `beforeEach`, all of them are.
  clearOutbox(KEY);
  expect([...outbox.values()].map((entry) => entry.chatKey)).toEqual([`user:${NIKOLAI}`]);
});

test('forwarding asks the server for the messages and shows them meanwhile', async () => {
  const photo = { type: 'image', url: 'https://media/1.jpg' } as const;
  const [first, second] = ['Раз', 'Два'].map((text) =>
    client.server.say(MAX, { chatId: ANYA, chatType: 'user' }, text),
  );
  const withPhoto: Message = { ...first, attachments: [photo] };
  // The unsent and the deleted message are passed over, so two of the four are forwarded, in the
  // order given.
  const messages = [{ ...first, id: -5 }, withPhoto, { ...first, deletedAt: 1 }, second];
  stage(1, 'done');
  client.server.faults.holdAnswers('message');
  void client.dispatch(forwardMessages(MAX, 'user', messages, { noDraft: true }));
  await asked(1);
  expect(requests()[0]).toMatchObject({ text: '', forward: [first.id, second.id] });
  expect(requests()[0].media).toBeUndefined();
  expect(staged()).toBe(1);
  const [quote, other] = shown()[0].attachments!;
  expect(quote).toMatchObject({ user: { id: MAX }, message: { text: 'Раз', media: [photo] } });
  expect(other).toMatchObject({ user: { id: MAX }, message: { text: 'Два' } });
});

test.each<[ChatKey, Partial<Message>, object]>([
  ['channel:70', {}, { user: { name: 'Новости' }, channel: { id: 70, title: 'Новости' } }],
  ['channel:71', {}, { user: {}, channel: { id: 71 } }],
  ['bot:90', { from: 90 }, { user: { name: 'Погода' }, bot: { id: 90, name: 'Погода' } }],
  ['bot:90', { from: ANYA }, { user: { id: ANYA, name: 'Аня' } }],
])('a message forwarded from %s %o names its origin', async (sourceKey, fields, origin) => {
  client.dispatch(
    chatsActions.hydrated({
      items: [{ id: 70, type: 'channel', order: 1 }],
      rooms: {},
      channels: { 70: { id: 70, title: 'Новости' } },
      bots: { 90: { name: 'Погода' } },
      previews: {},
    }),
  );
  client.dispatch(usersActions.upsertOne({ id: ANYA, name: 'Аня' }));
  const content = { text: 'Дождь', date: 100 };
  const message: Message = { id: 5, ...content, ...fields };
  void client.dispatch(forwardMessages(MAX, 'user', [message], { sourceKey }));
  // `toEqual` ignores keys that are undefined, so `user: {}` matches a channel whose title isn't
  // known, and the missing `media` of a plain text matches too.
  expect(shown()[0].attachments).toEqual([{ type: 'forward', message: content, ...origin }]);
  await settled();
});
