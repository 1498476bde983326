/*
 * Checks how media server identities become a list of users, how that list keeps its order when it
 * changes, and who becomes the main participant.
 */
import { expect, it } from 'vitest';

import {
  buildCallRoster,
  livekitUserId,
  resolveMainParticipant,
  stableRosterOrder,
} from './roster';

// The twenty digits exceed the safe integers, so they give null rather than a rounded id.
it.each([
  ['42', 42],
  ['42:device', 42],
  ['007:a:b', 7],
  ['', null],
  ['abc:42', null],
  ['-1:x', null],
  ['4.5', null],
  ['12345678901234567890', null],
])('the identity %j belongs to %s', (identity, uid) => expect(livekitUserId(identity)).toBe(uid));

const inRoom = (...identities: string[]) =>
  buildCallRoster(identities.map((identity, place) => ({ identity, isLocal: place === 0 })));
const uids = (roster: { uid: number }[]) => roster.map(({ uid }) => uid);

// '7:b' loses to the earlier '7:a', and 'x' has no user id.
it('somebody with two devices is one participant', () =>
  expect(inRoom('7:a', '7:b', 'x', '8')).toEqual([
    { uid: 7, identity: '7:a', isLocal: true },
    { uid: 8, identity: '8', isLocal: false },
  ]));

// In the first case 3, 1 and 2 keep their old order although the room lists 3 last, and the new 4
// follows them.
it.each([
  [
    ['1', '2', '4', '3'],
    [3, 1, 2, 4],
  ],
  [
    ['2', '5'],
    [2, 5],
  ],
  [[], []],
])('after 3, 1, 2 the roster of %j is %j', (identities, order) =>
  expect(uids(stableRosterOrder(inRoom('3', '1', '2'), inRoom(...identities)))).toEqual(order),
);

it('takes the identity and device that a user has now', () =>
  expect(stableRosterOrder(inRoom('3:old'), inRoom('1', '3:new'))[0].identity).toBe('3:new'));

it.each([
  ['5', 7, '5'],
  [null, 7, '7'],
  [null, null, null],
])('pinned %s and shown to all %s: %s', (pinned, spotlight, main) =>
  expect(resolveMainParticipant(pinned, spotlight)).toBe(main),
);
