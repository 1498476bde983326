import { randomInt } from 'node:crypto';

import type { Layer } from './layer';
import { LARGEST, type Publication } from './publication';
import { readVp8, rewriteRtp, RTCP, writeRtcp, type RtpPacket, type Vp8Facts } from './rtp';

const KEPT_PACKETS = 400;
const TICKS_PER_MS = { audio: 48, video: 90 };

const pictureNumber = (payload: Buffer, { pictureAt }: Vp8Facts) =>
  payload.readUInt16BE(pictureAt) & 0x7fff;

/** A publication on its way to one client. */
export class Subscription {
  readonly ssrc = randomInt(1, 0xffffffff);
  /** The media line that carries it; none until the client has offered one. */
  mid = '';
  payloadType = 0;
  isPaused = false;
  /** The largest picture that the client has a use for. */
  size = LARGEST;

  private layer?: Layer;
  private last = { sequence: randomInt(0, 0x7fff), timestamp: 0, at: 0, picture: 0, base: 0 };
  /** From the numbers of the layer to those that the client sees. */
  private shift = { sequence: 0, timestamp: 0, picture: 0, base: 0 };
  private readonly sent = new Map<number, Buffer>();

  constructor(
    readonly publication: Publication,
    private readonly send: (bytes: Buffer) => void,
  ) {}

  pause(isPaused: boolean) {
    this.isPaused = isPaused;
    if (isPaused) this.layer = undefined;
  }

  askForWholePicture() {
    const now = Date.now();
    const { publication, layer, size } = this;
    publication.askForWholePicture(layer ?? publication.bestLayer(size, now), now);
  }

  forward(packet: RtpPacket, layer: Layer, now: number) {
    if (!this.mid || this.isPaused) return;
    const isVideo = this.publication.kind === 'video';
    const picture = isVideo && packet.payload.length ? readVp8(packet.payload) : undefined;
    if (this.layer !== layer) {
      if (isVideo) {
        if (this.publication.bestLayer(this.size, now) !== layer) return;
        if (!picture?.startsKeyFrame) return this.publication.askForWholePicture(layer, now);
      }
      this.changeTo(layer, packet, picture, now);
    }
    this.pass(packet, picture, now);
  }

  /**
   * For the client all layers are one stream: when they change, every number goes on without a jump.
   * The pictures' own numbers, too, or some viewers freeze.
   */
  private changeTo(layer: Layer, packet: RtpPacket, picture: Vp8Facts | undefined, now: number) {
    const { payload, sequence, timestamp } = packet;
    const { last } = this;
    const passed = Math.round((now - last.at) * TICKS_PER_MS[this.publication.kind]);
    this.layer = layer;
    this.shift = {
      sequence: last.sequence + 1 - sequence,
      timestamp: last.at ? last.timestamp + Math.max(1, passed) - timestamp : 0,
      picture: picture?.pictureAt ? last.picture + 1 - pictureNumber(payload, picture) : 0,
      base: picture?.baseAt ? last.base + 1 - payload[picture.baseAt] : 0,
    };
  }

  private pass(packet: RtpPacket, picture: Vp8Facts | undefined, now: number) {
    const { shift, last, ssrc, payloadType } = this;
    const sequence = (packet.sequence + shift.sequence) & 0xffff;
    const timestamp = (packet.timestamp + shift.timestamp) >>> 0;
    const { bytes, payload } = rewriteRtp(packet, { payloadType, sequence, timestamp, ssrc });
    const isNewest = ((sequence - last.sequence) & 0xffff) < 0x8000;
    if (picture?.pictureAt) {
      const number = (pictureNumber(payload, picture) + shift.picture) & 0x7fff;
      payload.writeUInt16BE(number | 0x8000, picture.pictureAt);
      if (isNewest) last.picture = number;
    }
    if (picture?.baseAt) {
      const number = (payload[picture.baseAt] + shift.base) & 0xff;
      payload[picture.baseAt] = number;
      if (isNewest) last.base = number;
    }
    if (isNewest) Object.assign(last, { sequence, timestamp, at: now });
    if (picture) {
      this.sent.set(sequence, bytes);
      this.sent.delete((sequence - KEPT_PACKETS) & 0xffff);
    }
    this.send(bytes);
  }

  sendAgain(sequence: number) {
    const bytes = this.sent.get(sequence & 0xffff);
    if (bytes) this.send(bytes);
  }

  /** The sender's clock goes on to the client, which keeps lips and voice together with it. */
  passSenderReport(layer: Layer, report: Buffer) {
    if (this.layer !== layer || !this.mid) return;
    const [high, low, timestamp, packets, octets] = [8, 12, 16, 20, 24].map((at) =>
      report.readUInt32BE(at),
    );
    const shifted = timestamp + this.shift.timestamp;
    this.send(writeRtcp(RTCP.senderReport, 0, [this.ssrc, high, low, shifted, packets, octets]));
  }
}
