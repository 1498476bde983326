// @vitest-environment jsdom
import { resolveShortCode, shortCodeAction, inviteKeyFromCode, handleLinkPath } from './links';
import { signedIn } from '../../../test/signedIn';

/**
 * One signed-in app serves all tests that ask the server, so what one of them changes in its world
 * is still there for the next.
 */
let app: Awaited<ReturnType<typeof signedIn>>;

beforeAll(async () => {
  app = await signedIn(1);
});
afterAll(() => app.close());

/**
 * Goes through both halves: the thunk asks the server and sorts the reply into a target or a
 * reason, then shortCodeAction turns that into what the landing does.
 */
const actionFor = async (code: string) =>
  shortCodeAction(await app.dispatch(resolveShortCode(code)));

test('links to people, channels and groups', async () => {
  const { world } = app.server;
  const user = world.shareCodes.codeOf({ kind: 'user', id: 2 });
  expect(await actionFor(user)).toEqual({
    do: 'open',
    route: { pathname: '/(app)/user/[id]', params: { id: '2' } },
  });
  const channel = world.shareCodes.codeOf({ kind: 'channel', id: 201 });
  expect(await actionFor(channel)).toEqual({
    do: 'open',
    route: { pathname: '/(app)/channel/[id]', params: { id: '201' } },
  });
  // The expected action carries no route: join is the answer both for a roomInvite target and for
  // a code that the server can't resolve.
  world.groups.get(101)!.invitation = 'come-to-our-group';
  expect(await actionFor('come-to-our-group')).toEqual({ do: 'join' });
});

/**
 * Has no isWall, so the bare reply can't be read as a post and ends as join; the rows that spread
 * it add the flag.
 */
const post = { status: true, kind: 'post', postId: 7, channelId: 201 };

// A wall post needs an author above zero for its story route, or the link is dead. INTERNAL
// outweighs NOT_FOUND beside it, because the server may know the code after all. The kind
// 'constructor' is found on every plain object through its prototype, so it counts as unknown only
// while the lookup looks at own properties.
test.each([
  [
    { ...post, isWall: false },
    {
      do: 'open',
      route: { pathname: '/(app)/channel/[id]', params: { id: '201', post: '7' } },
    },
  ],
  [
    { ...post, isWall: true, authorId: 3 },
    {
      do: 'open',
      route: { pathname: '/(app)/story', params: { authors: '3', start: '3', post: '7' } },
    },
  ],
  [{ ...post, isWall: true }, { do: 'dead' }],
  [{ ...post, isWall: true, authorId: 0 }, { do: 'dead' }],
  // Whatever else isn't understood may still be an invitation to a group.
  [post, { do: 'join' }],
  [{ status: true, kind: 'channel', channelId: '201' }, { do: 'join' }],
  [{ status: true }, { do: 'join' }],
  [{ status: false, errors: ['NOT_FOUND'] }, { do: 'join' }],
  [{ kind: 'user', userId: 2 }, { do: 'join' }],
  [{ status: false, errors: ['NOT_FOUND', 'INTERNAL'] }, { do: 'retryable' }],
  [{ status: false, errors: ['OVERLOADED'], retryable: true }, { do: 'retryable' }],
  [{ status: true, kind: 'hologram' }, { do: 'outdated' }],
  [{ status: true, kind: 'constructor' }, { do: 'outdated' }],
])('%j', async (reply, action) => {
  // Has to be set before the code is resolved, as it replaces the answer to the next request of
  // that name.
  app.server.faults.answerNext('resolveShareLink', reply);
  expect(await actionFor('code')).toEqual(action);
});

test('without an answer the user can try again', async () => {
  // A lost answer must count as an error, not as an unknown code, or a cut line would send the
  // user to a group invitation.
  app.loseAnswer('resolveShareLink');
  expect(await actionFor('code')).toEqual({ do: 'retryable' });
});

test.each([
  ['ABCD2345', 'ABCD2345'],
  ['abcd-2345', 'ABCD2345'],
  ['a-bcd2345', 'ABCD2345'],
  ['abcd23456', null],
  ['ab-cd-234', null],
  ['abcd-234', null],
  ['ABCD2340', null],
  ['ABCD234L', null],
  ['', null],
  [undefined, null],
  [['ABCD2345', 'ABCD2345'], null],
])('%j', (code, key) => expect(inviteKeyFromCode(code)).toBe(key));

// The slashes and the question mark in the third name become %2F and %3F, so it stays one path
// segment; & and = inside start can't begin another parameter.
test.each([
  [{ handle: 'anna' }, '/u/anna'],
  [{ handle: 'news', post: '7' }, '/u/news?post=7'],
  [{ handle: 'a/../b?c', start: 'x&y=1', post: '7' }, '/u/a%2F..%2Fb%3Fc?start=x%26y%3D1&post=7'],
])('%j', (link, path) => expect(handleLinkPath(link)).toBe(path));
