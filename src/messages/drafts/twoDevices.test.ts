// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../../server/start';
import { aMoment } from '../../../test/aMoment';
import { startClient } from '../../../test/client';

const KEY = 'user:2';
const HOUR = 3_600_000;

let server: LocalServer;
const devices: { close: () => void }[] = [];

beforeEach(async () => {
  server = await startServer({ quiet: true });
});
afterEach(async () => {
  vi.useRealTimers();
  // `splice(0)` also empties the list, so the next test doesn't close these devices again.
  for (const device of devices.splice(0)) device.close();
  await server.close();
  expect(server.complaints).toEqual([]);
});

/**
 * Given the storage of an earlier device, the new one acts as the next run of the app on it.
 */
const start = async (storage?: Map<string, string>) => {
  const device = await startClient(
    server,
    async () => ({
      ...(await import('./requests')),
      ...(await import('@/session/connect')),
    }),
    storage,
  );
  // Noted before it connects, so that it gets closed even if opening fails.
  devices.push(device);
  await device.openAs(1);
  const { api, dispatch, state } = device;
  return {
    ...device,
    text: () => state().drafts.byChat[KEY]?.text ?? '',
    // Flushing spares the wait for a pause in the typing. Without a connection the flush sends
    // nothing, and the edit waits.
    write(text: string) {
      dispatch(api.draftEdited(KEY, text));
      api.flushDraftSave(KEY);
    },
    send: () => dispatch(api.draftCleared(KEY)),
    leave: () => device.close(),
    comeBack: () => dispatch(api.connectAuthenticated(server.tokenFor(1))),
  };
};

const saves = () => server.received.filter(({ type }) => type === 'saveDraft').length;
const asked = () => server.received.filter(({ type }) => type === 'getDrafts').length;

/** Long enough for whatever a new connection brings about. */
const settled = async () => {
  // No count equals -1, so it waits at least once; it ends when 60 ms have passed without a new
  // message.
  let count = -1;
  while (count !== server.received.length) {
    count = server.received.length;
    await aMoment(60);
  }
};

test('a draft that was sent from another device meanwhile is gone, and nothing goes out again', async () => {
  const phone = await start();
  const tablet = await start();
  phone.write('Привет');
  await vi.waitFor(() => expect(tablet.text()).toBe('Привет'));
  await settled();
  const before = saves();

  phone.leave();
  tablet.send();
  await settled();
  const lists = asked();
  await phone.comeBack();
  // The server may be quiet before the phone has asked for the list, and `settled` alone could end
  // too early.
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(lists));
  await settled();
  // The one save more is the tablet's empty text. The phone's own edit was confirmed by the list
  // and forgotten before it left, so it has nothing to send.
  expect([phone.text(), saves()]).toEqual(['', before + 1]);

  // Some servers forget what was sent instead of listing it as empty.
  phone.write('Ещё');
  await settled();
  phone.leave();
  // With no edit waiting on the phone, a text that the list lacks is dropped. The second save
  // counted below is the phone's 'Ещё'.
  server.world.people.get(1)!.drafts.clear();
  await phone.comeBack();
  await settled();
  expect([phone.text(), saves()]).toEqual(['', before + 2]);
});

test('what was written on without a connection outlives its sending elsewhere', async () => {
  const phone = await start();
  const tablet = await start();
  phone.write('Привет');
  await vi.waitFor(() => expect(tablet.text()).toBe('Привет'));
  await settled();
  phone.leave();
  // A new edit that was never handed over. It meets an empty text on the server, so `outlasts`
  // keeps it, and it is dated anew, one past the server's version.
  phone.write('Привет, и вот ещё что');
  tablet.send();
  await settled();
  await phone.comeBack();
  await vi.waitFor(() => expect(tablet.text()).toBe('Привет, и вот ещё что'));
  expect(phone.text()).toBe('Привет, и вот ещё что');
});

test('a clock that was ahead costs no text', async () => {
  const phone = await start();
  const now = Date.now();
  // Fakes nothing but `Date`, so that timers go on running for the connection and for `settled`.
  vi.useFakeTimers({ toFake: ['Date'], now: now + HOUR });
  phone.write('Из будущего');
  await settled();
  vi.setSystemTime(now);
  // The clock is back, but the held date is an hour ahead; this text gets that date plus one and
  // so still counts as newer.
  phone.write('Из настоящего');
  await settled();
  phone.leave();
  await phone.comeBack();
  await settled();
  expect(phone.text()).toBe('Из настоящего');

  // The next run doesn't know yet how far ahead the clock had been.
  vi.setSystemTime(now + HOUR);
  phone.send();
  await settled();
  phone.leave();
  vi.setSystemTime(now);
  // Written after the line was closed, so it exists in this device's memory and storage but not on
  // the server.
  phone.write('В метро');
  const next = await start(phone.storage);
  // `waitFor` gives up after a second by default, while a text that has to be dated anew goes out
  // only after `SAVE_DELAY_MS`, 1.5 seconds.
  await vi.waitFor(
    () => expect(server.world.people.get(1)!.drafts.get(KEY)?.text).toBe('В метро'),
    4000,
  );
  expect(next.text()).toBe('В метро');
});
