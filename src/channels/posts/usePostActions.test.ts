// @vitest-environment jsdom
import { act } from 'react';

import type { BoxMedia, Message } from '@/messages/types';
import { endSession } from '@/store/sameSession';
import type { ActionSheetButton, ShowActionSheet } from '@/ui/sheet';

import { usePostActions } from './usePostActions';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import { channelsActions } from '../slice';
import type { Channel, ChannelRole } from '../types';

/**
 * Vitest lifts the `vi.mock` calls above the imports, so the fakes that their factories use have
 * to be made in `vi.hoisted` to exist by then.
 */
const { push, show, clipboard, save } = vi.hoisted(() => ({
  push: vi.fn(),
  show: vi.fn<ShowActionSheet>(),
  clipboard: vi.fn(async (_text: string) => true),
  save: vi.fn(async (_media: unknown) => 'ok'),
}));
vi.mock('expo-router', () => ({
  router: { push },
  useRouter: () => ({ push }),
  useNavigation: () => ({ isFocused: () => true }),
}));
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));
vi.mock('@/platform/clipboard', () => ({ writeClipboard: clipboard }));
// One fake stands for both functions. The tests tell them apart by the argument: a list went to
// `saveAll`, a single item to `saveMedia`.
vi.mock('@/media/actions/mediaActions', () => ({ saveAll: save, saveMedia: save }));
vi.mock('@/bubble/dissolve/dissolveMessage', () => ({ dissolveMessage: async () => () => {} }));

const [ANYA, OLGA] = [1, 9];
const CHANNEL = 202;
const CARD = { x: 10, y: 20, width: 300, height: 200 };

const photo: BoxMedia = { type: 'image', url: '/a.jpg' };
const video: BoxMedia = { type: 'video', url: '/a.mp4' };

let app: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => (app = await signedIn(ANYA)));
beforeEach(() => {
  vi.clearAllMocks();
  // One server serves all the tests here, so its record is emptied before each of them. Otherwise
  // a check that nothing was sent could meet the requests of an earlier test.
  app.server.received.length = 0;
});
afterAll(() => app.close());

/**
 * Puts the channel straight into the store, with no request. With a null role the list of the
 * user's own channels is empty and only the channel's info is set, which is how a reader has it.
 */
const join = (role: ChannelRole | null, fields: Partial<Channel> = {}) => {
  const texts = { title: 'Плющик', description: '', avatar: '', handle: 'plushik_app' };
  const channel = { id: CHANNEL, ...texts, stickyPostId: null, role, ...fields };
  app.dispatch(channelsActions.setChannels(role ? [channel] : []));
  app.dispatch(channelsActions.setChannelInfo(channel));
};

const post = (fields: Partial<Message> = {}): Message => ({
  ...{ id: 70, date: 100, from: OLGA, text: 'Полейте &amp; уходите' },
  ...fields,
});

/**
 * Renders the hook for the channel. Both helpers read `result.current` when they are called,
 * because each render brings a new menu, and they run in `act` so that the state has settled
 * before the next check.
 */
const open = async (onEdit = vi.fn()) => {
  const list = { current: { rememberOffset: vi.fn(), forgetOffset: vi.fn() } };
  const surroundings = { channelId: CHANNEL, list, onEdit };
  const { result } = await renderHook(app.store, usePostActions, surroundings);
  return {
    result,
    openMenu: (opened: Message, link?: string) =>
      act(async () => result.current.cardActions.openFocusMenu(opened, CARD, link)),
    choose: (text: string) => act(async () => press(result.current.menu.open?.buttons, text)),
  };
};

/**
 * The text is passed to `expect` as its message, so a failure names the button that is missing. It
 * fails in the same way when no menu is open, as the buttons are then undefined.
 */
const press = (buttons: readonly ActionSheetButton[] | undefined, text: string) => {
  const button = buttons?.find((offered) => offered.text === text);
  expect(button, text).toBeDefined();
  button!.onPress?.();
};

const LINK = ['Открыть ссылку', 'Копировать ссылку'];
const SHARE = ['Копировать ссылку на пост', 'Переслать'];
const PICTURE = ['Копировать изображение', 'Сохранить фото'];
const [EDIT, COPY, PIN, REPORT, DELETE] = [
  'Редактировать',
  'Скопировать',
  'Закрепить',
  'Пожаловаться',
  'Удалить',
];
const wordless = { text: '' };
/**
 * A negative id together with `pending` makes a post that the server doesn't have yet. It offers
 * only what works without the server: copying the text and the link.
 */
const unsent = { id: -5, from: ANYA, pending: true };

test.each<[string, ChannelRole | null, Partial<Message>, string[]]>([
  ['a reader', null, {}, [COPY, ...SHARE, REPORT]],
  ['a moderator', 'staff', {}, [COPY, ...SHARE, REPORT]],
  ['a moderator, of an own post', 'staff', { from: ANYA }, [EDIT, COPY, ...SHARE, DELETE]],
  ['an admin', 'admin', {}, [EDIT, COPY, ...SHARE, PIN, REPORT, DELETE]],
  ['the owner, of an own post', 'owner', { from: ANYA }, [EDIT, COPY, ...SHARE, PIN, DELETE]],
  [
    'an admin, of the pinned post',
    'admin',
    { id: 9, from: ANYA },
    [EDIT, COPY, ...SHARE, 'Открепить', DELETE],
  ],
  [
    'a reader, of a photo',
    null,
    { ...wordless, attachments: [photo] },
    [...PICTURE, ...SHARE, REPORT],
  ],
  [
    'a reader, of an old photo',
    null,
    { ...wordless, imageUrl: '/a.jpg' },
    [...PICTURE, ...SHARE, REPORT],
  ],
  [
    'a reader, of a video',
    null,
    { ...wordless, attachments: [video] },
    ['Сохранить видео', ...SHARE, REPORT],
  ],
  [
    'a reader, of an album',
    null,
    { attachments: [video, photo] },
    [COPY, PICTURE[0], 'Сохранить медиа', ...SHARE, REPORT],
  ],
  ['the owner, before the server has it', 'owner', unsent, [COPY, SHARE[0]]],
  [
    'the owner, when it couldn’t be sent',
    'owner',
    { ...unsent, pending: false, failed: true },
    [COPY, SHARE[0]],
  ],
])('the menu for %s', async (_, role, fields, expected) => {
  // Post 9 is the pinned one. The row with that id is offered to unpin, while the others have id
  // 70 or -5.
  join(role, { stickyPostId: 9 });
  const { result, openMenu } = await open();
  const offered = () => result.current.menu.open?.buttons.map(({ text }) => text);
  await openMenu(post(fields));
  expect(offered()).toEqual(expected);
  // Reactions are missing from both rows of a post that the server doesn't have. The first is
  // recognised by being the very object `unsent`; the second is a copy of it, which that
  // comparison doesn't catch, so `failed` is checked too.
  expect(result.current.menu.open?.reactions !== undefined).toBe(
    fields !== unsent && !fields.failed,
  );
  // A link under the finger puts its two buttons before all the others and changes none of them.
  await openMenu(post(fields), 'https://example.org');
  expect(offered()).toEqual([...LINK, ...expected]);
});

test('a post is copied as it reads, and by a link to it', async () => {
  join(null);
  const { openMenu, choose } = await open();
  for (const text of [COPY, SHARE[0]]) {
    await openMenu(post());
    await choose(text);
  }
  // The calls come in the order of the loop: first the text, with `&amp;` decoded to `&`, then the
  // link, made of the channel's handle and the post's id 70.
  const [[words], [link]] = clipboard.mock.calls;
  expect(words).toBe('Полейте & уходите');
  expect(link).toMatch(/\/u\/plushik_app\?post=70$/);
});

test('pinning and saving tell when they failed', async () => {
  join('admin', { stickyPostId: 9 });
  const { openMenu, choose } = await open();
  // Opens the menu, presses the button and returns the title and the text of the notice.
  // `splice(0)` takes the call out of the mock, so that `toHaveBeenCalledOnce` counts from zero in
  // the next attempt.
  const attempt = async (opened: Message, text: string) => {
    await openMenu(opened);
    await choose(text);
    await vi.waitFor(() => expect(show).toHaveBeenCalledOnce());
    const [told] = show.mock.calls.splice(0);
    return told.slice(0, 2);
  };
  app.server.faults.refuseNext('setChannelSticky', ['FORBIDDEN']);
  expect(await attempt(post(), PIN)).toEqual(['Не удалось закрепить', 'Попробуйте ещё раз.']);
  // A refusal is spent on one request, so unpinning needs its own.
  app.server.faults.refuseNext('setChannelSticky', ['FORBIDDEN']);
  const pinned = post({ id: 9 });
  expect(await attempt(pinned, 'Открепить')).toEqual([
    'Не удалось открепить',
    'Попробуйте ещё раз.',
  ]);

  const album = post({ attachments: [video, photo] });
  const title = 'Не удалось сохранить';
  save.mockResolvedValueOnce('denied');
  expect(await attempt(album, 'Сохранить медиа')).toEqual([title, 'Нет доступа к галерее.']);
  // Two items go to the gallery as a list, while the single photo below is passed by itself.
  expect(save).toHaveBeenCalledWith([video, photo]);
  save.mockResolvedValueOnce('unsupported');
  const gone = [title, 'Файл недоступен. Попробуйте ещё раз.'];
  expect(await attempt(post({ attachments: [photo] }), PICTURE[1])).toEqual(gone);
  expect(save).toHaveBeenLastCalledWith(photo);

  // Whoever signs in next has nothing to do with it.
  save.mockImplementationOnce(async () => {
    // The pause lets the session end while the save is already under way. The error then belongs
    // to a session that is over, and no notice may be shown.
    await null;
    endSession();
    return 'error';
  });
  await openMenu(album);
  await choose('Сохранить медиа');
  expect(show).not.toHaveBeenCalled();
});

test('a post is deleted after a question, and its comments open at once', async () => {
  join('admin');
  const { result, openMenu, choose } = await open();
  const { id } = app.server.say(ANYA, { chatId: CHANNEL, chatType: 'channel' }, 'Ошибка');
  await act(async () => result.current.cardActions.onComments(post({ id })));
  // The route takes the id as a string, while the request that is checked below carries it as a
  // number.
  const params = { type: 'external-resource', id: String(id) };
  expect(push).toHaveBeenCalledWith({ pathname: '/(app)/chat/[type]/[id]', params });
  await vi.waitFor(() => expect(app.sent('addExternalResourceById')).toEqual([{ id, join: true }]));

  await openMenu(post({ id }));
  await choose(DELETE);
  // Choosing to delete only turns the open menu into a question. Nothing may reach the server
  // until `runConfirmed` is called, which the next check makes sure of.
  expect(result.current.menu).toMatchObject({
    question: 'Удалить пост?',
    open: { isConfirming: true },
  });
  expect(app.sent('messageDelete')).toEqual([]);
  await act(async () => result.current.menu.runConfirmed());
  await vi.waitFor(() => expect(app.sent('messageDelete')).toMatchObject([{ messageId: id }]));
  expect(result.current.activeId).toBeNull();
});
