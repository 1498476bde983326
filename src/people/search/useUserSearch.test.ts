// @vitest-environment jsdom
import { act } from 'react';

import { loadTimeline } from '@/chats/timeline';
import { connectionActions } from '@/store/connectionSlice';

import { useContactHints } from './useContactHints';
import { useUserSearch } from './useUserSearch';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

// One story in steps, each starting from the text and results that the step before has left.
test('people and bots are found, and told from strangers', async () => {
  const app = await signedIn(1);
  // `useFound` sends nothing until the store says it is connected.
  app.dispatch(connectionActions.setStatus('connected'));
  // Brings in the chats, from which both the known people and the "в ваших чатах" hint are taken.
  await app.dispatch(loadTimeline());
  const hook = await renderHook(app.store, () => ({
    ...useUserSearch({ includeBots: true }),
    ...useContactHints(),
  }));
  const now = () => hook.result.current;
  const type = (text: string) => act(async () => now().onChangeText(text));
  const found = () => now().results.map(({ display_name }) => display_name);

  // Trimmed, this is one letter, less than the two a search needs, so no request goes out.
  await type(' м');
  expect([found(), app.sent('globalUserSearch')]).toEqual([[], []]);

  // Those with whom there are chats don't wait for the server.
  app.server.faults.holdAnswers('globalUserSearch');
  await type('макс');
  expect(found()).toEqual(['Максим Дроздов']);
  expect(now().subtitle(now().results[0])).toMatch(/^@max_\w+ · в ваших чатах$/);

  // The answer to a text that no longer stands in the field is for nobody.
  await type('@pol');
  await vi.waitFor(() => expect(now().bots).toMatchObject([{ display_name: 'Поливайка' }]));
  // The late answer to "макс" arrives only now; the change of text has already marked it as
  // overtaken, so it doesn't replace the bots.
  await act(async () => app.server.faults.releaseAnswers('globalUserSearch'));
  expect(now()).toMatchObject({ loading: false, results: [], bots: [{ kind: 'bot' }] });

  // Empty text isn't searchable, so the bots found last go together with the query.
  await act(async () => now().reset());
  expect(now()).toMatchObject({ query: '', results: [], bots: [] });

  const row = { id: 999, display_name: 'Х', first_name: '', last_name: '', photo_small: '' };
  // 1 600 000 000 seconds after 1970 falls in 2020, while 5 is expected to give no year and so no
  // line.
  const told = [{}, { joined_date: 1_600_000_000 }, { joined_date: 5 }, { handle: 'x' }];
  expect(told.map((more) => now().subtitle({ ...row, ...more }))).toEqual([
    null,
    'на Зелори с 2020',
    null,
    '@x',
  ]);
  // Only 2 has a chat. The strangers keep the order they came in, 999 before 998.
  expect(
    now()
      .sortKnownFirst([row, { id: 2 }, { id: 998 }])
      .map(({ id }) => id),
  ).toEqual([2, 999, 998]);
  await hook.unmount();
  await app.close();
});
