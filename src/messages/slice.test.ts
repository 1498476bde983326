/*
 * Runs the reducer on lists of actions and checks the rows that come out. `after` folds the steps
 * from the initial state, and `shown` reads a chat back in its order. An own message starts under
 * a negative id, and then its copy from the server, the answer to its sending and its resolved
 * media may come in any order; many tests therefore play the same steps in several or all orders
 * and expect one result. `clientId` is what shows that a row is still the same one.
 */
import type { ChatKey } from '@/store/chatKey';

import { messagesActions as actions, messagesReducer, type MessagesState } from './slice';
import type { Attachment, Message } from './types';

const CHAT: ChatKey = 'user:7';
const OTHER: ChatKey = 'group:3';
/** A real time: times ten million, it is beyond what a number holds exactly. */
const NOW = 1_760_000_000;

type Action = Parameters<typeof messagesReducer>[1];

/**
 * No reducer knows the type `start`, so the inner call gives the plain initial state. `reduce`
 * also passes an index and the array, which the reducer ignores.
 */
const after = (...steps: Action[]) =>
  steps.reduce(messagesReducer, messagesReducer(undefined, { type: 'start' }));

/**
 * Each look at a chat also checks the invariant that `ids` and `entities` hold the same messages.
 * The ids are copied first, because `sort` works in place and the order in the state is what the
 * tests are about. A chat that isn't there reads as empty.
 */
const shown = (state: MessagesState, chatKey: ChatKey = CHAT) => {
  const chat = state.byChat.get(chatKey);
  expect([...(chat?.ids ?? [])].sort()).toEqual((chat?.entities.keys() ?? []).sort());
  return (chat?.ids ?? []).map((id) => chat!.entities.get(id)!);
};
const ids = (state: MessagesState, chatKey: ChatKey = CHAT) =>
  shown(state, chatKey).map(({ id }) => id);

/**
 * From the other user, with a date that grows with the id, so that by default time and id give the
 * same order.
 */
const message = (id: number, fields: Partial<Message> = {}): Message => ({
  id,
  from: 7,
  date: NOW + id,
  text: `text ${id}`,
  ...fields,
});
/**
 * An own message on its way. The date is `NOW` whatever the id, so several of them share one
 * second. The sign goes into the client id: -1 gets `client-1`.
 */
const pending = (id: number, fields: Partial<Message> = {}) =>
  message(id, { from: 1, date: NOW, pending: true, clientId: `client${id}`, ...fields });

const received = (fields: Message, chatKey: ChatKey = CHAT) =>
  actions.received({ chatKey, message: fields });
const history = (messages: Message[]) =>
  actions.historyLoaded({ chatKey: CHAT, messages, hasMore: true });
const added = (fields: Message) => actions.optimisticAdd({ chatKey: CHAT, message: fields });
const synced = (...messages: Message[]) => actions.syncMerged({ chatKey: CHAT, messages });
/**
 * The default `order` is the date that `message(id)` has, so the answer and the copy name the same
 * place: `acked(-1, 50)` says `NOW + 50`.
 */
const acked = (tempId: number, id: number, order = NOW + id) =>
  actions.sentAck({ chatKey: CHAT, tempId, clientId: `client${tempId}`, id, order });

/** The same steps in every order. */
const orders = (steps: Action[]): Action[][] =>
  steps.length < 2
    ? [steps]
    : steps.flatMap((step, i) =>
        orders(steps.filter((_, j) => j !== i)).map((rest) => [step, ...rest]),
      );

const localPhoto: Attachment = { type: 'image', url: 'file:///photo.jpg' };
const sentPhoto: Attachment = { type: 'image', url: 'https://media/photo.jpg' };

describe('an own message', () => {
  const sent = pending(-1, { text: 'a & b', attachments: [localPhoto] });
  // The server has escaped the text and put the photo at another address, so comparing either as
  // it stands would not find the own message.
  const copy = message(50, {
    from: 1,
    text: 'a &amp; b',
    attachments: [sentPhoto],
    unread: 1,
  });

  // The last row has no answer at all: the copy alone must be enough to give the row its server id
  // and keep its `clientId`.
  test.each([
    ['copy, answer', [received(copy), acked(-1, 50)]],
    ['answer, copy', [acked(-1, 50), received(copy)]],
    ['copy after a reconnection, answer', [synced(copy), acked(-1, 50)]],
    ['copy in a page, answer', [history([message(20), copy]), acked(-1, 50)]],
    ['only the copy', [synced(copy)]],
  ])('keeps its row and gets the place and the photo that others see: %s', (_, steps) => {
    // The device's clock is ten minutes ahead. If this date stayed, the message would come after
    // 60, whose date is `NOW + 60`; with the server's it stands between 20 and 60.
    const clockAhead = { ...sent, date: NOW + 600 };
    const state = after(added(clockAhead), received(message(20)), ...steps, received(message(60)));
    const [earlier, own, later] = shown(state);
    expect([earlier.id, later.id]).toEqual([20, 60]);
    expect(own).toMatchObject({ id: 50, clientId: 'client-1', date: copy.date, unread: 1 });
    expect(own.attachments).toEqual([sentPhoto]);
    expect(own.pending || own.failed).toBeFalsy();
  });

  test('is known by its copy, to which the server may add what nobody knows', () => {
    // A type outside `Attachment`, hence the cast. The own message has no attachments, and this
    // extra one must not keep the two apart.
    const more = [{ type: 'webpage' }] as unknown as Attachment[];
    const text = pending(-1, { text: 'a' });
    const echo = message(50, { from: 1, text: 'a', attachments: more });
    expect(shown(after(added(text), received(echo))).map(({ clientId }) => clientId)).toEqual([
      'client-1',
    ]);
  });

  test('counts as unread when only the answer comes', () => {
    // The answer carries only ids and the order, so the unread mark has to be set without a copy,
    // and the local photo stays until there is another.
    const state = after(added(sent), acked(-1, 50));
    expect(shown(state)).toMatchObject([{ id: 50, unread: 1, attachments: [localPhoto] }]);
  });

  test('gives its row back when another device has sent the same', () => {
    // The same text, photo and date as the copy. As it comes first, the own row can be taken for
    // it, until the answer says that `client-1` is 50; then 49 must stand as a message of its own,
    // without a `clientId`.
    const twin = { ...copy, id: 49 };
    // Equal in content too, but still waiting for its turn. Neither copy may end up in its row.
    const waiting = { ...sent, id: -2, clientId: 'client-2', waitsFor: 'turn' } as const;
    const steps = [received(twin), received(copy), acked(-1, 50)];
    const rows = shown(after(added(sent), added(waiting), ...steps));
    expect(rows.map(({ id, clientId }) => [id, clientId])).toEqual([
      [49, undefined],
      [50, 'client-1'],
      [-2, 'client-2'],
    ]);
  });

  test('finds its copy among equal ones, also when it never learns its id and the later copy comes first', () => {
    const twice = [added(sent), added({ ...sent, id: -2, clientId: 'client-2' })];
    const [first, second] = [synced(copy), received({ ...copy, id: 51 })];
    // Only the second message is answered. The first has to get 50 from what is left over, in each
    // of the six orders.
    const answer = acked(-2, 51);
    for (const steps of orders([first, second, answer])) {
      const rows = shown(after(...twice, ...steps));
      expect(rows.map(({ id, clientId }) => [id, clientId])).toEqual([
        [50, 'client-1'],
        [51, 'client-2'],
      ]);
    }
  });

  // Each row gives changes to the own message, changes to the copy and the ids expected. A single
  // 50 means that the copy took over the own row, two ids that it was listed beside it. With two,
  // a message that is being sent stands after the copy, while one that failed or waits for uploads
  // keeps its place before it.
  test.each([
    ['a photo without text', { text: '' }, { text: '' }, [50]],
    ['a copy that lacks its text', { text: '' }, { text: undefined }, [50, -1]],
    [
      'a copy whose photo is not ready',
      {},
      { attachments: undefined, media: [{ type: 'image' }] },
      [50],
    ],
    ['a copy that names no media yet', {}, { attachments: undefined }, [50]],
    ['a text for which there is a photo', { attachments: undefined }, {}, [50, -1]],
    ['a failed message', { failed: true, pending: false }, {}, [-1, 50]],
    ['a message that waits for its uploads', { waitsFor: 'uploads' }, {}, [-1, 50]],
    ['an older message', { follows: 50 }, {}, [50, -1]],
    ['another text', { text: 'a' }, {}, [50, -1]],
  ] as [string, Partial<Message>, Partial<Message>, number[]][])(
    'is recognised by what it says: %s',
    (_, own, server, expected) => {
      // A field that is `undefined` in the table still overwrites the one before it, which is how
      // a row takes a text or the attachments away.
      expect(ids(after(added({ ...sent, ...own }), received({ ...copy, ...server })))).toEqual(
        expected,
      );
    },
  );

  test('is not listed twice when its copy was not recognised', () => {
    // The text `a` doesn't match, so the page lists 50 beside -1. The answer then shows that both
    // are one message, and one of the rows has to go.
    expect(ids(after(added(sent), history([{ ...copy, text: 'a' }]), acked(-1, 50)))).toEqual([50]);
  });

  test('stays in sight when it fails', () => {
    const failed = actions.markFailed({ chatKey: CHAT, tempId: -1 });
    // By its date, `NOW`, the message belongs before 20. It was shown after 20 while it was being
    // sent, and a failure must not make it jump; 30 then goes below it.
    const state = after(added(sent), received(message(20)), failed, synced(message(30)));
    expect(ids(state)).toEqual([20, -1, 30]);
    expect(shown(state)[1]).toMatchObject({ pending: false, failed: true });
    expect(shown(after(added(sent), failed))).toMatchObject([{ id: -1, failed: true }]);
  });

  test('loses one photo, or goes', () => {
    const video: Attachment = { type: 'video', url: null };
    const forward: Attachment = { type: 'forward' };
    const album = pending(-1, { attachments: [localPhoto, forward, video] });
    const target = { chatKey: CHAT, clientId: 'client-1' };
    // The index counts photos and videos only: 1 is the video, though the forward has that place
    // in the list.
    const state = after(added(album), actions.optimisticMediaDropped({ ...target, mediaIndex: 1 }));
    expect(shown(state)[0].attachments).toEqual([localPhoto, forward]);
    expect(ids(messagesReducer(state, actions.optimisticDropped(target)))).toEqual([]);
  });
});

describe('an own album', () => {
  const files = ['file:///1', 'file:///2'];
  const size = { width: 30, height: 20 };
  // What the device knows after the upload: the server's addresses along with its own files and
  // sizes. The video has an id but no address yet.
  const uploaded: Attachment[] = [
    { type: 'image', url: 'https://media/1.jpg', localUri: files[0], ...size },
    { type: 'video', url: null, id: 5, localUri: files[1], ...size },
  ];
  const album = pending(-1, {
    text: '',
    waitsFor: 'uploads',
    attachments: [localPhoto, sentPhoto],
  });
  // The server's list for the same media, without `localUri` and size. Those must be carried over
  // from the uploaded ones, matched here by place.
  const ready: Attachment[] = [
    { type: 'image', url: 'https://media/1.jpg' },
    { type: 'video', url: 'https://media/5.mp4', id: 5 },
  ];
  // The departure puts the uploaded media in place of those in the box and ends the wait for
  // uploads, so each run starts with a message that a copy may claim.
  const sent = [added(album), actions.departed({ chatKey: CHAT, tempId: -1, media: uploaded })];
  const copies: [string, Attachment[] | undefined][] = [
    ['nothing', undefined],
    ['an empty list', []],
    ['a video that is not ready', [ready[0], { type: 'video', url: null, id: 5 }]],
    ['everything', ready],
  ];
  // Names the message by its server id alone. When it comes before the copy and the answer, no row
  // has that id yet and the list has to wait.
  const resolved = actions.attachmentsResolved({ messageId: 50, attachments: ready });

  test.each(copies)(
    'stays in its row, in whatever order things come: a copy with %s',
    (_, media) => {
      const copy = message(50, { from: 1, text: '', attachments: media });
      // Three ways for the copy to come, each in six orders with the answer and the resolved
      // media, make 18 runs for every kind of copy.
      for (const echo of [received(copy), history([copy]), synced(copy)]) {
        for (const steps of orders([echo, acked(-1, 50), resolved])) {
          let state = after(...sent);
          // The copy comes once more when everything is known. Even one with an empty list must
          // not take the resolved media back.
          for (const step of [...steps, received(copy)]) {
            state = messagesReducer(state, step);
            // Checked after each step and not just at the end, as the row must not lose its files
            // or size in between either.
            const rows = shown(state);
            expect(rows.map(({ clientId }) => clientId)).toEqual(['client-1']);
            expect(rows[0].attachments).toMatchObject(
              files.map((localUri) => ({ localUri, ...size })),
            );
          }
          expect(shown(state)[0].attachments).toMatchObject(ready);
          // With the copy and the answer both in, nothing is left for the row to stand for.
          expect(shown(state)[0].standsFor).toBeUndefined();
        }
      }
    },
  );

  test('is told from the one that another device sends at the same time', () => {
    const theirs: Attachment = { type: 'image', url: 'https://media/theirs.jpg' };
    const twin = message(49, { from: 1, text: '', attachments: [theirs] });
    // It names no media, so its content alone can't tell which of the two messages is the own one.
    const copy = message(50, { from: 1, text: '' });
    const known = [received(twin), received(copy), acked(-1, 50), resolved];
    // Four steps give 24 orders, among them those where the twin is there long before anything
    // names 50.
    for (const steps of orders(known)) {
      const rows = shown(after(...sent, ...steps));
      expect(rows.map(({ id, clientId }) => [id, clientId])).toEqual([
        [49, undefined],
        [50, 'client-1'],
      ]);
      // Even if the twin had the own row for a while, it must show its own photo and none of this
      // device's files.
      expect(rows[0].attachments).toEqual([theirs]);
      expect(rows[1].attachments).toMatchObject(files.map((localUri) => ({ localUri })));
    }
    // With a failure the twin can't have been the own message. It gets a row of its own, and the
    // own one is back under -1 with its uploaded media.
    const failed = actions.markFailed({ chatKey: CHAT, tempId: -1 });
    const refused = shown(after(...sent, received(twin), failed));
    expect(refused).toMatchObject([
      { id: 49, attachments: [theirs] },
      { id: -1, failed: true, attachments: uploaded },
    ]);
  });
});

describe('the order', () => {
  test('is by second and server id, whatever comes first', () => {
    let seed = 1;
    // A fixed seed mixes the list in the same way in every run. The product stays below 48271 ×
    // 2147483647, about 1e14, so it is exact.
    const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
    // Five messages share each second, so the id has to decide among them. The ids end at 9999899:
    // joined with the date into one number, about 1.76e16, neighbours could no longer be told
    // apart.
    const all = Array.from({ length: 200 }, (_, i) =>
      message(9_999_900 - 200 + i, { date: NOW + Math.floor(i / 5) }),
    );
    const mixed = all.map((item) => [random(1e6), item] as const).sort(([a], [b]) => a - b);
    const steps = mixed.map(([, item]) => item);
    const expected = all.map(({ id }) => id);
    expect(ids(after(...steps.map((item) => received(item))))).toEqual(expected);
    expect(ids(after(actions.syncMerged({ chatKey: CHAT, messages: steps })))).toEqual(expected);
    // The pages overlap in the twenty messages from 90 to 109 of the mixed list, which must not
    // appear twice.
    expect(ids(after(history(steps.slice(90)), history(steps.slice(0, 110))))).toEqual(expected);
  });

  test('is the one that the server gets, however long ago the waiting messages were written', () => {
    const theirs = message(20, { date: NOW });
    // The three get the ids -2, -3 and -4. The copy 21 says `a` and takes the row of -2, the
    // answer turns -3 into 23, and -4 stays last as the one still on its way. The upload, -1,
    // keeps its place behind 20, although others have gone past it.
    const waiting = ['a', 'b', 'c'].map((text, i) => pending(-2 - i, { text }));
    const state = after(
      received(theirs),
      added(pending(-1, { waitsFor: 'uploads', follows: 20 })),
      ...waiting.map(added),
      received(message(21, { from: 1, text: 'a' })),
      actions.syncMerged({ chatKey: CHAT, messages: [message(22)] }),
      acked(-3, 23),
    );
    expect(ids(state)).toEqual([20, -1, 21, 22, 23, -4]);
  });

  test('of listed messages stays when a page knows another date', () => {
    // By the new date 20 would come before 5 and 10. The page may change the date, but a row that
    // is already listed doesn't move for it.
    const state = after(
      history([message(10), message(20)]),
      history([message(5), message(20, { date: NOW })]),
    );
    expect(ids(state)).toEqual([5, 10, 20]);
    expect(shown(state)[2].date).toBe(NOW);
  });
});

test('a page that brings nothing new changes nothing', () => {
  // A function, so that each call gives new objects with equal content and identity alone can't
  // pass the test.
  const page = () => [message(1, { attachments: [sentPhoto] }), message(2)];
  const state = after(history(page()));
  expect(messagesReducer(state, history(page()))).toBe(state);
  // Only `unread` of the first message is new. Its attachments and the whole second message must
  // stay the same objects, or whatever compares them by identity would take them for changed.
  const next = messagesReducer(
    state,
    history([message(1, { attachments: [sentPhoto], unread: 1 })]),
  );
  expect(shown(next)[0].attachments).toBe(shown(state)[0].attachments);
  expect(shown(next)[1]).toBe(shown(state)[1]);
});

test('the cache fills only chats that are not there yet', () => {
  // One chat that already has a message, one that is new and cached in the wrong order, and one
  // without messages, for which no entry may be made.
  const cached = { [CHAT]: [message(1)], [OTHER]: [message(3), message(2)], 'user:9': [] };
  const state = after(received(message(5)), actions.hydrated(cached));
  expect(ids(state)).toEqual([5]);
  expect(state.byChat.get(CHAT)?.loaded).toBe(false);
  expect(ids(state, OTHER)).toEqual([2, 3]);
  expect(state.byChat.get(OTHER)).toMatchObject({ loaded: true, hasMore: true });
  expect(state.byChat.has('user:9')).toBe(false);
});

describe('emptying a chat', () => {
  // Three messages of the server, one that was never sent, and two chosen for forwarding from the
  // same chat.
  const full = [
    history([message(1), message(2), message(3)]),
    added(pending(-1)),
    actions.forwardStarted({ fromKey: CHAT, ids: [1, 2] }),
  ];

  // The floor, the ids that stay and those still to be forwarded. A number spares the unsent
  // message, null takes it too. Once no chosen message is left, the forward itself is gone, hence
  // `undefined`.
  test.each([
    [1, [2, 3, -1], [2]],
    [3, [-1], undefined],
    [null, [], undefined],
  ])('deleted up to %s', (floor, left, forwarded) => {
    const state = after(...full, actions.chatFloored({ chatKey: CHAT, floor }));
    expect(ids(state)).toEqual(left);
    expect(state.byChat.has(CHAT)).toBe(left.length > 0);
    expect(state.pendingForward?.ids).toEqual(forwarded);
  });

  test('a reset keeps what was never sent', () => {
    const failed = actions.markFailed({ chatKey: CHAT, tempId: -2 });
    // The server's messages can be loaded again, the sending and the failed one can't. The chat
    // then counts as not loaded, with more to fetch.
    const state = after(...full, added(pending(-2)), failed, actions.resetChat({ chatKey: CHAT }));
    expect(ids(state)).toEqual([-1, -2]);
    expect(state.byChat.get(CHAT)).toMatchObject({ loaded: false, hasMore: true });
  });
});

describe('an edit', () => {
  const call: Attachment = { type: 'call', media: 'audio', outcome: 'missed' };
  const keyboard = [[{ text: 'Да', callbackData: 'yes' }]];
  const original = message(1, {
    attachments: [call, sentPhoto],
    imageUrl: 'https://media/old.jpg',
    inlineKeyboard: keyboard,
    mentions: [{ userId: 2, offset: 0, length: 1 }],
    noPreview: true,
  });
  // Applies one edit to `original`. What `fields` doesn't name is absent from the payload, which
  // means something else than an empty list.
  const edit = (fields: object) =>
    shown(
      after(
        history([original]),
        actions.edited({ chatKey: CHAT, messageId: 1, text: 'new', updatedAt: NOW, ...fields }),
      ),
    )[0];

  test('leaves alone what it does not name, but clears marks of the old text', () => {
    const edited = edit({});
    expect(edited).toMatchObject({ text: 'new', inlineKeyboard: keyboard, noPreview: true });
    expect(edited.attachments).toEqual(original.attachments);
    // Mentions point into the text by offset and length, so the old ones would mark the wrong
    // characters of a new text.
    expect(edited.mentions).toBeUndefined();
  });

  test('removes media and keyboard with empty lists', () => {
    const edited = edit({ mediaAttachments: [], inlineKeyboard: [], noPreview: false });
    // The call is not among the media that an edit replaces, so it survives the empty list.
    expect(edited).toMatchObject({ attachments: [call], imageUrl: null, noPreview: false });
    expect(edited.inlineKeyboard).toBeUndefined();
  });
});

test('what the server leaves out of a message that has changed meanwhile is gone', () => {
  const marked = message(1, {
    entities: [{ type: 'bold', offset: 0, length: 4 }],
    inlineKeyboard: [[{ text: 'Да', callbackData: 'yes' }]],
    reactions: { like: 1 },
    userReactions: ['like'],
  });
  // The text is the same, so missing entities and own reactions say nothing and stay. The keyboard
  // is the exception: when left out, it is gone.
  const same = shown(after(history([marked]), history([message(1)])))[0];
  expect(same).toMatchObject({ entities: marked.entities, userReactions: ['like'] });
  expect(same.inlineKeyboard).toEqual([]);
  // Another text shows that the message has changed, and now what is missing counts as removed.
  const changed = message(1, { text: 'new', reactions: {} });
  const next = shown(after(history([marked]), history([changed])))[0];
  expect(next).toMatchObject({ entities: [], reactions: {}, userReactions: [] });

  const photo = message(1, { attachments: [sentPhoto], imageUrl: 'https://media/photo.jpg' });
  // Here the text is equal, and `updatedAt` alone tells of the change that took the photo away.
  const without = message(1, { updatedAt: NOW });
  const edited = shown(after(history([photo]), history([without])))[0];
  expect(edited).toMatchObject({ attachments: [], imageUrl: null });
});

describe('media that the server resolves later', () => {
  const localVideo: Attachment = { type: 'video', url: null, localPosterUri: 'file:///poster.jpg' };
  const video: Attachment = { type: 'video', url: 'https://media/v.mp4' };
  const resolved = (messageId: number) =>
    actions.attachmentsResolved({ messageId, attachments: [video] });
  const own = pending(-1, { attachments: [localVideo] });
  // It says that there is a video but has no `attachments` yet, so the list resolved earlier has
  // to fill them.
  const copy = message(50, { from: 1, text: own.text, media: [{ type: 'video' }] });

  test.each([
    ['after the message', [acked(-1, 50), resolved(50)]],
    ['before the acknowledgement', [resolved(50), acked(-1, 50)]],
    ['before the copy', [resolved(50), received(copy)]],
  ])('keep the poster of this device: %s', (_, steps) => {
    const state = after(added(own), ...steps);
    expect(shown(state)[0].attachments).toEqual([
      { ...video, localPosterUri: 'file:///poster.jpg' },
    ]);
    // A list that has been used must leave the buffer, where it would take up one of the fifty
    // places.
    expect(state.attachmentsBuffer).toEqual({});
  });

  test('wait for fifty messages at most', () => {
    // Reversed below, the ids come from 150 down to 100. The last to come is thus the one dropped,
    // which shows that the lowest id goes and not the earliest arrival.
    const all = Array.from({ length: 51 }, (_, i) => i + 100);
    const waiting = after(...all.reverse().map(resolved)).attachmentsBuffer;
    expect(Object.keys(waiting)).toHaveLength(50);
    expect(waiting[100]).toBeUndefined();
  });
});

test('read marks and reactions find their message in any chat', () => {
  // Neither action names a chat. Id 2 is in both chats and gets read in both, 99 is in none and is
  // ignored, and the reaction event leaves the user's own `like` alone.
  const state = after(
    received(message(1, { unread: 1, userReaction: 'like' })),
    received(message(2, { unread: 1 })),
    received(message(2, { unread: 1 }), OTHER),
    actions.markRead([2, 99]),
    actions.reacted({ messageId: 1, reactions: { like: 2 } }),
  );
  expect(shown(state)).toMatchObject([
    { unread: 1, userReaction: 'like', reactions: { like: 2 } },
    { unread: 0 },
  ]);
  expect(shown(state, OTHER)).toMatchObject([{ unread: 0 }]);
});

test('an event that comes after a page takes no own reaction back', () => {
  const reactions = { love: 1 };
  const own: Partial<Message> = { reactions, reactionsOrder: ['love'], userReactions: ['love'] };
  const page = history([message(1, own)]);
  // The event has an empty count and says nothing of the user's own reaction. If it cleared
  // `userReactions`, the next event couldn't bring them back, as it knows only the counts.
  const late = received(message(1, { reactions: {} }));
  const state = after(page, late, actions.reacted({ messageId: 1, reactions }));
  expect(shown(state)).toMatchObject([own]);
});

test('news of a message or chat that is gone changes nothing', () => {
  const state = after(history([message(1)]), actions.deleted({ chatKey: CHAT, messageId: 1 }));
  expect(ids(state)).toEqual([]);
  // Each step must return the same state object. `CHAT` still has an entry, now without messages,
  // while `OTHER` has none; the last two bring a message without an id and one with an id that no
  // server message has.
  for (const step of [
    acked(-1, 1),
    actions.edited({ chatKey: CHAT, messageId: 1, text: 'new' }),
    actions.markFailed({ chatKey: OTHER, tempId: -1 }),
    actions.reacted({ messageId: 1, reactions: {} }),
    actions.deleted({ chatKey: OTHER, messageId: 1 }),
    received({} as Message),
    received(message(-5)),
  ]) {
    expect(messagesReducer(state, step)).toBe(state);
  }
});
