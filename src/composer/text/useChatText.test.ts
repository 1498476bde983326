// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { Messenger } from '@/lib/messenger';
import { draftReceived, flushDraftSave } from '@/messages/drafts/requests';
import { draftsActions } from '@/messages/drafts/slice';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { useChatText } from './useChatText';
import { renderHook } from '../../../test/renderHook';

const KEY = 'user:7';
/**
 * Milliseconds on the fake clock, enough for typed text to reach the draft in the store and for
 * that draft to be sent.
 */
const PAUSE = 2000;

type Props = Parameters<typeof useChatText>[0];

/**
 * A given draft has to be in the store before the hook renders, because the editor takes its first
 * text from there. Its date of 1 makes it older than whatever a test types. Passing a store in
 * lets a second opening find what the first one left.
 */
const open = async (props: Props = { mediaKey: KEY }, draft?: string, store = createStore()) => {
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
vi.spyOn(Messenger, 'getConnectedToken').mockReturnValue('token');
/**
 * Reading empties the list: each call returns only the texts sent since the one before.
 */
const saved = () => send.mock.calls.splice(0).map(([, draft]) => (draft as { text: string }).text);

beforeEach(() => {
  vi.useFakeTimers({ now: 1_760_000_000_000 });
  // Drops what the flush after the previous test may have sent.
  saved();
});
afterEach(() => {
  // Runs while the clock is still fake, so that no pending save is carried over into the next
  // test.
  flushDraftSave(KEY);
  vi.useRealTimers();
});

test('the draft follows the text once the typing pauses, and at once when the chat is left', async () => {
  const chat = await open({ mediaKey: KEY }, 'Привет');
  expect(chat.text()).toBe('Привет');
  chat.type('Привет,');
  expect(chat.draft()).toBe('Привет');
  vi.advanceTimersByTime(PAUSE);
  // No pause follows this text, so only the unmounting can bring it into the draft.
  chat.type('Привет, как');
  await chat.unmount();
  expect(chat.draft()).toBe('Привет, как');
  expect(saved()).toEqual(['Привет,', 'Привет, как']);
});

test('the newest text wins, wherever it was written', async () => {
  const chat = await open();
  chat.type('здесь');
  // The fake clock stands still between advances, so one millisecond either way is enough to make
  // a text older or newer than the typed one.
  chat.fromElsewhere('раньше', Date.now() - 1);
  expect(chat.text()).toBe('здесь');
  chat.fromElsewhere('позже', Date.now() + 1);
  expect(chat.text()).toBe('позже');
  vi.advanceTimersByTime(PAUSE);
  // Nothing is sent: the typed text lost before its pause was over, and the one that won came from
  // elsewhere.
  expect([chat.draft(), saved()]).toEqual(['позже', []]);
});

test('a text that is sent elsewhere by a clock ahead takes no letter away here', async () => {
  const chat = await open();
  chat.type('Привет');
  // Now the store holds 'Привет' while the field goes on to 'Привет, я'. The empty text, dated an
  // hour ahead, may beat the draft but not the letters that the store hasn't seen.
  chat.result.current.tellNow();
  chat.type('Привет, я');
  const gone = { chatId: 7, chatType: 'user', text: '', date: Date.now() + 3_600_000 } as const;
  chat.store.dispatch(draftReceived(gone));
  expect(chat.text()).toBe('Привет, я');
});

test('a text leaves when its draft is gone elsewhere, unless somebody is writing on', async () => {
  const chat = await open({ mediaKey: KEY }, 'Привет');
  chat.type('Привет, я');
  chat.store.dispatch(draftsActions.setAll([]));
  expect(chat.text()).toBe('Привет, я');
  vi.advanceTimersByTime(PAUSE);
  expect(chat.draft()).toBe('Привет, я');
  // The same action as before, but this time the field holds nothing that the draft didn't have,
  // so the text goes with it.
  chat.store.dispatch(draftsActions.setAll([]));
  expect(chat.text()).toBe('');
});

test('editing a message leaves the draft alone, and it shows again afterwards', async () => {
  const chat = await open();
  chat.type('черновик');
  const edited: string[] = [];
  const editing = {
    editingText: 'сообщение',
    onEditTextChange: (text: string) => edited.push(text),
  };
  // Without a media key the field lets go of the draft, and stopping that link stores 'черновик'
  // although no pause has passed.
  await chat.render(editing);
  chat.type('сообщение!');
  vi.advanceTimersByTime(PAUSE);
  expect([chat.text(), chat.draft()]).toEqual(['сообщение!', 'черновик']);
  // The first entry is told on opening, before anything is typed.
  expect(edited).toEqual(['сообщение', 'сообщение!']);

  // Empties only the edited text; the draft's text was kept aside when the editing began and is
  // written back when it ends.
  chat.result.current.clear(true);
  await chat.render({ mediaKey: KEY });
  vi.advanceTimersByTime(PAUSE);
  expect([chat.text(), chat.draft(), saved()]).toEqual(['черновик', 'черновик', ['черновик']]);
});

// The number says how many characters have gone. With 5 of 'позже и ещё' sent, 'и ещё' comes back,
// without the space before it.
test.each([
  ['sent', 5, 'позже', ''],
  ['refused', 0, 'позже', 'позже'],
  ['sent but for its end', 5, 'позже и ещё', 'и ещё'],
])('a text that waits for its answer is out of the way, then %s', async (_, sent, was, is) => {
  const shown = await open();
  shown.type(was);
  shown.result.current.tellNow();
  const settle = shown.result.current.setAside();
  expect([shown.text(), shown.draft()]).toEqual(['', '']);
  settle(sent);
  vi.advanceTimersByTime(PAUSE);
  expect([shown.text(), shown.draft()]).toEqual([is, is]);

  shown.type(was);
  shown.result.current.tellNow();
  const settleLate = shown.result.current.setAside();
  // Written while the answer is awaited. What comes back goes in front of it on a line of its own,
  // as in 'позже\nдальше'; when nothing comes back, no line break is added.
  shown.type('дальше');
  settleLate(sent);
  vi.advanceTimersByTime(PAUSE);
  const both = is ? `${is}\nдальше` : 'дальше';
  expect([shown.text(), shown.draft()]).toEqual([both, both]);
});

test.each([
  ['sent', 5, '', ''],
  ['sent', 5, 'ещё', 'ещё'],
  ['refused', 0, '', 'позже'],
  ['refused', 0, 'ещё', 'позже\nещё'],
])('a text that waits stays away when its chat is opened anew, then %s', async (...facts) => {
  const [, sent, typed, expected] = facts;
  const left = await open();
  left.type('позже');
  left.result.current.tellNow();
  const settle = left.result.current.setAside();
  await left.unmount();
  // The waiting text has been sent as a draft, but no empty one after it, although the field was
  // emptied.
  expect(saved()).toEqual(['позже']);

  const anew = await open(undefined, undefined, left.store);
  expect(anew.text()).toBe('');
  anew.type(typed);
  // This function belongs to the hook that was unmounted. It works through the store, so the rest
  // of the text still reaches the field that is open now, and without a pause.
  settle(sent);
  expect([anew.text(), anew.draft()]).toEqual([expected, expected]);
});

test.each([
  ['before it was opened', true, 'Привет'],
  ['meanwhile', false, undefined],
])('what was typed last in a chat that was deleted %s', async (_, isBefore, draft) => {
  // The store is made here rather than in `open`, so that the deletion can come before the hook is
  // rendered. Only a deletion during the hook's life keeps the last text from being stored.
  const store = createStore();
  const deleteIt = () =>
    store.dispatch(chatsActions.removeDialog({ id: 7, type: 'user', origin: 'here' }));
  if (isBefore) deleteIt();
  const chat = await open(undefined, undefined, store);
  chat.type('Привет');
  if (!isBefore) deleteIt();
  await chat.unmount();
  expect(chat.draft()).toBe(draft);
});

test('nothing comes back after a logout', async () => {
  const chat = await open();
  chat.type('тайна');
  // The text hasn't reached the draft yet, so leaving the chat is the moment when it could be
  // written into a store whose session is over.
  chat.store.dispatch(authActions.loggedOut());
  await chat.unmount();
  expect([chat.draft(), saved()]).toEqual([undefined, []]);
});
