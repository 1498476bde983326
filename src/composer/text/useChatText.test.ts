import { Messenger } from '@/lib/messenger';
import { draftsActions } from '@/messages/drafts/slice';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { useChatText } from './useChatText';
import { renderHook } from '../../../test/renderHook';

const KEY = 'user:7';
const PAUSE = 2000;

type Props = Parameters<typeof useChatText>[0];

const open = async (props: Props = { mediaKey: KEY }, draft?: string) => {
  const store = createStore();
  store.dispatch(authActions.sessionStarted({ userId: 1, role: null }));
  if (draft) store.dispatch(draftsActions.localEdit({ chatKey: KEY, text: draft, date: 1 }));
  const hook = await renderHook(store, useChatText, props);
  const { editor } = hook.result.current;
  return {
    ...hook,
    store,
    type: (text: string) => editor.typed(text, { start: text.length, end: text.length }),
    text: () => editor.get().text,
    draft: () => store.getState().drafts.byChat[KEY]?.text,
    fromElsewhere: (text: string, date: number) =>
      store.dispatch(draftsActions.applyRemote({ chatId: 7, chatType: 'user', text, date })),
  };
};

const send = vi.spyOn(Messenger, 'send').mockReturnValue();
const saved = () => send.mock.calls.splice(0).map(([, draft]) => (draft as { text: string }).text);

beforeEach(() => {
  vi.useFakeTimers({ now: 1_760_000_000_000 });
  saved();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the draft follows the text once the typing pauses, and at once when the chat is left', async () => {
  const chat = await open({ mediaKey: KEY }, 'Привет');
  expect(chat.text()).toBe('Привет');
  chat.type('Привет,');
  expect(chat.draft()).toBe('Привет');
  vi.advanceTimersByTime(PAUSE);
  chat.type('Привет, как');
  await chat.unmount();
  expect(chat.draft()).toBe('Привет, как');
  expect(saved()).toEqual(['Привет,', 'Привет, как']);
});

test('the newest text wins, wherever it was written', async () => {
  const chat = await open();
  chat.type('здесь');
  chat.fromElsewhere('раньше', Date.now() - 1);
  expect(chat.text()).toBe('здесь');
  chat.fromElsewhere('позже', Date.now() + 1);
  expect(chat.text()).toBe('позже');
  vi.advanceTimersByTime(PAUSE);
  expect([chat.draft(), saved()]).toEqual(['позже', []]);
});

test('editing a message leaves the draft alone, and it shows again afterwards', async () => {
  const chat = await open();
  chat.type('черновик');
  const edited: string[] = [];
  const editing = {
    editingText: 'сообщение',
    onEditTextChange: (text: string) => edited.push(text),
  };
  await chat.render(editing);
  chat.type('сообщение!');
  vi.advanceTimersByTime(PAUSE);
  expect([chat.text(), chat.draft()]).toEqual(['сообщение!', 'черновик']);
  expect(edited).toEqual(['сообщение', 'сообщение!']);

  chat.result.current.clear(true);
  await chat.render({ mediaKey: KEY });
  vi.advanceTimersByTime(PAUSE);
  expect([chat.text(), chat.draft(), saved()]).toEqual(['черновик', 'черновик', ['черновик']]);
});

test.each([
  ['nothing more', 'позже', ''],
  ['more', 'позже и ещё', ' и ещё'],
  ['something else', 'другое', 'другое'],
])('after a send that took a while, what was written since stays: %s', async (_, now, rest) => {
  const shown = await open();
  shown.type(now);
  shown.result.current.removeSent('позже');
  expect(shown.text()).toBe(rest);

  const left = await open();
  left.type(now);
  await left.unmount();
  left.result.current.removeSent('позже');
  expect(left.draft()).toBe(rest);
});

test('nothing comes back after a logout', async () => {
  const chat = await open();
  chat.type('тайна');
  chat.store.dispatch(authActions.loggedOut());
  await chat.unmount();
  expect([chat.draft(), saved()]).toEqual([undefined, []]);
});
