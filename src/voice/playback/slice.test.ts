/*
 * Checks which clip counts as the one now playing and how the reducer treats late or repeated
 * news. The reducer tests compare by identity where nothing may change, since a new object would
 * look like a change to subscribers.
 */
import { type Clip, isNowPlayingClip } from './clip';
import { audioPlaybackActions as actions, audioPlaybackReducer } from './slice';

const clip = (fields: Partial<Clip> = {}): Clip => ({
  kind: 'audio',
  uri: 'a',
  durationMs: 0,
  chatKey: 'user:7',
  messageId: 5,
  ...fields,
});

// Messages with server ids are told apart by chat, id and kind, not by address. While the held one
// still has -1, the address links it to the sent message 5.
test.each([
  ['the same message, whatever its address', clip(), clip({ uri: 'b' }), true],
  ['another message with the same file', clip(), clip({ messageId: 6 }), false],
  ['the same id in another chat', clip(), clip({ chatKey: 'group:7' }), false],
  ['a note with the same address', clip(), clip({ kind: 'videoNote' }), false],
  ['a forwarded quote', clip(), clip({ chatKey: undefined, messageId: undefined }), false],
  ['an own message that was just sent', clip({ messageId: -1 }), clip(), true],
  ['another file being sent', clip({ messageId: -1 }), clip({ uri: 'b', messageId: -2 }), false],
])('%s', (_, held, { kind, uri, chatKey, messageId }, expected) => {
  expect(isNowPlayingClip(held, kind, uri, chatKey, messageId)).toBe(expected);
  expect(isNowPlayingClip(null, kind, uri, chatKey, messageId)).toBe(false);
});

test('late news about another clip or bubble change nothing', () => {
  const idle = audioPlaybackReducer(undefined, { type: 'start' });
  // With nothing held, a phase has nowhere to go and the very same state comes back.
  expect(audioPlaybackReducer(idle, actions.voicePhase('playing'))).toBe(idle);
  const steps = [actions.voiceLoaded(clip({ messageId: -1 })), actions.videoViewerClaimed('one')];
  const held = steps.reduce(audioPlaybackReducer, idle);
  expect(audioPlaybackReducer(held, actions.videoViewerReleased('two'))).toBe(held);
  // Address `b` isn't the held one, so its id is ignored; `a` below matches and turns -1 into 5.
  expect(audioPlaybackReducer(held, actions.voiceIdentity({ uri: 'b', messageId: 5 }))).toBe(held);
  const sent = audioPlaybackReducer(held, actions.voiceIdentity({ uri: 'a', messageId: 5 }));
  expect(sent.nowPlaying).toEqual({ ...clip(), phase: 'loading' });
});

test('a second failure of the same clip is a change', () => {
  // The address stays the same, but `seq` goes from 1 to 2.
  const failed = [actions.clipFailed('a'), actions.clipFailed('a')];
  expect(failed.reduce(audioPlaybackReducer, undefined)?.failure).toEqual({ uri: 'a', seq: 2 });
});
