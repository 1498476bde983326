// @vitest-environment jsdom
import { chatKey, type ChatType } from '@/store/chatKey';
import type { ActionSheetButton } from '@/ui/sheet';

import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import { loadTimeline } from '../timeline';
import { useRowMenu } from './useRowMenu';

interface Sheet {
  title?: string;
  message?: string;
  buttons?: readonly ActionSheetButton[];
}

/**
 * Each sheet that was shown, oldest first; nothing is ever drawn.
 */
const sheets: Sheet[] = [];
// Vitest hoists this above the imports. That works because `sheets` is touched only when `show` is
// called, by which time it has been initialised.
vi.mock('@/ui/sheet', () => {
  // Made once, outside the hook, so that callbacks depending on it keep their identity between
  // renders.
  const show = (title?: string, message?: string, buttons?: readonly ActionSheetButton[]) =>
    void sheets.push({ title, message, buttons });
  return { useKeyboardSafeSheet: () => show };
});

/**
 * The latest sheet. It needs one to have been shown since the list was last emptied.
 */
const sheet = () => sheets.at(-1)!;
const labels = () => sheet().buttons?.map(({ text }) => text);
/**
 * A label that isn't on the latest sheet is passed over silently, so a wrong one only comes out in
 * a later expectation.
 */
const press = (label: string) =>
  sheet()
    .buttons?.find(({ text }) => text === label)
    ?.onPress?.();

let client: Awaited<ReturnType<typeof signedIn>>;
let openMenu: ReturnType<typeof useRowMenu>;
// Every test gets its own client with a loaded timeline, because deletions and marks would
// otherwise carry over to the next.
beforeEach(async () => {
  client = await signedIn(1);
  await client.dispatch(loadTimeline());
  openMenu = (await renderHook(client.store, useRowMenu)).result.current;
  sheets.length = 0;
});
afterEach(() => client.close());

const isListed = (id: number, type: ChatType) =>
  !!client.state().chats.items.get(chatKey(id, type));

test('the menu offers the opposite of what is set, and deletion where it is possible', async () => {
  openMenu(2, 'user', false, false, 'Максим');
  expect(sheet().title).toBe('Максим');
  expect(labels()).toEqual(['Закрепить', 'Заглушить', 'Удалить чат', 'Отмена']);
  // Pressing doesn't close the sheet here, so two of its buttons can be pressed in turn.
  press('Закрепить');
  press('Заглушить');
  // The buttons don't hand back their requests, so the marks have to be waited for.
  await vi.waitFor(() =>
    expect(client.state().chatMember).toMatchObject({
      pinned: { 'user:2': true },
      muted: { 'user:2': true },
    }),
  );

  // Both flags are set, so both labels turn round; a group gets no deletion.
  openMenu(3, 'group', true, true, 'Семья');
  expect(labels()).toEqual(['Открепить', 'Включить уведомления', 'Отмена']);
});

test('a chat with a person is deleted for one or for both', async () => {
  openMenu(2, 'user', false, false, 'Максим');
  press('Удалить чат');
  expect(labels()).toEqual(['Удалить у себя', 'Удалить у меня и у Максим', 'Отмена']);
  press('Удалить у меня и у Максим');
  expect(sheet().title).toBe('Удалить чат у обоих?');

  // Refuses one request only: the second attempt further down goes through.
  client.server.faults.refuseNext('deleteChat', ['CHAT_NOT_FOUND']);
  press('Удалить');
  await vi.waitFor(() => expect(sheet().title).toBe('Не удалось удалить чат'));
  expect(sheet().message).toMatch('не нашёл этот диалог');
  // A refused deletion must leave the chat in the list.
  expect(isListed(2, 'user')).toBe(true);

  openMenu(2, 'user', false, false, 'Максим');
  press('Удалить чат');
  press('Удалить у меня и у Максим');
  press('Удалить');
  // `toEqual` ignores undefined properties, so this also says that the sheet has no message and no
  // buttons.
  await vi.waitFor(() => expect(sheet()).toEqual({ title: 'Чат удалён' }));
  expect(client.sent('deleteChat').at(-1)).toMatchObject({ chatId: 2, forBoth: true });
  expect(isListed(2, 'user')).toBe(false);
});

// The client is signed in as user 1, so the chat with user 1 is the one with oneself.
test.each<[string, number, ChatType]>([
  ['the saved chat', 1, 'user'],
  ['a bot', 55, 'bot'],
])('%s has no other side to ask about', async (_, id, type) => {
  openMenu(id, type, false, false, 'Имя');
  press('Удалить чат');
  expect(labels()).toEqual(['Удалить', 'Отмена']);
});
