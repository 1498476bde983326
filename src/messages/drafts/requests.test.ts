// @vitest-environment jsdom
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { resetData } from '@/store/rootReducer';
import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';

import { draftCleared, draftEdited, draftForgotten, flushDraftSave, loadDrafts } from './requests';
import { draftsActions } from './slice';
import { startServer, type LocalServer } from '../../../server/start';

const KEY = 'user:7';
/**
 * Saved dates are checked as offsets from this moment, so an edit made one second later shows as
 * 1000.
 */
const START = 1_760_000_000_000;

const store = createStore();
const heldText = () => store.getState().drafts.byChat[KEY]?.text;

describe('saving', () => {
  const send = vi.spyOn(Messenger, 'send');
  // `splice(0)` takes the recorded calls away, so each use tells what went out since the one
  // before.
  const saved = () =>
    send.mock.calls.splice(0).map(([, payload]) => {
      const { text, date } = payload as { text: string; date: number };
      return [text, date - START];
    });

  beforeEach(() => {
    store.dispatch(resetData());
    send.mockReturnValue();
    // `save` gives up without a token, so this stands for an open connection while `send` itself
    // does nothing.
    vi.spyOn(Messenger, 'getConnectedToken').mockReturnValue('token');
    vi.useFakeTimers({ now: START });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  test('waits for a pause and sends the time of the last edit', () => {
    // The edits fall at 0, 500 and 1000 ms, and each replaces the timer of the one before. The
    // last timer is due at 2500: the loop ends at 1500, 999 more give 2499 and nothing sent, and
    // one more sends 'abc' with the date of its edit, 1000, not that of the sending.
    for (const text of ['a', 'ab', 'abc']) {
      store.dispatch(draftEdited(KEY, text));
      vi.advanceTimersByTime(500);
    }
    vi.advanceTimersByTime(999);
    expect(saved()).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(saved()).toEqual([['abc', 1000]]);
    expect(store.getState().drafts.byChat[KEY]).toEqual({ text: 'abc', date: START + 1000 });
  });

  // Each row has a name, the way of leaving, the saves expected as text and offset, and the text
  // then held. Clearing takes the clock's 100, as that is later than the held 5 + 1. A logout
  // drops the edit with its timer but leaves the store alone, hence 'abc'.
  test.each([
    ['leaving the chat saves at once', () => flushDraftSave(KEY), [['abc', 5]], 'abc'],
    ['sending empties it at once', () => store.dispatch(draftCleared(KEY)), [['', 100]], ''],
    ['a deleted chat saves nothing', () => store.dispatch(draftForgotten(KEY)), [], ''],
    ['a logout saves nothing', endSession, [], 'abc'],
  ])('%s', (_, leave, expected, text) => {
    store.dispatch(draftEdited(KEY, 'abc', START + 5));
    vi.advanceTimersByTime(100);
    leave();
    // Well past the 1500 ms delay, and followed by another flush: a timer left running or an edit
    // still waiting would show up as an extra save.
    vi.advanceTimersByTime(5000);
    flushDraftSave(KEY);
    expect(saved()).toEqual(expected);
    expect(heldText()).toBe(text);
  });
});

describe('loading', () => {
  let server: LocalServer;

  beforeAll(async () => {
    // The spies of the suite above would otherwise go on swallowing what is sent; from here on a
    // real local server answers.
    vi.restoreAllMocks();
    server = await startServer({ quiet: true });
    Object.assign(config, { socketUrl: server.url });
    await Messenger.authenticated(server.tokenFor(1));
  });
  afterAll(async () => {
    Messenger.logout();
    await server.close();
  });

  test('brings back what was saved; anything but a list changes nothing', async () => {
    store.dispatch(draftEdited(KEY, 'Привет'));
    flushDraftSave(KEY);
    // Empties the store, so the text seen after loading can have come from nowhere but the
    // server's list.
    store.dispatch(draftsActions.setAll([]));
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('Привет');

    // An answer that isn't a list makes `readDrafts` return before it compares or replaces
    // anything.
    server.faults.answerNext('getDrafts', { status: true });
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('Привет');

    store.dispatch(draftCleared(KEY));
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('');
    expect(server.complaints).toEqual([]);
  });

  test('what was written without a connection reaches the server with the next one', async () => {
    // The token is still there, so the edit counts as handed over though the server never gets it.
    // The list then shows nothing as new as the edit, which therefore stays in `edits`, and
    // `loadDrafts` sends it again.
    const lost = vi.spyOn(Messenger, 'send').mockReturnValue();
    store.dispatch(draftEdited(KEY, 'В метро'));
    flushDraftSave(KEY);
    lost.mockRestore();
    const loading = store.dispatch(loadDrafts());
    // Written while the list is on its way, so the list can't have it; `setAll` keeps it because
    // its chat is named as unsaved.
    store.dispatch(draftEdited('user:8', 'Тем временем'));
    await loading;
    expect(heldText()).toBe('В метро');
    expect(store.getState().drafts.byChat['user:8']?.text).toBe('Тем временем');

    store.dispatch(draftsActions.setAll([]));
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('В метро');
  });

  test('one larger than the server takes stays whole on the device, and the line holds', async () => {
    const { socket } = Messenger;
    // The letter takes two bytes in UTF-8, which makes 1.2 million bytes in all.
    const text = 'ы'.repeat(600_000);
    store.dispatch(draftEdited('user:9', text));
    flushDraftSave('user:9');
    // The flush has cleared the timer, so each load tries the save again and must be turned back
    // by `canCarry` each time.
    for (let connection = 0; connection < 2; connection++) await store.dispatch(loadDrafts());
    expect(store.getState().drafts.byChat['user:9']?.text).toBe(text);
    expect(Messenger.getConnectedToken()).not.toBeNull();
    expect(Messenger.socket).toBe(socket);
    // `edits` outlives a single test, so the huge text would be tried again in those that follow.
    store.dispatch(draftCleared('user:9'));
  });

  test('a draft that another device has sent meanwhile stays away', async () => {
    const written = Date.now();
    store.dispatch(draftEdited(KEY, 'Уже отправлено', written));
    flushDraftSave(KEY);
    const { drafts } = server.world.people.get(1)!;
    // Were the save still on its way, it could arrive after the next line and undo what the other
    // device did.
    await vi.waitFor(() => expect(drafts.get(KEY)?.date).toBe(written));
    // One millisecond later is enough: the edit had been handed over, so `outlasts` lets the empty
    // text win.
    drafts.set(KEY, { text: '', date: written + 1 });
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('');
  });

  test('what is typed after a text was sent by a clock that is ahead stays', async () => {
    const { drafts } = server.world.people.get(1)!;
    // An hour ahead. Once loaded, this date is held, and `nextDate` gives the next edit that date
    // plus one; by the clock alone it would look an hour older than the empty text.
    drafts.set(KEY, { text: '', date: Date.now() + 3_600_000 });
    await store.dispatch(loadDrafts());
    store.dispatch(draftEdited(KEY, 'Из настоящего'));
    flushDraftSave(KEY);
    await vi.waitFor(() => expect(drafts.get(KEY)?.text).toBe('Из настоящего'));
    await store.dispatch(loadDrafts());
    expect(heldText()).toBe('Из настоящего');
  });
});
