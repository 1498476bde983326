import { describeError, parseEnvelope, parseEnvelopeSeq, toIceServers } from './envelope';
import { createOrderedInbox } from './inbox';

const line = { candidate: 'way', sdpMid: '0', sdpMLineIndex: null };

test('only what the other side may say gets through', () => {
  const valid = [
    { v: 1, n: 1, kind: 'offer', sdp: 'x' },
    { v: 1, n: 2, kind: 'bye' },
    { v: 1, n: 3, kind: 'candidate', candidate: null },
    { v: 1, n: 4, kind: 'candidate', candidate: line },
  ];
  for (const envelope of valid) {
    expect(parseEnvelope({ ...envelope, more: 'unknown' })).toEqual(envelope);
  }
  const { sdpMid, ...noLine } = line;
  for (const [payload, n] of [
    [{ v: '1', n: 1, kind: 'bye' }, null],
    [{ v: 1, n: 0, kind: 'bye' }, null],
    [{ v: 1, n: 1.5, kind: 'bye' }, null],
    [[], null],
    [{ v: 1, n: 1, kind: 'offer', sdp: '' }, 1],
    [{ v: 1, n: 1, kind: 'candidate' }, 1],
    [{ v: 1, n: 1, kind: 'candidate', candidate: noLine }, 1],
    [{ v: 1, n: 1, kind: 'candidate', candidate: { ...line, sdpMLineIndex: '0' } }, 1],
    [{ v: 1, n: 1, kind: 'greeting' }, 1],
  ] as const) {
    expect([parseEnvelope(payload), parseEnvelopeSeq(payload)]).toEqual([null, n]);
  }
});

test('envelopes come out once and in order, and one without sense holds up nobody', () => {
  const { push } = createOrderedInbox();
  const take = (n: number, kind = 'bye') => push({ v: 1, n, kind }).map((envelope) => envelope.n);
  expect([take(3), take(2, 'greeting'), take(1), take(1)]).toEqual([[], [], [1, 3], []]);
  for (let n = 5; n <= 260; n++) take(n);
  // One more than it holds.
  take(261);
  expect(take(4)).toEqual(Array.from({ length: 257 }, (_, i) => i + 4));
});

test('of the servers on the way, only what can be used is taken', () => {
  const urls = 'stun:a';
  const unusable = [null, { urls: '' }, { urls: [1] }, { urls: 2 }];
  const mixed = { urls: [urls, 1], username: 'u', credential: 5 };
  expect(toIceServers([...unusable, { urls }, mixed])).toEqual([
    { urls },
    { urls: [urls], username: 'u' },
  ]);
});

test('an error takes one line of the log', () => {
  expect(describeError(new TypeError('no'))).toBe('TypeError: no');
  expect(describeError('x'.repeat(80))).toHaveLength(80);
  expect(describeError('x'.repeat(81))).toBe(`${'x'.repeat(77)}…`);
});
