import { TrackType, type TrackInfo } from '@livekit/protocol';

import { Layer } from './layer';
import { RTCP, writeRtcp, type RtpPacket } from './rtp';
import type { Subscription } from './subscription';
import type { Peer } from '../peer';

export const SILENT = 127;
export const LARGEST = 2;

const STILL_SENT_MS = 700;
const WHOLE_PICTURE_EVERY_MS = 300;

/** A microphone, camera or screen that a client gives to the room. */
export class Publication {
  readonly layers = new Map<number, Layer>();
  readonly subscriptions = new Set<Subscription>();
  /** The media line that carries it; none until the client has offered one. */
  mid = '';
  isAnnounced = false;
  /** Decibels below the loudest. */
  level = SILENT;
  /** The largest size that anybody watches, as far as its sender was told; -1 for none. */
  wantedSize = LARGEST;
  watchTimer?: NodeJS.Timeout;

  constructor(
    readonly owner: Peer,
    /** What the client calls it in its offers. */
    readonly clientId: string,
    readonly info: TrackInfo,
  ) {}

  get kind() {
    return this.info.type === TrackType.AUDIO ? 'audio' : 'video';
  }

  addLayer(ssrc: number, size: number) {
    const layer = new Layer(ssrc, size);
    this.layers.set(ssrc, layer);
    return layer;
  }

  /** The largest layer up to the size that is being sent now. */
  bestLayer(size: number, now: number) {
    let best: Layer | undefined;
    for (const layer of this.layers.values()) {
      const fits = layer.size <= size && now - layer.lastAt < STILL_SENT_MS;
      if (fits && (!best || layer.size > best.size)) best = layer;
    }
    return best;
  }

  askForWholePicture(layer: Layer | undefined, now: number) {
    if (!layer || now - layer.wholePictureAskedAt < WHOLE_PICTURE_EVERY_MS) return;
    layer.wholePictureAskedAt = now;
    this.owner.send(writeRtcp(RTCP.payloadFeedback, 1, [1, layer.ssrc]));
  }

  receive(packet: RtpPacket, layer: Layer, now: number) {
    layer.note(packet.sequence, now);
    for (const subscription of this.subscriptions) subscription.forward(packet, layer, now);
  }
}
