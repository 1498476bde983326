// @vitest-environment jsdom
import { act } from 'react';
import type { View } from 'react-native';

import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { usersActions } from '@/people/slice';
import { supportActions } from '@/shell/support/slice';
import type { ChatRef } from '@/store/chatKey';
import type { ActionSheetButton, ShowActionSheet } from '@/ui/sheet';

import { useMessageActions } from './useMessageActions';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import type { Writing } from '../writing/useWriting';

const { push, show, clipboard, dissolving } = vi.hoisted(() => ({
  push: vi.fn(),
  show: vi.fn<ShowActionSheet>(),
  clipboard: vi.fn(async (_text: string) => true),
  dissolving: [] as (() => void)[],
}));
vi.mock('expo-router', () => ({ router: { push } }));
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));
vi.mock('@/platform/clipboard', () => ({ writeClipboard: clipboard }));
vi.mock('@/bubble/dissolve/dissolveMessage', () => ({
  dissolveMessage: () => new Promise((done) => dissolving.push(() => done(() => {}))),
}));

const [ANYA, MAXIM] = [1, 2];
const CHAT = { chatId: MAXIM, chatType: 'user' } as const;
const BUBBLE = { x: 10, y: 20, width: 100, height: 40 };

let app: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  app = await signedIn(ANYA);
  app.dispatch(usersActions.upsertMany([{ id: MAXIM, name: 'Максим' }]));
});
beforeEach(() => {
  vi.clearAllMocks();
  dissolving.length = 0;
  app.server.received.length = 0;
});
afterAll(() => app.close());

const said = (text: string, from = ANYA): Message => {
  const partner = from === ANYA ? MAXIM : ANYA;
  const { id, date } = app.server.say(from, { chatId: partner, chatType: 'user' }, text);
  const message = { id, from, date, text };
  app.dispatch(messagesActions.syncMerged({ chatKey: 'user:2', messages: [message] }));
  return message;
};

const open = async (chat: ChatRef = CHAT) => {
  const rememberOffset = vi.fn();
  const forgetOffset = vi.fn();
  const offsets = { rememberOffset, forgetOffset };
  const list = {
    current: {
      jumpTo: () => true,
      scrollToNewest: () => {},
      ...offsets,
    },
  };
  const views = { bubbleNodes: new Map<number, View>(), bubbleSnapNodes: new Map<number, View>() };
  const startReply = vi.fn();
  const writing = { startReply, startEdit: () => {} } as Partial<Writing> as Writing;
  const surroundings = { chat, list, views, writing };
  const { result } = await renderHook(app.store, useMessageActions, surroundings);
  const run = (step: (actions: typeof result.current) => void) =>
    act(async () => step(result.current));
  return { result, run, rememberOffset, startReply };
};

const press = (buttons: readonly ActionSheetButton[] | undefined, text: string) => {
  const button = buttons?.find((offered) => offered.text === text);
  expect(button, text).toBeDefined();
  button!.onPress?.();
};
const deleted = () => app.sent('messageDelete').map(({ messageId }) => messageId);

test('a message that has no menu opens none', async () => {
  const { result, run } = await open();
  const message = said('Привет');
  for (const fields of [{ system: true }, { failed: true }, { id: -5, pending: true }]) {
    await run(({ rowActions }) => {
      rowActions.openFocusMenu({ ...message, ...fields }, BUBBLE);
      rowActions.onLongPressMessage({ ...message, ...fields });
    });
  }
  expect(result.current).toMatchObject({ activeId: null, menu: { open: null } });
  expect(show).not.toHaveBeenCalled();
});

test.each<[string, ChatRef, { saved: boolean; reported: boolean }]>([
  ['somebody', CHAT, { saved: true, reported: true }],
  ['oneself', { chatId: ANYA, chatType: 'user' }, { saved: false, reported: true }],
  ['the support', { chatId: 301, chatType: 'bot' }, { saved: true, reported: false }],
])('the menu offers what makes sense in the chat with %s: %j, %j', async (_, chat, offers) => {
  app.dispatch(supportActions.botIdReceived(301));
  const { result, run } = await open(chat);
  await run(({ rowActions }) => rowActions.openFocusMenu(said('Привет', MAXIM), BUBBLE));
  const texts = result.current.menu.open?.buttons.map(({ text }) => text);
  expect(texts?.includes('В избранное')).toBe(offers.saved);
  expect(texts?.includes('Пожаловаться')).toBe(offers.reported);
});

test('the menu around a bubble closes for everything but the delete, which asks first', async () => {
  const { result, run, rememberOffset, startReply } = await open();
  const message = said('Привет');
  const openMenu = () => run(({ rowActions }) => rowActions.openFocusMenu(message, BUBBLE));
  const choose = (text: string) => run(({ menu }) => press(menu.open?.buttons, text));

  await openMenu();
  expect(result.current.activeId).toBe(message.id);
  await choose('Ответить');
  expect(startReply).toHaveBeenCalledWith(message);
  expect(result.current).toMatchObject({ activeId: null, menu: { open: null } });

  await openMenu();
  await choose('Удалить');
  expect(result.current.menu.open).toMatchObject({ isConfirming: true });
  await run(({ menu }) => menu.setConfirming(false));
  expect(result.current.menu.open).toMatchObject({ isConfirming: false });

  await run(({ menu }) => menu.runConfirmed());
  expect(result.current).toMatchObject({ activeId: null, menu: { open: null } });
  expect(rememberOffset).toHaveBeenCalledOnce();
  expect(deleted()).toEqual([]);
  await run(() => dissolving[0]());
  await vi.waitFor(() => expect(deleted()).toEqual([message.id]));
});

test('a bubble that can’t be measured has the same menu in a sheet', async () => {
  const { result, run } = await open();
  const message = said('Привет');
  await run(({ rowActions }) => rowActions.onLongPressMessage(message));
  await run(() => press(show.mock.lastCall![2], 'Удалить'));
  const [title, , buttons, , , onDismiss] = show.mock.lastCall!;
  expect(title).toBe('Удалить сообщение?');
  expect(result.current.activeId).toBe(message.id);
  await run(() => {
    press(buttons, 'Удалить');
    onDismiss?.();
    dissolving[0]();
  });
  expect(result.current.activeId).toBeNull();
  await vi.waitFor(() => expect(deleted()).toEqual([message.id]));
});

test('selected messages are forwarded in the order of choice, and copied in that of time', async () => {
  const { result, run } = await open();
  const { rowActions } = result.current;
  const [first, second, third] = ['Раз', 'Два', 'Три'].map((text) => said(text, MAXIM));
  const select = async () => {
    for (const { id } of [third, first, second]) await run(() => rowActions.onToggleSelect(id));
  };

  await select();
  expect(result.current.rowActions).toBe(rowActions);
  await run(({ selection }) => selection.forward());
  const ids = [third.id, first.id, second.id].join();
  const params = { ids, from: 'user:2' };
  expect(push).toHaveBeenCalledWith({ pathname: '/(app)/forward', params });
  expect(result.current.selectedIds).toEqual([]);

  await select();
  clipboard.mockResolvedValueOnce(false);
  await run(({ selection }) => selection.copy());
  expect(result.current.selectedIds).toEqual([]);
  const copied = clipboard.mock.lastCall![0].split('\n\n');
  expect(copied.map((block) => block.split('\n')[1])).toEqual(['Раз', 'Два', 'Три']);
  expect(copied[0]).toMatch(/^Максим, /);
  expect(show).toHaveBeenCalledWith('Не удалось скопировать', 'Нет доступа к буферу обмена.');
});

test('selected messages stay marked until they have gone', async () => {
  const { result, run } = await open();
  const ids = ['Раз', 'Два'].map((text) => said(text).id);
  for (const id of ids) await run(({ rowActions }) => rowActions.onToggleSelect(id));
  await run(({ selection }) => selection.remove());
  expect(show.mock.lastCall![0]).toBe('Удалить выбранные сообщения (2)?');
  await run(() => press(show.mock.lastCall![2], 'Удалить'));

  await run(() => dissolving[1]());
  await vi.waitFor(() => expect(deleted()).toEqual([ids[1]]));
  expect(result.current.selectedIds).toContain(ids[0]);
  await run(() => dissolving[0]());
  await vi.waitFor(() => expect(deleted()).toEqual([ids[1], ids[0]]));
  expect(result.current.selectedIds).toEqual([]);
});

test('a selected message that somebody deletes is no longer selected', async () => {
  const { result, run } = await open();
  const [gone, left] = ['Раз', 'Два'].map((text) => said(text).id);
  for (const id of [gone, left]) await run(({ rowActions }) => rowActions.onToggleSelect(id));
  await run(() => app.dispatch(messagesActions.deleted({ chatKey: 'user:2', messageId: gone })));
  expect(result.current.selectedIds).toEqual([left]);
});
