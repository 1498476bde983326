/*
 * Holds the peers of one call and passes on what concerns more than one of them. join() adds a
 * peer, greets it, tells the others and subscribes it to what they have announced; from then on
 * its messages go straight to the peer, which calls back here to reach the rest. A clock drives
 * what depends on time: closing silent peers, reports to senders, speakers and line quality. A
 * closed peer leaves through forget(), and the last one to go stops the clock and tells the owner.
 */
import {
  ClientConfigSetting,
  ClientConfiguration,
  ConnectionQuality,
  ConnectionQualityInfo,
  ConnectionQualityUpdate,
  DisconnectReason,
  JoinResponse,
  ParticipantUpdate,
  Room as RoomInfo,
  ServerInfo,
  SignalRequest,
  SpeakerInfo,
  SpeakersChanged,
  SubscribedCodec,
  SubscribedQuality,
  SubscribedQualityUpdate,
  VideoQuality,
  type JoinRequest,
  type SignalResponse,
} from '@livekit/protocol';
import type { WebSocket } from 'ws';

import type { Grant } from './grants';
import type { Publication } from './media/publication';
import { newId, Peer } from './peer';

/**
 * Other intervals are multiples of this: reports go out every second tick, so each 500 ms, and
 * quality every eighth, so each 2 s.
 */
const TICK_MS = 250;
const PING_SECONDS = 5;
const PING_TIMEOUT_SECONDS = 15;
/** Clients ping; one that doesn't any more has lost its line, but may come back. */
const LOST_MS = 8000;
/**
 * Between the two limits a peer stays in the room and is shown as lost; after this one it is
 * closed.
 */
const GONE_MS = 30_000;
/**
 * Levels count downwards from full loudness, so a larger number is quieter; from this one on it is
 * silence.
 */
const QUIETEST = 45;
const SIZES = [VideoQuality.LOW, VideoQuality.MEDIUM, VideoQuality.HIGH];

/** Those who hear and see each other. */
export class Room {
  readonly id = newId('RM_');
  readonly peers = new Map<string, Peer>();
  /**
   * What the clients were last told, by peer id, so that only changes are sent.
   */
  private readonly loudness = new Map<string, number>();
  private ticks = 0;
  private readonly clock = setInterval(() => this.tick(), TICK_MS);

  constructor(
    private readonly name: string,
    private readonly owner: {
      onEmpty(): void;
      qualityOf(userId: number): ConnectionQuality;
      complain(error: Error): void;
    },
  ) {}

  async join(socket: WebSocket, grant: Grant, request: JoinRequest) {
    // Taken before the new peer is added, or it would be greeted with itself.
    const others = [...this.peers.values()];
    const peer = new Peer(this, socket, grant);
    this.peers.set(grant.identity, peer);
    // Being async, it turns a message that can't be decoded into a rejection, which ends up in
    // complain like any failure in handle().
    const receive = async (bytes: Buffer) => peer.handle(SignalRequest.fromBinary(bytes).message);
    socket.on('message', (bytes) => void receive(bytes as Buffer).catch(this.owner.complain));
    socket.on('error', this.owner.complain);
    peer.tell({ case: 'join', value: this.welcome(peer, others) });
    const update = new ParticipantUpdate({ participants: [peer.info] });
    for (const other of others) other.tell({ case: 'update', value: update });
    // Done before the first offer is answered, so that its free lines can be filled at once.
    for (const publication of others.flatMap((other) => [...other.publications.values()])) {
      if (publication.isAnnounced) peer.subscribe(publication);
    }
    if (request.publisherOffer) await peer.answer(request.publisherOffer);
  }

  private welcome(peer: Peer, others: Peer[]) {
    return new JoinResponse({
      room: new RoomInfo({ sid: this.id, name: this.name, numParticipants: this.peers.size }),
      participant: peer.info,
      otherParticipants: others.map(({ info }) => info),
      serverVersion: '1.9.0',
      serverInfo: new ServerInfo({ version: '1.9.0', protocol: 16 }),
      pingInterval: PING_SECONDS,
      pingTimeout: PING_TIMEOUT_SECONDS,
      subscriberPrimary: false,
      // After a broken socket they join anew.
      clientConfiguration: new ClientConfiguration({
        resumeConnection: ClientConfigSetting.DISABLED,
      }),
    });
  }

  publication(id: string) {
    for (const { publications } of this.peers.values()) {
      if (publications.has(id)) return publications.get(id);
    }
    return undefined;
  }

  tell(message: SignalResponse['message']) {
    for (const peer of this.peers.values()) peer.tell(message);
  }

  passData(from: Peer, label: string, bytes: Buffer) {
    for (const peer of this.peers.values()) if (peer !== from) peer.sendData(label, bytes);
  }

  /** After a peer has closed. */
  forget(peer: Peer) {
    const { identity } = peer.grant;
    // A newer peer may have taken over this identity; its entry must stay.
    if (this.peers.get(identity) === peer) this.peers.delete(identity);
    this.loudness.delete(peer.id);
    // The peer is already marked as closed, so this tells the others that it has disconnected.
    const update = new ParticipantUpdate({ participants: [peer.info] });
    this.tell({ case: 'update', value: update });
    if (this.peers.size) return;
    clearInterval(this.clock);
    this.owner.onEmpty();
  }

  /** A sender needs no picture larger than anybody watches: more at once, less after a while. */
  tellWantedSize(publication: Publication) {
    if (publication.kind !== 'video') return;
    const largest = () => {
      const watched = [...publication.subscriptions].filter(({ isPaused }) => !isPaused);
      // With nobody watching it is -1, which is below every quality and so switches them all off.
      return Math.max(-1, ...watched.map(({ size }) => size));
    };
    const tell = () => {
      const size = largest();
      // The track may have ended, or the size may have changed back, while the timer ran.
      if (!publication.owner.publications.has(publication.info.sid)) return;
      if (publication.wantedSize === size) return;
      publication.wantedSize = size;
      const qualities = SIZES.map(
        (quality) => new SubscribedQuality({ quality, enabled: quality <= size }),
      );
      const update = new SubscribedQualityUpdate({
        trackSid: publication.info.sid,
        subscribedQualities: qualities,
        subscribedCodecs: [new SubscribedCodec({ codec: 'vp8', qualities })],
      });
      publication.owner.tell({ case: 'subscribedQualityUpdate', value: update });
    };
    // Each call starts the wait anew, so a smaller size is told only after two seconds without
    // another change. The size is worked out again when the timer fires.
    clearTimeout(publication.watchTimer);
    publication.watchTimer = setTimeout(tell, largest() > publication.wantedSize ? 0 : 2000);
  }

  private tick() {
    const now = Date.now();
    this.ticks += 1;
    // A copy, since closing a peer takes it out of the map.
    for (const peer of [...this.peers.values()]) {
      if (now - peer.heardAt > GONE_MS) peer.close(DisconnectReason.CLIENT_INITIATED);
      else if (this.ticks % 2 === 0) peer.intake.report(now);
    }
    this.tellSpeakers();
    if (this.ticks % 8 === 0) this.tellQuality();
  }

  private tellSpeakers() {
    const changed: SpeakerInfo[] = [];
    for (const { id, publications } of this.peers.values()) {
      const microphones = [...publications.values()].filter(
        ({ kind, info }) => kind === 'audio' && !info.muted,
      );
      // The lowest number is the loudest microphone; without any it is 127, which is silent.
      const decibels = Math.min(127, ...microphones.map(({ level }) => level));
      // In steps, or every breath would be news.
      const steps = Math.max(1, Math.round(10 ** (-decibels / 20) * 20));
      // A level of 20 gives 0.1 * 20 = 2 steps, so 0.1. A level of 40 gives 0.2, rounded to 0 and
      // raised to one step, so 0.05: whoever is heard at all never shows as 0.
      const level = decibels < QUIETEST ? steps / 20 : 0;
      if (level === (this.loudness.get(id) ?? 0)) continue;
      this.loudness.set(id, level);
      changed.push(new SpeakerInfo({ sid: id, level, active: level > 0 }));
    }
    if (!changed.length) return;
    this.tell({ case: 'speakersChanged', value: new SpeakersChanged({ speakers: changed }) });
  }

  private tellQuality() {
    const now = Date.now();
    const updates = [...this.peers.values()].map(({ id, userId, heardAt }) => {
      // Silence outweighs whatever quality the owner would name.
      const isLost = now - heardAt > LOST_MS;
      const quality = isLost ? ConnectionQuality.LOST : this.owner.qualityOf(userId);
      return new ConnectionQualityInfo({ participantSid: id, quality, score: 5 });
    });
    this.tell({ case: 'connectionQuality', value: new ConnectionQualityUpdate({ updates }) });
  }
}
