// @vitest-environment jsdom
import { act } from 'react';

import { connectionActions } from '@/store/connectionSlice';

import { useBotEditor } from './useBotEditor';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import { botEditorSeed } from '../botEditorRoute';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));
/**
 * vi.mock is moved above the imports, so what its factory uses is created by vi.hoisted, which
 * moves up with it.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock('@/ui/sheet', () => ({ useKeyboardSafeSheet: () => show }));

const OWNER = 8;
const BOT = 301;

let app: Awaited<ReturnType<typeof signedIn>>;
let view: Awaited<ReturnType<typeof open>>;

const bot = () => app.server.world.bots.get(BOT)!;
/**
 * The hook starts from what the test server holds at that moment.
 */
const open = () => renderHook(app.store, useBotEditor, BOT, botEditorSeed(bot()), () => {});
const editor = () => view.result.current;

/** The answers come over a real socket. */
const until = async (isSo: () => boolean) => {
  // Each wait runs inside act, so that state set by an answer is rendered before isSo looks again.
  // Nothing but the test's own time limit ends the loop.
  while (!isSo()) await act(() => new Promise((next) => setTimeout(next, 5)));
};

beforeEach(async () => {
  app = await signedIn(OWNER);
  app.dispatch(connectionActions.setStatus('connected'));
  view = await open();
});
afterEach(async () => {
  await view.unmount();
  await app.close();
});

test('a switch ends at what the server last confirmed, however fast it was pressed', async () => {
  // The first answer confirms false while the second wish still covers it. The refusal then takes
  // that wish away, and the confirmed false shows.
  app.server.faults.holdAnswers('setBotPrivacy');
  await act(async () => void editor().setPrivacy(false));
  app.server.faults.refuseNext('setBotPrivacy', ['FORBIDDEN']);
  await act(async () => void editor().setPrivacy(true));
  expect(editor().privacy).toBe(true);
  await act(async () => app.server.faults.releaseAnswers('setBotPrivacy'));
  await until(() => !editor().privacy);
  expect(bot().privacy).toBe(false);
  expect(show).toHaveBeenCalledWith('Не удалось изменить', 'Недостаточно прав');
});

test('an answer that was overtaken by a later one changes nothing', async () => {
  // Turning off is answered after 100 ms, turning on at once, so the first answer comes last. By
  // then no wish is left, and it isn't confirmed.
  app.server.faults.answerDelayMs = () => (bot().privacy ? 0 : 100);
  let first: Promise<void>;
  await act(async () => void (first = editor().setPrivacy(false)));
  await act(() => editor().setPrivacy(true));
  await act(() => first);
  expect(editor().privacy).toBe(true);
});

test('a name that was saved without an answer shows as saved', async () => {
  await act(async () => editor().enter({ name: 'Лейка', about: 'Льёт' }));
  // Without an ok answer saveName confirms nothing, so the new name can only arrive through
  // useOwnBots. The about text, which was never saved, has to survive that.
  app.loseAnswer('setBotName');
  let save: Promise<void>;
  await act(async () => void (save = editor().saveName()));
  await act(() => save);
  await until(() => editor().saved.name === 'Лейка');
  expect(editor().form).toMatchObject({ name: 'Лейка', about: 'Льёт' });
});

test('whoever may have lost their token without an answer is not let go until there is a new one', async () => {
  // The lost answer comes back as unheard, which keeps isTokenDue up; the second try brings a
  // token and lowers it.
  app.loseAnswer('rotateBotToken');
  await act(() => editor().renewToken());
  expect(show).toHaveBeenCalledWith('Ошибка', 'Нет связи с сервером');
  expect(editor()).toMatchObject({ token: null, isTokenDue: true });
  await act(() => editor().renewToken());
  expect(editor()).toMatchObject({ token: bot().token, isTokenDue: false });
});
