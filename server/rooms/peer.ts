/*
 * Turns the signalling messages of one client into publications and subscriptions, and its offers
 * into answers. A publication begins in addTrack() without a media line, gets one in takeLine()
 * when an offer carries it, and is then announced so that the other peers subscribe. A
 * subscription goes the other way: subscribe() asks the client for an offer, and fillLine() ties
 * the subscription to a free line in it. Each subscription is held twice, here and in its
 * publication's set, and both must change together before the room works out the wanted size.
 * close() undoes all this in a fixed order and then leaves the room.
 */
import { randomBytes } from 'node:crypto';

import {
  DisconnectReason,
  LeaveRequest,
  LeaveRequest_Action,
  MediaSectionsRequirement,
  MuteTrackRequest,
  ParticipantInfo,
  ParticipantInfo_State,
  ParticipantPermission,
  ParticipantUpdate,
  Pong,
  SessionDescription as Description,
  SignalResponse,
  TrackInfo,
  TrackPublishedResponse,
  TrackType,
  VideoQuality,
  type AddTrackRequest,
  type SignalRequest,
  type UpdateTrackSettings,
} from '@livekit/protocol';
import { parse, type MediaDescription, type SessionDescription } from 'sdp-transform';
import type { WebSocket } from 'ws';

import { codecOf, isSent, midOf, writeAnswer } from './answer';
import type { Grant } from './grants';
import { Intake } from './media/intake';
import { LARGEST, Publication, SILENT } from './media/publication';
import { Subscription } from './media/subscription';
import type { Room } from './room';
import { Transport } from './transport';

/** Publications and subscriptions that change together make one offer. */
const GATHER_MS = 20;

/** The prefix tells clients what the id belongs to. */
export const newId = (prefix: string) => prefix + randomBytes(9).toString('hex');

/** One client in a room. It makes every offer, and this side answers. */
export class Peer {
  readonly id = newId('PA_');
  readonly publications = new Map<string, Publication>();
  readonly subscriptions = new Map<string, Subscription>();
  isClosed = false;
  heardAt = Date.now();
  readonly intake = new Intake(this);

  /**
   * In whole seconds, since BigInt() throws on a fraction.
   */
  private readonly joinedAt = BigInt(Math.floor(Date.now() / 1000));
  private readonly transport: Transport;
  /**
   * The latest offer, in which askForOffer() counts lines; none until the client has sent its
   * first.
   */
  private offer?: SessionDescription;
  /**
   * True from the moment an offer is asked for until the next one comes in, so that changes in
   * between don't ask again.
   */
  private awaitsOffer = false;
  private version = 1;

  constructor(
    private readonly room: Room,
    readonly socket: WebSocket,
    readonly grant: Grant,
  ) {
    this.transport = new Transport(this.id, {
      onPacket: (bytes) => {
        // Packets can still come in while the connection closes, when the publications are already
        // gone.
        if (!this.isClosed) this.intake.receive(bytes);
      },
      onData: (label, bytes) => room.passData(this, label, bytes),
      // This reason isn't CLIENT_INITIATED, so close() does send a leave message, and its action
      // tells the client to join anew.
      onLost: () => this.close(DisconnectReason.STATE_MISMATCH, LeaveRequest_Action.RECONNECT),
    });
  }

  /** Identities are a person's id, with a colon and the device behind it. */
  get userId() {
    // parseInt stops at the colon: '17:phone' gives 17.
    return Number.parseInt(this.grant.identity, 10);
  }

  get info() {
    const { id, grant, joinedAt, version, publications } = this;
    const { identity, name, canPublish } = grant;
    // A track that still waits for its media line isn't shown to others, though isPublisher below
    // already counts it.
    const announced = [...publications.values()].filter(({ isAnnounced }) => isAnnounced);
    return new ParticipantInfo({
      ...{ sid: id, identity, name, joinedAt, version },
      state: this.isClosed ? ParticipantInfo_State.DISCONNECTED : ParticipantInfo_State.ACTIVE,
      tracks: announced.map(({ info }) => info),
      isPublisher: publications.size > 0,
      permission: new ParticipantPermission({
        ...{ canPublish, canSubscribe: true, canPublishData: true },
      }),
    });
  }

  tell(message: SignalResponse['message']) {
    const { socket } = this;
    // What can't be sent now is dropped, not queued.
    if (socket.readyState === socket.OPEN) socket.send(new SignalResponse({ message }).toBinary());
  }

  private tellChanged() {
    // Raised before info is read, so that the update carries the new number.
    this.version += 1;
    this.room.tell({ case: 'update', value: new ParticipantUpdate({ participants: [this.info] }) });
  }

  send(bytes: Buffer) {
    if (!this.isClosed) this.transport.send(bytes);
  }

  sendData(label: string, bytes: Buffer) {
    if (!this.isClosed) this.transport.sendData(label, bytes);
  }

  async handle(message: SignalRequest['message']) {
    // Any message counts as a sign of life, not just a ping; the room's clock closes peers that
    // stay silent too long.
    this.heardAt = Date.now();
    if (this.isClosed) return;
    switch (message.case) {
      case 'offer':
        return this.answer(message.value);
      case 'trickle': {
        const { candidate } = JSON.parse(message.value.candidateInit);
        // An empty candidate marks the end of the list and has nothing to add.
        return candidate && this.transport.addCandidate(candidate);
      }
      case 'addTrack':
        return this.addTrack(message.value);
      case 'mute':
        return this.noteMuted(message.value.sid, message.value.muted);
      case 'trackSetting':
        return this.changeSubscriptions(message.value);
      case 'subscription': {
        const { trackSids, subscribe } = message.value;
        // Ids that no peer publishes any more fall out here.
        for (const publication of trackSids.flatMap((id) => this.room.publication(id) ?? [])) {
          if (subscribe) this.subscribe(publication);
          else this.unsubscribe(publication);
        }
        return;
      }
      case 'ping':
        return this.tell({ case: 'pong', value: message.value });
      case 'pingReq': {
        const { timestamp } = message.value;
        const pong = { lastPingTimestamp: timestamp, timestamp: BigInt(Date.now()) };
        return this.tell({ case: 'pongResp', value: new Pong(pong) });
      }
      case 'leave':
        // With this reason close() sends no leave message back.
        return this.close(DisconnectReason.CLIENT_INITIATED);
    }
  }

  private addTrack(wanted: AddTrackRequest) {
    if (!this.grant.canPublish) return;
    const { type, name, muted, width, height, source, layers, stream } = wanted;
    const track = new TrackInfo({
      ...{ sid: newId('TR_'), type, name, muted, width, height, source, layers, stream },
      simulcast: layers.length > 1,
      mimeType: type === TrackType.AUDIO ? 'audio/opus' : 'video/VP8',
    });
    // An empty cid falls through to the next one too. takeLine() later looks for this id in the
    // offer, while the reply below repeats the cid of the request.
    const clientId = wanted.simulcastCodecs[0]?.cid || wanted.cid;
    // Others don't hear of it yet: answer() announces it once an offer has a line for it.
    this.publications.set(track.sid, new Publication(this, clientId, track));
    const published = new TrackPublishedResponse({ cid: wanted.cid, track });
    this.tell({ case: 'trackPublished', value: published });
  }

  private noteMuted(trackId: string, muted: boolean) {
    const publication = this.publications.get(trackId);
    if (!publication) return;
    publication.info.muted = muted;
    // Otherwise the last loud level would count again as soon as the track is unmuted, before a
    // new one has come in.
    if (muted) publication.level = SILENT;
    this.tellChanged();
  }

  /** Tells the client to turn its microphone off. */
  mute() {
    // This is just a request. The track counts as muted when the client answers with a mute
    // message of its own, which noteMuted() takes.
    for (const { kind, info } of this.publications.values()) {
      const isOn = kind === 'audio' && !info.muted;
      const request = new MuteTrackRequest({ sid: info.sid, muted: true });
      if (isOn) this.tell({ case: 'mute', value: request });
    }
  }

  /** The client tells how large it shows a picture, or that it doesn't. */
  private changeSubscriptions({
    trackSids,
    disabled,
    width,
    height,
    quality,
  }: UpdateTrackSettings) {
    // A layer may fall a tenth short. A picture shown 380 high needs 342, so a layer of 360 will
    // do and 720 isn't fetched. Shorter sides are compared, so upright and wide pictures are
    // treated alike.
    const needed = Math.min(width, height) * 0.9;
    for (const subscription of trackSids.flatMap((id) => this.subscriptions.get(id) ?? [])) {
      const { publication } = subscription;
      const { layers } = publication.info;
      // Takes the first layer that is large enough, which is the smallest one only if the layers
      // are listed from small to large. Its index then serves as the size.
      const enough = layers.findIndex((layer) => Math.min(layer.width, layer.height) >= needed);
      const named = quality === VideoQuality.OFF ? LARGEST : quality;
      // Without a width the named quality decides. If no layer is large enough, the largest has to
      // do.
      subscription.size = width ? (enough < 0 ? LARGEST : enough) : named;
      // Size and pause must be set before the room is told, since it counts the sizes of
      // subscriptions that aren't paused.
      subscription.pause(disabled);
      // Pausing made the subscription forget its layer, and video starts again only at a key
      // frame.
      if (!disabled) subscription.askForWholePicture();
      this.room.tellWantedSize(publication);
    }
  }

  subscribe(publication: Publication) {
    const { sid } = publication.info;
    // The owner and those already subscribed are passed over, so callers can offer a publication
    // to everybody in the room.
    if (publication.owner === this || this.subscriptions.has(sid)) return;
    const subscription = new Subscription(publication, (bytes) => this.send(bytes));
    this.subscriptions.set(sid, subscription);
    publication.subscriptions.add(subscription);
    this.room.tellWantedSize(publication);
    // Until an offer brings a line, the subscription has no mid and forwards nothing.
    this.askForOffer();
  }

  unsubscribe(publication: Publication) {
    const subscription = this.subscriptions.get(publication.info.sid);
    // Most callers don't check first: unpublish() goes through all peers, also those without a
    // subscription.
    if (!subscription) return;
    this.subscriptions.delete(publication.info.sid);
    publication.subscriptions.delete(subscription);
    this.room.tellWantedSize(publication);
    // In the next answer the line becomes inactive, or goes to a waiting subscription of the same
    // kind.
    this.askForOffer();
  }

  /** With as many more lines as are missing. */
  private askForOffer() {
    // Before the first offer there are no lines to count; answer() asks at its end if some are
    // still missing.
    if (this.awaitsOffer || !this.offer) return;
    this.awaitsOffer = true;
    setTimeout(() => {
      // Counted when the timer fires, so changes made meanwhile are included. Three videos wanted
      // and two receiving lines give 1; more lines than wanted give 0. The message goes out even
      // with two zeros, as after an unsubscribe.
      const missing = (kind: string) => {
        const isFree = ({ type, port, direction }: MediaDescription) =>
          type === kind && port !== 0 && direction === 'recvonly';
        const lines = this.offer?.media.filter(isFree).length ?? 0;
        const wanted = [...this.subscriptions.values()].filter(
          ({ publication }) => publication.kind === kind,
        );
        return Math.max(0, wanted.length - lines);
      };
      const numbers = { numAudios: missing('audio'), numVideos: missing('video') };
      this.tell({
        case: 'mediaSectionsRequirement',
        value: new MediaSectionsRequirement(numbers),
      });
    }, GATHER_MS);
  }

  async answer({ sdp, id }: Description) {
    const offer = parse(sdp);
    // Both are set before the wait below, so that a subscription added meanwhile is measured
    // against this offer and can ask for another.
    this.offer = offer;
    this.awaitsOffer = false;
    const own = await this.transport.describe(offer);
    // The peer may have closed during the wait.
    if (this.isClosed) return;

    const carried = new Set<Publication>();
    // Filled by fillLine() while the answer is written, so it is complete only after writeAnswer()
    // has returned.
    const midToTrackId: Record<string, string> = {};
    const answer = writeAnswer(offer, own, id, (line) => {
      this.intake.learnExtensions(line);
      if (isSent(line)) return this.takeLine(line, carried);
      return this.fillLine(line, midToTrackId);
    });
    const description = new Description({ type: 'answer', sdp: answer, id, midToTrackId });
    this.tell({ case: 'answer', value: description });

    // A publication that had a line and isn't carried any more has ended. One that never had a
    // line stays and waits for a later offer.
    for (const publication of [...this.publications.values()]) {
      if (carried.has(publication)) this.announce(publication);
      else if (publication.mid) this.unpublish(publication);
    }
    // This offer had too few lines for them.
    if ([...this.subscriptions.values()].some(({ mid }) => !mid)) this.askForOffer();
  }

  /** A line on which the client sends. */
  private takeLine(line: MediaDescription, carried: Set<Publication>) {
    const { rids = [], simulcast, ssrcs } = line;
    const mid = midOf(line);
    // The msid names the stream and then the track; the last word is the id that the client gave
    // in addTrack.
    const clientId = String(line.msid ?? '')
      .split(' ')
      .pop();
    const all = [...this.publications.values()];
    // A line already in use keeps its publication; the client's id matters just for one without a
    // line.
    const publication =
      all.find((known) => known.mid === mid) ??
      all.find((fresh) => !fresh.mid && fresh.clientId === clientId);
    if (publication) {
      publication.mid = mid;
      carried.add(publication);
      // Without named layers it has one, which packets needn't name.
      if (ssrcs?.length && !rids.length)
        this.intake.learnStream(Number(ssrcs[0].id), publication, 0);
    }
    // The client's layers are repeated with the direction turned round: what it sends is received
    // here.
    return [
      'a=recvonly',
      ...rids.map(({ id }) => `a=rid:${id} recv`),
      ...(simulcast ? [`a=simulcast:recv ${simulcast.list1}`] : []),
    ];
  }

  /** A line on which the client would like to receive. */
  private fillLine(line: MediaDescription, midToTrackId: Record<string, string>) {
    const mid = midOf(line);
    const all = [...this.subscriptions.values()];
    // A known line keeps its subscription; a new one goes to the first of its kind still waiting.
    const subscription =
      all.find((known) => known.mid === mid) ??
      all.find((fresh) => !fresh.mid && fresh.publication.kind === line.type);
    if (line.direction !== 'recvonly' || !subscription) return ['a=inactive'];
    const { ssrc, publication } = subscription;
    const { sid } = publication.info;
    const owner = publication.owner.id;
    // From here on forward() lets packets through, under the payload type that the client gave
    // this line.
    subscription.mid = mid;
    subscription.payloadType = codecOf(line).payload;
    // A viewer can begin only with a key frame, and the next might be far off.
    subscription.askForWholePicture();
    midToTrackId[mid] = sid;
    // Names both owner and track, as in 'PA_1|TR_2 TR_2'.
    const stream = `${owner}|${sid} ${sid}`;
    const names = [`a=ssrc:${ssrc} cname:${owner}`, `a=ssrc:${ssrc} msid:${stream}`];
    return ['a=sendonly', `a=msid:${stream}`, ...names];
  }

  private announce(publication: Publication) {
    // answer() comes here again with each later offer that carries the track.
    if (publication.isAnnounced) return;
    // Set first, because info leaves out tracks that aren't announced. The others then learn of
    // the track before they are asked to receive it.
    publication.isAnnounced = true;
    this.tellChanged();
    this.room.tellWantedSize(publication);
    for (const peer of this.room.peers.values()) peer.subscribe(publication);
  }

  private unpublish(publication: Publication) {
    // Deleted first, so that the update below no longer lists it.
    this.publications.delete(publication.info.sid);
    this.intake.forget(publication);
    // On closing, the room sends one last update for the whole peer instead.
    if (!this.isClosed) this.tellChanged();
    for (const peer of this.room.peers.values()) peer.unsubscribe(publication);
    // Must come last: each unsubscribe above may start this timer again.
    clearTimeout(publication.watchTimer);
  }

  /** Without a word. */
  drop() {
    // Cuts the socket without a closing handshake. The other peers still hear of it through
    // close().
    this.socket.terminate();
    this.close(DisconnectReason.CLIENT_INITIATED);
  }

  close(reason: DisconnectReason, action = LeaveRequest_Action.DISCONNECT) {
    if (this.isClosed) return;
    if (reason !== DisconnectReason.CLIENT_INITIATED) {
      // Has to go out while the socket is still open.
      this.tell({ case: 'leave', value: new LeaveRequest({ reason, action }) });
    }
    // Set before the rest: it stops a second close, holds back an update for each track and makes
    // info say that the peer has disconnected.
    this.isClosed = true;
    for (const publication of [...this.publications.values()]) this.unpublish(publication);
    for (const { publication } of [...this.subscriptions.values()]) this.unsubscribe(publication);
    // By now the peer has no tracks or subscriptions left, so the room's last update shows it
    // empty. If nobody else is there, the room ends here.
    this.room.forget(this);
    this.transport.close();
    this.socket.close();
  }
}
