// @vitest-environment jsdom
import { act } from 'react';

import { connectionActions, type ConnectionStatus } from '@/store/connectionSlice';

import { useServerSearch } from './useServerSearch';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

/**
 * The order is that of the counts in `asked`.
 */
const REQUESTS = ['globalUserSearch', 'searchHandles', 'searchNativeChannels'];

let app: Awaited<ReturnType<typeof signedIn>>;
let search: Awaited<ReturnType<typeof renderHook<[string], ReturnType<typeof useServerSearch>>>>;

beforeEach(async () => {
  app = await signedIn(1);
  // Searches wait for a connection, so without this no answer would come.
  app.dispatch(connectionActions.setStatus('connected'));
  search = await renderHook(app.store, useServerSearch, '');
});
afterEach(async () => {
  await search.unmount();
  await app.close();
});

/**
 * Counts from the sign-in on, so the numbers add up over all searches of a test.
 */
const asked = () => REQUESTS.map((type) => app.sent(type).length);
const setStatus = (status: ConnectionStatus) =>
  act(async () => void app.dispatch(connectionActions.setStatus(status)));
const settle = () => act(() => aMoment(20));
/**
 * Waits until the finding carries this very text. The loop has no limit of its own: an answer that
 * never comes ends in the test's timeout.
 */
const answered = async (query: string) => {
  while (search.result.current.found.query !== query) await settle();
  expect(search.result.current.loading).toBe(false);
};
const titles = () => {
  const { people, channels, bots } = search.result.current.found;
  return [
    ...people.map(({ display_name }) => display_name),
    ...channels.map(({ title }) => title),
    ...bots.map(({ display_name }) => display_name),
  ];
};

test('people, channels and bots are found, by name and by handle', async () => {
  await search.render('в ');
  expect([asked(), search.result.current.loading]).toEqual([[0, 0, 0], false]);

  await search.render('вет');
  expect(search.result.current.loading).toBe(true);
  await answered('вет');
  expect(titles()).toEqual(['Ольга Ветлугина']);

  await search.render('@pol');
  await answered('@pol');
  expect(titles()).toEqual(['Поливайка']);
  expect(app.sent('searchHandles').at(-1)).toEqual({ prefix: 'pol' });
  expect(app.sent('searchNativeChannels').at(-1)).toEqual({ query: '@pol' });
});

test('an answer that was overtaken is dropped, and the one before it stays until the next', async () => {
  await search.render('вет');
  await answered('вет');

  // Holding back one of the requests is enough to keep the whole finding for "тимур" from
  // completing.
  app.server.faults.holdAnswers('globalUserSearch');
  await search.render('тимур');
  await settle();
  expect([titles(), search.result.current.loading]).toEqual([['Ольга Ветлугина'], true]);

  await search.render('@max');
  await answered('@max');
  app.server.faults.releaseAnswers('globalUserSearch');
  await settle();
  expect(titles()).toEqual(['Максим Дроздов']);

  await search.render('@');
  expect([titles(), search.result.current.loading]).toEqual([[], false]);
  expect(asked()).toEqual([2, 4, 3]);
});

test('without a connection the search waits for it, instead of finding nothing', async () => {
  await search.render('вет');
  await answered('вет');
  await setStatus('disconnected');
  await search.render('тимур');
  await settle();
  // Unlike while an answer is on its way, the earlier finding doesn't stay here.
  expect([titles(), search.result.current.loading]).toEqual([[], true]);

  await setStatus('connected');
  await answered('тимур');
  expect(titles()).toEqual(['Тимур Валеев']);
  // One request of each type per text: the wait itself sends nothing extra.
  expect(asked()).toEqual([2, 2, 2]);
});
