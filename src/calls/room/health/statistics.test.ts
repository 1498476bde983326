import { buildStatsLine, readCumulative, readSnapshot } from './statistics';

const sent = { type: 'outbound-rtp', bytesSent: 100 };
const received = { type: 'inbound-rtp', bytesReceived: 50 };

test('what the entries of a report add up to', () => {
  const other = { type: 'transport', bytesSent: 7 };
  const entries = [
    sent,
    { ...sent, bytesSent: Number.NaN },
    received,
    received,
    other,
    null,
    'text',
  ];
  expect(readCumulative(entries)).toEqual({ bytesSent: 100, bytesRecv: 100 });
});

test.each<[string, object[], object]>([
  [
    'the last picture of each direction',
    [
      { ...sent, framesPerSecond: 15, frameHeight: 180 },
      { ...sent, framesPerSecond: 24 },
      { ...received, framesPerSecond: 30, frameHeight: 720 },
    ],
    { txFps: 24, txHeight: 180, rxFps: 30, rxHeight: 720 },
  ],
  [
    'lost packets, in per cent',
    [
      { ...received, packetsLost: 5, packetsReceived: 495 },
      { ...received, packetsReceived: 500 },
    ],
    { packetLossPct: 0.5 },
  ],
  ['nothing received, nothing lost', [{ ...received, packetsLost: 0 }], { packetLossPct: 0 }],
  ['no word of lost packets', [{ ...received, packetsReceived: 500 }], {}],
  [
    'the way there and back of the pair in use',
    [
      { type: 'candidate-pair', nominated: true, currentRoundTripTime: 0.0421 },
      { type: 'candidate-pair', state: 'in-progress', currentRoundTripTime: 1 },
    ],
    { rttMs: 42 },
  ],
])('%s', (_, entries, line) => expect(readSnapshot(entries)).toEqual(line));

test('rates need an earlier sample, and a counter that goes on', () => {
  const sample = (ts: number, bytesSent: number, bytesRecv: number) => ({
    ts,
    cum: { bytesSent, bytesRecv },
  });
  const now = sample(15_000, 150_000, 10);
  expect(buildStatsLine(null, now, { rttMs: 1 })).toEqual({ rttMs: 1 });
  expect(buildStatsLine(sample(0, 0, 20), now, { rttMs: 1 })).toEqual({ rttMs: 1, upKbps: 80 });
  expect(buildStatsLine(sample(15_000, 0, 0), now, {})).toEqual({});
});
