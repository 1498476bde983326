import type { MediaDescription } from 'sdp-transform';

import { EXTENSIONS } from '../answer';
import type { Peer } from '../peer';
import type { Layer } from './layer';
import type { Publication } from './publication';
import { isRtcp, readRtp, RTCP, splitRtcp, writeRtcp } from './rtp';

const LAYER_NAMES = ['q', 'h', 'f'];
const BITS_PER_SECOND = 4_000_000;
const REPORTS_IN_PACKET = 8;
const STILL_SENT_MS = 2000;

/** Takes what one client sends: packets of sound and picture, and its word on those that it gets. */
export class Intake {
  private readonly streams = new Map<number, { publication: Publication; layer: Layer }>();
  private readonly extensionIds: Partial<Record<keyof typeof EXTENSIONS, number>> = {};

  constructor(private readonly peer: Pick<Peer, 'publications' | 'subscriptions' | 'send'>) {}

  learnExtensions({ ext = [] }: MediaDescription) {
    for (const name of ['mid', 'layer', 'level'] as const) {
      const found = ext.find(({ uri }) => uri === EXTENSIONS[name]);
      if (found) this.extensionIds[name] = found.value;
    }
  }

  forget(publication: Publication) {
    for (const [ssrc, stream] of this.streams) {
      if (stream.publication === publication) this.streams.delete(ssrc);
    }
  }

  learnStream(ssrc: number, publication: Publication, size: number) {
    const known = this.streams.get(ssrc);
    if (known?.publication === publication) return known;
    const stream = { publication, layer: publication.addLayer(ssrc, size) };
    this.streams.set(ssrc, stream);
    return stream;
  }

  receive(bytes: Buffer) {
    try {
      this.take(bytes);
    } catch (error) {
      // A broken packet, which ends before what it announces.
      if (!(error instanceof RangeError)) throw error;
    }
  }

  private take(bytes: Buffer) {
    const now = Date.now();
    if (isRtcp(bytes)) return this.receiveReports(bytes, now);
    const packet = readRtp(bytes);
    if (!packet) return;
    const { mid = 0, layer = 0, level = 0 } = this.extensionIds;
    const { extensions } = packet;
    let stream = this.streams.get(packet.ssrc);
    if (!stream) {
      const named = extensions.get(mid)?.toString();
      const all = [...this.peer.publications.values()];
      const publication = named && all.find((known) => known.mid === named);
      if (!publication) return;
      const size = LAYER_NAMES.indexOf(extensions.get(layer)?.toString() ?? '');
      stream = this.learnStream(packet.ssrc, publication, Math.max(0, size));
    }
    const { publication } = stream;
    const loudness = publication.kind === 'audio' && extensions.get(level);
    // Falls slowly, so that a speaker's pauses aren't silence.
    if (loudness) publication.level = Math.min(loudness[0] & 127, publication.level + 2);
    publication.receive(packet, stream.layer, now);
  }

  private receiveReports(datagram: Buffer, now: number) {
    for (const { type, count, bytes } of splitRtcp(datagram)) {
      if (type === RTCP.senderReport) {
        const stream = this.streams.get(bytes.readUInt32BE(4));
        stream?.layer.noteSenderReport(bytes.readUInt32BE(10), now);
        for (const subscription of stream?.publication.subscriptions ?? []) {
          subscription.passSenderReport(stream!.layer, bytes);
        }
      } else if (type === RTCP.payloadFeedback && count === 1) {
        this.subscriptionOf(bytes.readUInt32BE(8))?.askForWholePicture();
      } else if (type === RTCP.payloadFeedback && count === 4) {
        this.subscriptionOf(bytes.readUInt32BE(12))?.askForWholePicture();
      } else if (type === RTCP.transportFeedback && count === 1) {
        this.sendAgain(bytes);
      }
    }
  }

  private subscriptionOf(ssrc: number) {
    return [...this.peer.subscriptions.values()].find((subscription) => subscription.ssrc === ssrc);
  }

  /** Each entry names one lost packet, and in its bits which of the next 16 are lost as well. */
  private sendAgain(bytes: Buffer) {
    const subscription = this.subscriptionOf(bytes.readUInt32BE(8));
    for (let at = 12; at + 4 <= bytes.length; at += 4) {
      const first = bytes.readUInt16BE(at);
      const next = bytes.readUInt16BE(at + 2);
      subscription?.sendAgain(first);
      for (let bit = 0; bit < 16; bit++) {
        if (next & (1 << bit)) subscription?.sendAgain(first + 1 + bit);
      }
    }
  }

  /** Tells the client what arrived, and how much it may send. */
  report(now: number) {
    const layers = [...this.streams.values()]
      .map(({ layer }) => layer)
      .filter(({ lastAt }) => now - lastAt < STILL_SENT_MS);
    if (!layers.length) return;
    for (let from = 0; from < layers.length; from += REPORTS_IN_PACKET) {
      const some = layers.slice(from, from + REPORTS_IN_PACKET);
      const words = [1, ...some.flatMap((layer) => layer.report(now))];
      this.peer.send(writeRtcp(RTCP.receiverReport, some.length, words));
    }
    const exponent = Math.max(0, Math.ceil(Math.log2(BITS_PER_SECOND / 0x3ffff)));
    const limit = (layers.length << 24) | (exponent << 18) | (BITS_PER_SECOND >> exponent);
    const words = [1, 0, 0x52454d42, limit, ...layers.map(({ ssrc }) => ssrc)];
    this.peer.send(writeRtcp(RTCP.payloadFeedback, 15, words));
  }
}
