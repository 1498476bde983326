/*
 * Runs lists of actions through the calls reducer and checks the state they leave: the current
 * call, its rights and media, the arrangement of its view, and the calls that run in chats. Small
 * builders fill in an action about call 'a', so a case spells out just what matters to it. `after`
 * folds actions over the initial state, and `shown` shortens the current call to a string for the
 * tables. Many cases turn on `seq`, the number that tells newer facts from stale ones.
 */
import type { UnknownAction } from '@reduxjs/toolkit';

import { toActiveChatCall } from './control/chatCalls';
import { callsActions, callsReducer, DEFAULT_CALL_VIEW } from './slice';
import type { CallSnapshot } from './types';

const {
  accepted,
  acceptGranted,
  chatCallEnded,
  chatCallsSynced,
  chatCallStarted,
  dismissEnded,
  ended,
  incoming,
  joinPreviewOpened,
  left,
  mediaChanged,
  moderatorChanged,
  noticeRaised,
  outgoingStarted,
  ownMediaChosen,
  p2pFellBack,
  participantRemoved,
  peerRinging,
  rightsSynced,
  ringDismissed,
  ringExpired,
  setHiddenSelf,
  setParticipantPanelOpen,
  setPinned,
  setViewMode,
  setViewPage,
  spotlightChanged,
  stateSynced,
  systemRingReported,
  toggleHiddenVideo,
  tombstone,
} = callsActions;

const ANNA = 7;
/**
 * Passed as `ownUserId`, which is how the reducer can tell an answer by this user from one by
 * somebody else.
 */
const ME = 1;
const grant = { url: 'wss://media.test', token: 'join', expiresAt: null };

/**
 * The default numbers rise in the order of a usual call: ring 1, dial 5, accepted 8, sync 9, end
 * 10. Changing one can make a later action stale in cases that rely on the defaults.
 * `ringExpiresAt` is the limit that the expiry cases test with 999 and 1000.
 */
const ring = (callId = 'a', seq = 1) =>
  incoming({
    callId,
    seq,
    media: 'audio',
    from: { userId: ANNA, name: 'Анна', avatar: null },
    chatType: 'user',
    chatId: ANNA,
    ringExpiresAt: 1000,
  });

type Placed = Parameters<typeof outgoingStarted>[0];
/**
 * Starts a call from this side. `more` comes last and replaces whole fields, so `rights` has to be
 * given complete.
 */
const dial = (callId = 'a', more: Partial<Placed> = {}) =>
  outgoingStarted({
    callId,
    seq: 5,
    media: 'audio',
    chatType: 'user',
    chatId: ANNA,
    alreadyActive: false,
    grant,
    ...more,
  });

type Sync = Parameters<typeof stateSynced>[0];
/**
 * The snapshot is merged field by field, while `more` goes over the payload around it. By default
 * the members leave out ME; with ME among them, a ring counts as answered on another device. The
 * grant is null unless a case gives one, and that decides whether a ring becomes active.
 */
const sync = (snapshot: Partial<CallSnapshot>, more: Partial<Sync> = {}) =>
  stateSynced({
    snapshot: {
      callId: 'a',
      state: 'active',
      seq: 9,
      members: [ANNA],
      callerId: ANNA,
      moderatorIds: [],
      spotlightUserId: null,
      ...snapshot,
    },
    grant: null,
    ownUserId: ME,
    ...more,
  });

/**
 * A device that does not know its own id needs an explicit null, because leaving the argument out
 * or passing undefined gives 'mine'.
 */
const acceptedBy = (userId: number, deviceUuid: string, ownDeviceUuid: string | null = 'mine') =>
  accepted({ callId: 'a', seq: 8, by: { userId, deviceUuid }, ownUserId: ME, ownDeviceUuid });

/**
 * Call it through an arrow function inside `map`: passed directly, it would receive the index as
 * its `seq`.
 */
const hangUp = (callId = 'a', seq = 10) => ended({ callId, seq, reason: 'completed' });

/**
 * The 'start' action is there to make the reducer produce its initial state. Each call begins
 * afresh, so cases share nothing.
 */
const after = (...actions: UnknownAction[]) =>
  actions.reduce(callsReducer, callsReducer(undefined, { type: 'start' }));

const manyIds = (count: number) => Array.from({ length: count }, (_, i) => `other-${i}`);

/** The current call as "id phase seq". */
const shown = (...actions: UnknownAction[]) => {
  // Without a current call the null itself is returned, and the tables expect null for "nothing is
  // shown".
  const call = after(...actions).current;
  return call && `${call.callId} ${call.phase} ${call.seq}`;
};

// Ended and dismissed ids are remembered up to a limit of 32 each. The end of 'a' and 31 others
// make 32, so 'a' still cannot ring; one more pushes it out. Ending 'other-3' twice would do the
// same if the repeat took a second place. An expired ring is not remembered like that, so it may
// ring again.
test.each<[string, string | null, UnknownAction[]]>([
  ['a first ring rings', 'a incoming 1', [ring()]],
  ['a repeated ring is only newer', 'a incoming 4', [ring(), ring('a', 4), ring('a', 2)]],
  ['a call that has ended does not ring', null, [hangUp(), ring()]],
  ['nor one known to be over', null, [tombstone({ callId: 'a' }), ring()]],
  ['nor a dismissed one', null, [ringDismissed({ callId: 'a' }), ring()]],
  ['a second ring does not replace the first', 'a incoming 1', [ring(), ring('b')]],
  ['nor a call that was placed', 'a outgoing 5', [dial(), ring('b')]],
  ['a ring replaces a call that is over', 'b incoming 1', [dial(), hangUp(), ring('b')]],
  [
    '32 newer ends forget an old one',
    'a incoming 1',
    [hangUp(), ...manyIds(32).map((id) => hangUp(id)), ring()],
  ],
  ['31 do not', null, [hangUp(), ...manyIds(31).map((id) => hangUp(id)), ring()]],
  [
    'an id that comes again is counted once',
    null,
    [hangUp(), ...manyIds(31).map((id) => hangUp(id)), hangUp('other-3'), ring()],
  ],
  [
    '32 newer dismissals forget an old one',
    'a incoming 1',
    [
      ringDismissed({ callId: 'a' }),
      ...manyIds(32).map((callId) => ringDismissed({ callId })),
      ring(),
    ],
  ],
  ['a ring lasts until its time', 'a incoming 1', [ring(), ringExpired({ callId: 'a', now: 999 })]],
  ['and not longer', null, [ring(), ringExpired({ callId: 'a', now: 1000 })]],
  [
    'an expired ring may ring again',
    'a incoming 2',
    [ring(), ringExpired({ callId: 'a', now: 1000 }), ring('a', 2)],
  ],
  [
    'an answered ring does not expire',
    'a active 2',
    [
      ring(),
      acceptGranted({ callId: 'a', seq: 2, grant: null }),
      ringExpired({ callId: 'a', now: 2000 }),
    ],
  ],
])('%s', (_, expected, actions) => {
  expect(shown(...actions)).toBe(expected);
});

// An ended ring vanishes, while an ended outgoing call stays as 'ended' until it is dismissed or
// replaced. An answer from this device raises `seq` to 8 but leaves the phase at 'incoming': the
// grant makes it active. An equal `seq` is already stale for an answer, whereas an end counts even
// with 2 against 5 and leaves the 5 in place. The actions that try to wake an ended call carry 20,
// so it is not their age that stops them.
test.each<[string, string | null, UnknownAction[]]>([
  ['the other side answers', 'a active 8', [dial(), acceptedBy(ANNA, 'hers')]],
  [
    'an answer older than the call is stale',
    'a outgoing 8',
    [dial('a', { seq: 8 }), acceptedBy(ANNA, 'hers')],
  ],
  ['this user answers on another device', null, [ring(), acceptedBy(ME, 'tablet')]],
  ['this device answers', 'a incoming 8', [ring(), acceptedBy(ME, 'mine')]],
  ['this device does not know itself', 'a incoming 8', [ring(), acceptedBy(ME, 'tablet', null)]],
  ['someone else of a group answers', 'a incoming 8', [ring(), acceptedBy(3, 'his')]],
  ['a call that runs already is joined', 'a active 5', [dial('a', { alreadyActive: true })]],
  ['a call that ended before the reply came', null, [hangUp(), dial()]],
  ['dialling while another call is up', 'a outgoing 5', [dial(), dial('b')]],
  ['a ring whose call ends', null, [ring(), hangUp()]],
  ['a late end counts all the same', 'a ended 5', [dial(), hangUp('a', 2)]],
  [
    'nothing wakes an ended call',
    'a ended 10',
    [
      dial(),
      hangUp(),
      acceptedBy(ANNA, 'hers'),
      acceptGranted({ callId: 'a', seq: 20, grant }),
      sync({ seq: 20 }, { grant }),
      dial('a', { seq: 20 }),
    ],
  ],
  ['the ended screen is closed', null, [dial(), hangUp(), dismissEnded({ callId: 'a' })]],
  ['only an ended one can be', 'a outgoing 5', [dial(), dismissEnded({ callId: 'a' })]],
  ['leaving another call', 'a outgoing 5', [dial(), left({ callId: 'b' })]],
  ['sync: an ended ring', null, [ring(), sync({ state: 'ended' })]],
  ['sync: an ended call', 'a ended 9', [dial(), sync({ state: 'ended' })]],
  ['sync: a ring answered with a grant', 'a active 9', [ring(), sync({}, { grant })]],
  ['sync: a ring that goes on', 'a incoming 9', [ring(), sync({ state: 'ringing' }, { grant })]],
  ['sync: a ring that someone else answered', 'a incoming 9', [ring(), sync({})]],
  ['sync: a ring answered on another device', null, [ring(), sync({ members: [ANNA, ME] })]],
  ['sync: a dialled call was answered', 'a active 9', [dial(), sync({})]],
  ['sync: another call', 'a outgoing 5', [dial(), sync({ callId: 'b', state: 'ended' })]],
])('%s', (_, expected, actions) => {
  expect(shown(...actions)).toBe(expected);
});

test('a ring answered on another device never rings here again', () => {
  // The last ring has 20, newer than both the answer (8) and the sync (9), so only the memory of
  // the answered call can keep it silent.
  expect(shown(ring(), acceptedBy(ME, 'tablet'), ring('a', 20))).toBeNull();
  expect(shown(ring(), sync({ members: [ME] }), ring('a', 20))).toBeNull();
});

test('an ended call keeps its reason and gives up its grant', () => {
  const busy = ended({ callId: 'a', seq: 6, reason: 'busy' });
  expect(after(dial(), busy).current).toMatchObject({ endReason: 'busy', grant: null });
  // A snapshot brings no reason here, and the call is expected to end as 'completed'.
  expect(after(dial(), sync({ state: 'ended' })).current?.endReason).toBe('completed');
});

test('facts that are not newer than the call change nothing', () => {
  const call = dial('a', {
    seq: 5,
    rights: { callerId: ME, moderatorIds: [3, 4], spotlightUserId: 3 },
  });
  // The same number as the call's own: equal counts as not newer.
  const fact = { callId: 'a', seq: 5 };
  const stale = [
    spotlightChanged({ ...fact, userId: null }),
    mediaChanged({ ...fact, media: 'video' }),
    moderatorChanged({ ...fact, userId: 9, moderator: true }),
    participantRemoved({ ...fact, userId: 3 }),
  ];
  const before = after(call);
  // `toBe` asks for the very same object. An equal copy would fail here, and would also look like
  // a change to whatever compares state by reference.
  expect(stale.reduce(callsReducer, before)).toBe(before);

  // The numbers run from 6 to 9, each above the last, since every accepted fact raises the call's
  // `seq`. The moderators go from [3, 4] to [3, 4, 9] and, once 3 is removed, to [4, 9].
  const newer = stale.map((action, i) => ({
    ...action,
    payload: { ...action.payload, seq: 6 + i },
  }));
  expect(after(call, ...newer).current).toMatchObject({
    seq: 9,
    media: 'video',
    moderatorIds: [4, 9],
    spotlightUserId: null,
  });
});

test('a video call never turns back into an audio call', () => {
  const toAudio = mediaChanged({ callId: 'a', seq: 6, media: 'audio' });
  // The `seq` does move to 6: the fact is taken as seen, and only its medium is passed over.
  expect(after(dial('a', { media: 'video' }), toAudio).current).toMatchObject({
    media: 'video',
    seq: 6,
  });
});

test('a peer-to-peer call keeps its mode and servers whatever later replies say', () => {
  const iceServers = [{ urls: 'stun:stun.test' }];
  // Both replies name the other mode, and the first also sends null for the servers. Falling back
  // sets a flag and leaves `mediaMode` at 'p2p', so a reader who wants to know the path in use has
  // to look at both.
  const call = after(
    dial('a', { mediaMode: 'p2p', iceServers }),
    acceptGranted({ callId: 'a', seq: 6, grant, mediaMode: 'sfu', iceServers: null }),
    sync({}, { mediaMode: 'sfu' }),
    p2pFellBack({ callId: 'a', reason: 'timeout' }),
  ).current;
  expect(call).toMatchObject({ mediaMode: 'p2p', iceServers, p2pFellBack: true });
});

test('rights that a reply leaves out stay, and an explicit null ends the spotlight', () => {
  const rights = { callerId: ME, moderatorIds: [3], spotlightUserId: 3 };
  const call = dial('a', { rights });
  // Sent with 5, the number that the call already has: rights are taken from a reply even when it
  // is not newer.
  expect(after(call, rightsSynced({ callId: 'a', seq: 5 })).current).toMatchObject(rights);
  // Null means different things in the two fields: it ends the spotlight, but the caller stays ME.
  expect(
    after(call, rightsSynced({ callId: 'a', seq: 5, callerId: null, spotlightUserId: null }))
      .current,
  ).toMatchObject({ ...rights, spotlightUserId: null });
});

test('a notice is replaced only by a newer one, whatever the call has seen since', () => {
  const notice = (seq: number) =>
    noticeRaised({ callId: 'a', seq, notice: { kind: 'muted', byUserId: ANNA, seq } });
  // Notices are compared with each other and not with the call. Notice 3 is accepted although the
  // call is at 50, and notice 2 is then refused because it is older than 3.
  expect(after(dial('a', { seq: 50 }), notice(3), notice(2)).current?.notice?.seq).toBe(3);
});

test('the marks of a ring belong to their phase', () => {
  // Both marks are sent in both phases, so each case also shows that the mark of the other phase
  // is ignored.
  const marks = [systemRingReported({ callId: 'a' }), peerRinging({ callId: 'a', seq: 1 })];
  expect(after(ring(), ...marks).current).toMatchObject({ systemRing: true, peerRinging: false });
  expect(after(dial(), ...marks).current).toMatchObject({ systemRing: false, peerRinging: true });
});

describe('the arrangement of a call', () => {
  // Call 'a' is dialled first, because changes to the view are taken only for the current call.
  const view = (...actions: UnknownAction[]) => after(dial(), ...actions).view;
  const hide = toggleHiddenVideo({ callId: 'a', participantId: '7' });

  test('is not carried over to the next call', () => {
    // 'a' has to end before this, since dialling while another call is up is ignored. The first
    // change for 'b' then starts from the defaults, and its page 2.7 is cut to 2.
    const next = dial('b');
    const page = setViewPage({ callId: 'b', page: 2.7 });
    expect(view(hide, setHiddenSelf({ callId: 'a', hidden: true }), hangUp(), next, page)).toEqual({
      callId: 'b',
      ...DEFAULT_CALL_VIEW,
      page: 2,
    });
    // Guards the shared constant: hiding a video above must not have written its id into the array
    // that later views start from.
    expect(DEFAULT_CALL_VIEW.hiddenVideoIds).toEqual([]);
  });

  test('changes only for the current call', () => {
    // Null also shows that dialling alone creates no view; the first accepted change does.
    expect(view(setHiddenSelf({ callId: 'b', hidden: true }))).toBeNull();
  });

  test('hides and shows one video in turn, and has no page before the first', () => {
    expect(view(hide)?.hiddenVideoIds).toEqual(['7']);
    expect(view(hide, hide)?.hiddenVideoIds).toEqual([]);
    expect(view(setViewPage({ callId: 'a', page: -3 }))?.page).toBe(0);
  });

  test.each([
    ['pinned', null],
    ['gallery', 'gallery'],
  ] as const)('unpinning in the mode "%s" leaves %s', (mode, expected) => {
    const unpin = setPinned({ callId: 'a', participantId: null });
    // Unpinning takes back the preference 'pinned', which would have nobody left to show, but a
    // gallery that the user chose stays.
    expect(view(setViewMode({ callId: 'a', mode }), unpin)?.modePreference).toBe(expected);
  });

  test.each([hangUp(), left({ callId: 'a' }), sync({ state: 'ended' })])(
    'closes the participants when the call is over ($type)',
    (over) => {
      const open = setParticipantPanelOpen({ callId: 'a', open: true });
      expect(view(open)?.participantPanelOpen).toBe(true);
      // The view itself outlives the call. If it were dropped, this would be undefined and not
      // false.
      expect(view(open, over)?.participantPanelOpen).toBe(false);
    },
  );
});

describe('calls in chats', () => {
  const running = (chatId: number, callId: string) => ({
    chatId,
    chatType: 'group' as const,
    call: { callId, media: 'audio' as const, participants: [ANNA], createdAt: 1 },
  });
  // Chats 1 and 2 were asked about, and the answer names a call just for 1. So 2 loses its call,
  // while 3 keeps its own because the answer says nothing about it.
  const asked = [1, 2].map((chatId) => ({ chatId, chatType: 'group' as const }));

  test('follow the last answer for the chats that were asked about', () => {
    const before = after(...[1, 2, 3].map((id) => chatCallStarted(running(id, `call-${id}`))));
    const { activeByChat } = callsReducer(
      before,
      chatCallsSynced({ asked, calls: [running(1, 'call-1')] }),
    );
    expect(Object.keys(activeByChat)).toEqual(['group:1', 'group:3']);
    // The answer holds a new object with the same content, yet the old one has to stay in the
    // state, so that an unchanged call does not look changed.
    expect(activeByChat['group:1']).toBe(before.activeByChat['group:1']);
  });

  test('go with their call', () => {
    // The end names a call and no chat, so the entry has to be found by its call id.
    const { activeByChat } = after(
      chatCallStarted(running(1, 'a')),
      chatCallStarted(running(2, 'b')),
      chatCallEnded({ callId: 'a' }),
    );
    expect(Object.keys(activeByChat)).toEqual(['group:2']);
  });

  test('offer a preview unless a call is up; one that has ended gives way', () => {
    const open = joinPreviewOpened({ chatId: 1, chatType: 'group', media: 'video' });
    expect(after(open).joinPreview).toMatchObject({ micOn: true, camOn: true });
    expect(after(ring(), open).joinPreview).toBeNull();
    const over = after(dial(), ended({ callId: 'a', seq: 20, reason: 'completed' }), open);
    // Opening the preview also clears the ended call, so the two are not held side by side.
    expect(over).toMatchObject({ current: null, joinPreview: { chatId: 1 } });
    // The answer to the press that joins came late, and the user had looked at the preview again.
    const joined = dial('a', { chatId: 1, chatType: 'group', alreadyActive: true });
    // Here the preview is opened first and the call comes second; the call wins and the preview
    // goes.
    expect(after(open, joined).joinPreview).toBeNull();
  });

  // Whole numbers above 0 are kept, once each and in their order. The string '4' is dropped rather
  // than converted, and anything but an array gives an empty list.
  test.each([
    [
      [3, '4', 3, 0, -1, 2.5, 5, null],
      [3, 5],
    ],
    [undefined, []],
    [{ 0: 3 }, []],
  ])('take %j for the participants %j', (participants, expected) => {
    const call = toActiveChatCall({ callId: 'a', media: 'audio', participants, createdAt: 1 });
    expect(call.participants).toEqual(expected);
  });
});

test("microphone and camera are the user's own choice, a moderator's mute apart", () => {
  const own = (...actions: UnknownAction[]) => after(...actions).current?.ownMedia;
  const toVideo = mediaChanged({ callId: 'a', seq: 20, media: 'video' });
  // Turning an audio call into a video call leaves the camera off; it starts switched on only in a
  // call placed with video.
  expect(own(dial(), toVideo)).toEqual({ micOn: true, camOn: false });
  expect(own(dial('a', { media: 'video' }))).toEqual({ micOn: true, camOn: true });
  // `startWith` takes precedence over what the medium would switch on.
  const silent = dial('a', { media: 'video', startWith: { micOn: false, camOn: false } });
  const speaks = ownMediaChosen({ callId: 'a', micOn: true });
  expect(own(silent, speaks)).toEqual({ micOn: true, camOn: false });
  const muted = { kind: 'muted', byUserId: ANNA, seq: 21 } as const;
  const mute = noticeRaised({ callId: 'a', seq: 21, notice: muted });
  expect(own(silent, speaks, mute)).toEqual({ micOn: false, camOn: false });
  // The second mute has the same number, 21, as the first, so it is no new notice and does not
  // undo the user's choice to speak again. In the line before, the mute comes after that choice
  // and silences the microphone.
  expect(own(silent, mute, speaks, mute)).toEqual({ micOn: true, camOn: false });
});
