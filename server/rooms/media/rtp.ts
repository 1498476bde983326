/** The packets that carry sound and picture, and the control packets (RTCP) about them. */

export interface RtpPacket {
  sequence: number;
  timestamp: number;
  /** Names the stream that it belongs to. */
  ssrc: number;
  isMarked: boolean;
  isPadded: boolean;
  extensions: Map<number, Buffer>;
  payload: Buffer;
}

const HEADER_BYTES = 12;

export const readRtp = (bytes: Buffer): RtpPacket | undefined => {
  if (bytes.length < HEADER_BYTES || bytes[0] >> 6 !== 2) return undefined;
  let start = HEADER_BYTES + (bytes[0] & 15) * 4;
  let extensions = new Map<number, Buffer>();
  if (bytes[0] & 0x10) {
    const end = start + 4 + bytes.readUInt16BE(start + 2) * 4;
    if (end > bytes.length) return undefined;
    extensions = readExtensions(bytes.readUInt16BE(start), bytes.subarray(start + 4, end));
    start = end;
  }
  return {
    sequence: bytes.readUInt16BE(2),
    timestamp: bytes.readUInt32BE(4),
    ssrc: bytes.readUInt32BE(8),
    isMarked: bytes[1] > 127,
    isPadded: (bytes[0] & 0x20) !== 0,
    extensions,
    payload: bytes.subarray(start),
  };
};

const readExtensions = (profile: number, bytes: Buffer) => {
  const found = new Map<number, Buffer>();
  const isShort = profile === 0xbede;
  if (!isShort && (profile & 0xfff0) !== 0x1000) return found;
  for (let at = 0; at < bytes.length;) {
    if (bytes[at] === 0) {
      at += 1;
      continue;
    }
    const id = isShort ? bytes[at] >> 4 : bytes[at];
    if (isShort && id === 15) break;
    const start = at + (isShort ? 1 : 2);
    const end = start + (isShort ? (bytes[at] & 15) + 1 : bytes[at + 1]);
    found.set(id, bytes.subarray(start, end));
    at = end;
  }
  return found;
};

interface WrittenPacket {
  payloadType: number;
  sequence: number;
  timestamp: number;
  ssrc: number;
}

/** The payload with another header, in a buffer of its own. */
export const rewriteRtp = (
  { isMarked, isPadded, payload }: RtpPacket,
  { payloadType, sequence, timestamp, ssrc }: WrittenPacket,
) => {
  const bytes = Buffer.allocUnsafe(HEADER_BYTES + payload.length);
  bytes[0] = 0x80 | (isPadded ? 0x20 : 0);
  bytes[1] = payloadType | (isMarked ? 128 : 0);
  bytes.writeUInt16BE(sequence, 2);
  bytes.writeUInt32BE(timestamp, 4);
  bytes.writeUInt32BE(ssrc, 8);
  payload.copy(bytes, HEADER_BYTES);
  return { bytes, payload: bytes.subarray(HEADER_BYTES) };
};

/** Where a VP8 payload keeps its numbers, 0 for one that it lacks. */
export interface Vp8Facts {
  /** The picture's number, of 15 bits. */
  pictureAt: number;
  /** The number of the last picture that others build on. */
  baseAt: number;
  startsKeyFrame: boolean;
}

export const readVp8 = (payload: Buffer): Vp8Facts => {
  const facts = { pictureAt: 0, baseAt: 0, startsKeyFrame: false };
  if (payload.length < 2) return facts;
  let at = 1;
  if (payload[0] & 0x80) {
    const present = payload[at++];
    if (present & 0x80) {
      const isLong = (payload[at] & 0x80) !== 0;
      if (isLong) facts.pictureAt = at;
      at += isLong ? 2 : 1;
    }
    if (present & 0x40) facts.baseAt = at++;
    if (present & 0x30) at++;
  }
  const startsFrame = (payload[0] & 0x1f) === 0x10;
  facts.startsKeyFrame = startsFrame && at < payload.length && (payload[at] & 1) === 0;
  return facts;
};

export const RTCP = {
  senderReport: 200,
  receiverReport: 201,
  /** The second number tells what is wanted: 1 lost packets. */
  transportFeedback: 205,
  /** 1 or 4 a whole picture, 15 a limit of the bit rate. */
  payloadFeedback: 206,
};

export const writeRtcp = (type: number, count: number, words: number[]) => {
  const bytes = Buffer.alloc(4 + words.length * 4);
  bytes[0] = 0x80 | count;
  bytes[1] = type;
  bytes.writeUInt16BE(words.length, 2);
  words.forEach((word, index) => bytes.writeUInt32BE(word >>> 0, 4 + index * 4));
  return bytes;
};

export const isRtcp = (bytes: Buffer) => bytes[1] >= 192 && bytes[1] <= 223;

/** One datagram holds several. */
export const splitRtcp = (bytes: Buffer) => {
  const parts = [];
  for (let at = 0; at + 8 <= bytes.length;) {
    const end = at + (bytes.readUInt16BE(at + 2) + 1) * 4;
    if (end > bytes.length) break;
    parts.push({ type: bytes[at + 1], count: bytes[at] & 31, bytes: bytes.subarray(at, end) });
    at = end;
  }
  return parts;
};
