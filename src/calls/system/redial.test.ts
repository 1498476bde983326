/*
 * Drives Redial against a real store, with the messenger and the call log replaced by spies.
 * Requests end up as lines in `sent` and log entries as lines in `told`, so each test reads as a
 * list of what was asked and reported. Fake timers stand in for the wait for sign-in and
 * connection. The order of calls within a test matters, because Redial remembers numbers it has
 * searched for in vain.
 */
import { Messenger } from '@/lib/messenger';
import { usersActions } from '@/people/slice';
import type { User } from '@/people/types';
import { authActions } from '@/session/slice';
import { connectionActions } from '@/store/connectionSlice';
import { createStore } from '@/store/store';

import { Redial } from './redial';
import * as clientLog from '../../lib/clientLog';

const ILYA = { id: 2, name: 'Илья', phone: '+70000000002' };
const VERA = { id: 3, name: 'Вера', phone: '+70000000003' };

let contacts: User[];
let sent: string[];
let told: string[];

beforeEach(() => {
  vi.useFakeTimers();
  [contacts, sent, told] = [[], [], []];
  vi.spyOn(Messenger, 'emit').mockImplementation(async (_, payload) => {
    const { type, ...fields } = payload as { type: string; offset: number };
    // Values go in the payload's own order, without objects and nulls, so a page request reads
    // "getContacts 0 200".
    sent.push(
      [type, ...Object.values(fields).filter((value) => typeof value !== 'object')].join(' '),
    );
    // Cuts pages as a server would: 1200 contacts fill each page up to the limit, a single one
    // gives a short page that ends the search.
    if (type === 'getContacts') return contacts.slice(fields.offset, fields.offset + 200);
    return { error: 'BUSY' };
  });
  vi.spyOn(clientLog, 'captureCallDiag').mockImplementation((_, message, context) => {
    told.push([message, ...Object.values(context)].join(' '));
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const signIn = ({ dispatch }: ReturnType<typeof createStore>) => {
  // Redial waits for both a user and a connection, so either dispatch alone would leave follow
  // pending.
  dispatch(authActions.tokenReceived({ jwt: '', userId: 1 }));
  dispatch(connectionActions.setStatus('connected'));
};

const start = (known: User[] = []) => {
  const store = createStore();
  store.dispatch(usersActions.upsertMany(known));
  const phones = new Map<number, string>();
  const redial = new Redial(store, phones);
  const follow = (handle: string, hasVideo = false) =>
    redial.follow({ handle, handleType: /^\+/.test(handle) ? 'phoneNumber' : 'unknown', hasVideo });
  return { store, phones, redial, follow };
};
/**
 * Keeps callStart with its first three values and drops the rest; lines of other types stay whole.
 */
const dialled = () => sent.map((line) => line.replace(/^(callStart \S+ \S+ \S+) .*/, '$1'));

test('whoever is picked in the list of calls is called, by chat or by number', async () => {
  const { store, follow } = start([ILYA, VERA]);
  signIn(store);
  await follow('group:15', true);
  await follow('+7 000 000-00-02');
  expect(dialled()).toEqual(['callStart 15 group video', 'callStart 2 user audio']);
});

test('a number is looked for among the contacts, once for each user', async () => {
  const { store, redial, follow } = start();
  signIn(store);
  const unknown = 'call.intentRedialPhoneUnresolved 0002';
  await follow(ILYA.phone);
  expect([sent, told]).toEqual([['getContacts 0 200'], [unknown]]);
  // Nobody came, maybe because of the line: the next time they are asked for again.
  contacts = Array.from({ length: 1200 }, (_, index) => ({ id: 100 + index }));
  // The 1200 contacts have no phone numbers, so the search runs to its limit of 1000, five pages
  // of 200. It did bring contacts, so the number is now remembered as unknown.
  await follow(ILYA.phone);
  expect(sent.slice(1)).toEqual(
    [0, 200, 400, 600, 800].map((offset) => `getContacts ${offset} 200`),
  );
  // Although the contact exists now, the remembered number is answered without a request: 1 + 5
  // requests so far, still 6.
  contacts = [ILYA];
  await follow(ILYA.phone);
  expect([sent.length, told]).toEqual([6, [unknown, unknown, unknown]]);
  redial.forget();
  await follow(ILYA.phone);
  expect(dialled().slice(6)).toEqual(['getContacts 0 200', 'callStart 2 user audio']);
});

test('the number of an earlier caller counts, unless they have another one by now', async () => {
  const { store, phones, follow } = start([{ ...ILYA, phone: '+70000000009' }]);
  signIn(store);
  phones.set(ILYA.id, ILYA.phone).set(VERA.id, VERA.phone);
  await follow(VERA.phone);
  expect(dialled()).toEqual(['callStart 3 user audio']);
  // The store has another number for this user, ending in 0009, which outweighs the one kept from
  // the earlier call.
  await follow(ILYA.phone);
  expect(told).toEqual(['call.intentRedialPhoneUnresolved 0002']);
  // Two users now claim one number, so nobody is called and both the ambiguity and the failure are
  // logged.
  phones.set(4, VERA.phone);
  await follow(VERA.phone);
  expect(told.slice(1)).toEqual([
    'call.intentRedialPhoneAmbiguous 2',
    'call.intentRedialPhoneUnresolved 0003',
  ]);
});

test('a tap that starts the app waits for the connection, but not for ever', async () => {
  const { store, follow } = start();
  // Not awaited, since the promise settles only once the store changes or the fake clock moves.
  void follow('user:2');
  await vi.advanceTimersByTimeAsync(14_000);
  expect(sent).toEqual([]);
  signIn(store);
  await vi.advanceTimersByTimeAsync(0);
  expect(dialled()).toEqual(['callStart 2 user audio']);

  const late = start();
  void late.follow('user:2');
  // Exactly the limit: the timer has fired, so the sign-in that follows no longer starts a call.
  await vi.advanceTimersByTimeAsync(15_000);
  signIn(late.store);
  // Handles are parsed before any waiting, so an unreadable one is reported at once.
  await late.follow('nobody');
  expect(sent).toHaveLength(1);
  expect(told).toEqual([
    'call.intentRedialNotReady 15000',
    'call.intentRedialUnknownHandle unknown 6 chars',
  ]);
});
