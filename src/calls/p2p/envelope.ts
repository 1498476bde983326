/** What the two devices of a call tell each other to set up their direct link. */
import {
  asAnyRecord,
  asFilledText,
  asId,
  asRecord,
  asText,
  eitherOf,
  isRecord,
  type Reader,
} from '@/lib/readers';

export interface IceCandidateInit {
  candidate: string;
  sdpMid: string | null;
  sdpMLineIndex: number | null;
}

export type P2pSignalContent =
  | { kind: 'offer' | 'answer'; sdp: string }
  /** null: there are no more of them. */
  | { kind: 'candidate'; candidate: IceCandidateInit | null }
  /** The answering side has changed what it sends and asks for a new offer. */
  | { kind: 'renegotiate' }
  /** The sender goes over to the media server. */
  | { kind: 'bye' };

/** `n` counts what one side sends over one link, from 1. */
export type P2pSignalEnvelope = P2pSignalContent & { v: 1; n: number };

export const makeEnvelope = (n: number, content: P2pSignalContent): P2pSignalEnvelope => ({
  v: 1,
  n,
  ...content,
});

const asMissing = <T>(read: Reader<T>) =>
  eitherOf<T, null>(read, (value) => (value === undefined || value === null ? null : undefined));
const asAnyNumber: Reader<number> = (value) => (typeof value === 'number' ? value : undefined);

const asCandidateFields = asRecord({
  candidate: asText,
  sdpMid: asMissing(asText),
  sdpMLineIndex: asMissing(asAnyNumber),
});

const asCandidate: Reader<IceCandidateInit> = (value) => {
  const init = asCandidateFields(value);
  return init && (init.sdpMid !== null || init.sdpMLineIndex !== null) ? init : undefined;
};

const asContent = (envelope: Record<string, unknown>): P2pSignalContent | undefined => {
  const { kind } = envelope;
  if (kind === 'bye' || kind === 'renegotiate') return { kind };
  if (kind === 'offer' || kind === 'answer') {
    const sdp = asFilledText(envelope.sdp);
    return sdp ? { kind, sdp } : undefined;
  }
  if (kind !== 'candidate') return undefined;
  const candidate = envelope.candidate === null ? null : asCandidate(envelope.candidate);
  return candidate === undefined ? undefined : { kind, candidate };
};

/** An envelope may be well numbered although its content is of no use. */
export const parseEnvelopeSeq = (value: unknown) => {
  const envelope = asAnyRecord(value);
  return envelope?.v === 1 ? (asId(envelope.n) ?? null) : null;
};

export const parseEnvelope = (value: unknown): P2pSignalEnvelope | null => {
  const n = parseEnvelopeSeq(value);
  const content = n !== null && asContent(value as Record<string, unknown>);
  return content ? makeEnvelope(n, content) : null;
};

const asUrls = (value: unknown) =>
  Array.isArray(value) ? value.filter((url) => typeof url === 'string') : asText(value);

/** Of the servers that help the devices find each other, those that can be used. */
export const toIceServers = (list: readonly unknown[]): RTCIceServer[] =>
  list.filter(isRecord).flatMap((entry) => {
    const urls = asUrls(entry.urls);
    if (!urls?.length) return [];
    const [username, credential] = [asText(entry.username), asText(entry.credential)];
    return {
      urls,
      ...(username !== undefined && { username }),
      ...(credential !== undefined && { credential }),
    };
  });

const LONGEST_DESCRIPTION = 80;

/** One line for the log. */
export const describeError = (error: unknown) => {
  const text = error instanceof Error ? `${error.name}: ${error.message}` : String(error);
  return text.length > LONGEST_DESCRIPTION ? `${text.slice(0, LONGEST_DESCRIPTION - 3)}…` : text;
};
