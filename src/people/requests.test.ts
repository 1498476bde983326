// @vitest-environment jsdom
import { fetchUser, getContacts, getUsers, searchUsers, searchUsersByHandle } from './requests';
import { usersActions } from './slice';
import { signedIn } from '../../test/signedIn';

let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  // One client for all tests, so people stay known from one to the next. The later tests bring
  // their own under ids such as 60 and 70 to 73.
  client = await signedIn(1);
});
afterAll(() => client.close());

/**
 * Reads the state at each call, so it shows what the latest dispatch left.
 */
const known = (id: number) => client.state().users.entities.get(id);

test('people come one by one, by list and as contacts', async () => {
  const { dispatch, sent } = client;
  await dispatch(fetchUser(3));
  expect(known(3)?.name).toBe('Елена Верескова');
  await dispatch(getUsers([4, 5]));
  expect([known(4), known(5)]).toMatchObject([{ id: 4 }, { id: 5 }]);
  await dispatch(getUsers([]));
  // One request, for 4 and 5: the single look-up goes out as 'getUser', and the empty list sends
  // nothing. The count relies on this test being the first.
  expect(sent('getUsers')).toHaveLength(1);

  const [first, second] = await dispatch(getContacts(2));
  // The arguments are limit and offset, so one contact from offset 1 is the second of the first
  // page.
  expect(await dispatch(getContacts(1, 1))).toEqual([second]);
  expect(known(first.id)).toMatchObject(first);
});

test('a look-up that says nothing of the photo leaves it, and one that names none takes it', async () => {
  const { dispatch, server } = client;
  const lia = { id: 73, name: 'Лия', avatar: 'lia.jpg', avatarLarge: 'l.jpg' };
  dispatch(usersActions.upsertOne(lia));
  // People may come as a record by id, as here, or as a list, as in the next answer.
  server.faults.answerNext('getUsers', { 73: { id: 73, name: 'Лия' } });
  await dispatch(getUsers([73]));
  // The answer has no `avatar` field, so both sizes of the photo stay.
  expect(known(73)).toEqual(lia);
  server.faults.answerNext('getUsers', [{ id: 73, avatar: null }]);
  await dispatch(getUsers([73]));
  // An explicit null removes the photo, the large one with it. The name wasn't in the answer and
  // stays.
  expect(known(73)).toEqual({ id: 73, name: 'Лия', avatar: null });
});

test('a found person has a name, whichever fields it comes in', async () => {
  const { dispatch, server } = client;
  const row = { id: 70, display_name: 'Ия', first_name: '', last_name: '', photo_small: 'ia.jpg' };
  const rows = [row, { ...row, id: 71, display_name: '', first_name: 'Ян', photo_small: '' }];
  // The id is good and only the texts have wrong types, so this row is kept with empty texts,
  // while null and the row with the id 'x' are dropped.
  const broken = { id: 72, display_name: {}, first_name: null, photo_small: 5 };
  server.faults.answerNext('globalUserSearch', [...rows, null, { id: 'x' }, broken]);
  const empty = { id: 72, display_name: '', first_name: '', last_name: '', photo_small: '' };
  expect(await dispatch(searchUsers('и'))).toEqual([...rows, empty]);
  expect(known(70)).toMatchObject({ name: 'Ия', avatar: 'ia.jpg' });
  // The name falls back to the first and last name, and an empty photo becomes null in the store.
  expect(known(71)).toMatchObject({ name: 'Ян', avatar: null });

  // No answer is queued here, so the server does its own search; 3 is the person whose name the
  // first test checked.
  expect((await dispatch(searchUsers('Вереск'))).map(({ id }) => id)).toContain(3);
});

test('a search by handle finds people only, and asks for those without a name', async () => {
  const { dispatch, server, sent } = client;
  // Known by name beforehand, so she needs no look-up, unlike 61.
  dispatch(usersActions.upsertOne({ id: 60, name: 'Ева', avatar: 'eva.jpg' }));
  const results = [
    { kind: 'bot', id: 301, handle: 'eva_bot' },
    { kind: 'user', id: 61, handle: 'evaaa' },
    { kind: 'user', id: 60, handle: 'eva_1' },
  ];
  server.faults.answerNext('searchHandles', { status: true, results });
  const row = { first_name: '', last_name: '' };
  // The look-up brings no name for 61, so the handle stands in for it. The order is that of the
  // search.
  expect(await dispatch(searchUsersByHandle('eva'))).toEqual([
    { ...row, id: 61, display_name: '@evaaa', photo_small: '', handle: 'evaaa' },
    { ...row, id: 60, display_name: 'Ева', photo_small: 'eva.jpg', handle: 'eva_1' },
  ]);
  // Neither the bot nor the person already named is asked for.
  expect(sent('getUsers').at(-1)).toEqual({ userIds: [61] });
});

test('blank searches ask nobody, and refused or broken answers change nothing', async () => {
  const { dispatch, server, sent, state } = client;
  const before = [state().users, sent('globalUserSearch').length, sent('searchHandles').length];
  expect(await dispatch(searchUsers('  '))).toEqual([]);
  expect(await dispatch(searchUsersByHandle(' '))).toEqual([]);
  // A refusal, a bare text, and a list without a single usable row.
  for (const reply of [{ status: false, errors: ['INTERNAL'] }, 'x' as never, [null, 5]]) {
    for (const type of [
      'globalUserSearch',
      'searchHandles',
      'getContacts',
      'getUser',
      'getUsers',
    ]) {
      // Queues one bad answer for each type; the five calls below use up one each.
      server.faults.answerNext(type, reply);
    }
    await dispatch(fetchUser(8));
    await dispatch(getUsers([8]));
    expect(await dispatch(getContacts())).toEqual([]);
    expect(await dispatch(searchUsersByHandle('eva'))).toEqual([]);
    expect(await dispatch(searchUsers('Ева'))).toEqual([]);
  }
  // The three rounds made one search of each sort apiece. With these 3 taken off, the counts equal
  // the earlier ones only if the blank searches sent nothing.
  expect([
    state().users,
    sent('globalUserSearch').length - 3,
    sent('searchHandles').length - 3,
  ]).toEqual(before);
});
