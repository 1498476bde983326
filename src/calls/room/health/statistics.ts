/** What the media's own statistics say about a call: what has been sent and received, and how well. */
import type { Room, Track, TrackPublication } from 'livekit-client';

import { warnBg } from '@/lib/warnBg';

export const CALL_STATS_INTERVAL_MS = 15_000;
export const CALL_STATS_REPORTS_MAX = 6;

interface Cumulative {
  bytesSent: number;
  bytesRecv: number;
}

export interface CallStatsSample {
  cum: Cumulative;
  /** Milliseconds since the epoch. */
  ts: number;
}

export interface CallStatsSnapshot {
  txFps?: number;
  txHeight?: number;
  rxFps?: number;
  rxHeight?: number;
  rttMs?: number;
  packetLossPct?: number;
  upKbps?: number;
  downKbps?: number;
}

type Entry = Readonly<Record<string, unknown>>;

const isEntry = (entry: unknown): entry is Entry =>
  typeof entry === 'object' && entry !== null && 'type' in entry && typeof entry.type === 'string';

const numberIn = (entry: Entry, field: string) => {
  const value = entry[field];
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
};

const ofType = (entries: readonly unknown[], type: string) =>
  entries.filter(isEntry).filter((entry) => entry.type === type);

const sum = (entries: Entry[], field: string) =>
  entries.reduce((total, entry) => total + (numberIn(entry, field) ?? 0), 0);

/** The last entry that has the field. */
const last = (entries: Entry[], field: string) =>
  entries.map((entry) => numberIn(entry, field)).findLast((value) => value !== undefined);

export const readCumulative = (entries: readonly unknown[]): Cumulative => ({
  bytesSent: sum(ofType(entries, 'outbound-rtp'), 'bytesSent'),
  bytesRecv: sum(ofType(entries, 'inbound-rtp'), 'bytesReceived'),
});

const lossOf = (received: Entry[]) => {
  if (last(received, 'packetsLost') === undefined) return undefined;
  const lost = sum(received, 'packetsLost');
  const total = lost + sum(received, 'packetsReceived');
  return total ? Math.round((lost / total) * 1000) / 10 : 0;
};

const withValues = (fields: CallStatsSnapshot): CallStatsSnapshot =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));

export const readSnapshot = (entries: readonly unknown[]) => {
  const sent = ofType(entries, 'outbound-rtp');
  const received = ofType(entries, 'inbound-rtp');
  const inUse = ofType(entries, 'candidate-pair').filter(
    ({ nominated, state }) => nominated === true || state === 'succeeded',
  );
  const seconds = last(inUse, 'currentRoundTripTime');
  return withValues({
    txFps: last(sent, 'framesPerSecond'),
    txHeight: last(sent, 'frameHeight'),
    rxFps: last(received, 'framesPerSecond'),
    rxHeight: last(received, 'frameHeight'),
    rttMs: seconds === undefined ? undefined : Math.round(seconds * 1000),
    packetLossPct: lossOf(received),
  });
};

/** Nothing when the counter began anew. */
const kbpsBetween = (before: number, after: number, elapsedMs: number) =>
  elapsedMs <= 0 || after < before ? undefined : Math.round(((after - before) * 8) / elapsedMs);

export const buildStatsLine = (
  previous: CallStatsSample | null,
  current: CallStatsSample,
  snapshot: CallStatsSnapshot,
) => {
  if (!previous) return { ...snapshot };
  const elapsed = current.ts - previous.ts;
  const rate = (field: keyof Cumulative) =>
    kbpsBetween(previous.cum[field], current.cum[field], elapsed);
  return withValues({ ...snapshot, upKbps: rate('bytesSent'), downKbps: rate('bytesRecv') });
};

/** A track that can't tell counts for nothing. */
const entriesOf = async ({ track }: TrackPublication): Promise<unknown[]> => {
  try {
    const entries: unknown[] = [];
    (await (track as Track | undefined)?.getRTCStatsReport())?.forEach((entry) => {
      entries.push(entry);
    });
    return entries;
  } catch (error) {
    warnBg('call statistics', error);
    return [];
  }
};

const collect = async (people: { getTrackPublications(): TrackPublication[] }[]) =>
  (await Promise.all(people.flatMap((one) => one.getTrackPublications()).map(entriesOf))).flat();

export const collectPublisherStats = ({ localParticipant }: Room) => collect([localParticipant]);

export const collectStats = ({ localParticipant, remoteParticipants }: Room) =>
  collect([localParticipant, ...remoteParticipants.values()]);
