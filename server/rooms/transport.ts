/*
 * Opens one WebRTC connection to a client and carries raw media packets and labelled data over it.
 * The first describe() hands the connection a simplified offer and gives back its own description
 * once all candidates are gathered; later calls get the same promise. Candidates that arrive
 * earlier wait until the offer is set. Sending before the track or channel is open drops the
 * bytes.
 */
import { PeerConnection, type DataChannel, type Track } from 'node-datachannel';
import { parse, type MediaDescription, type SessionDescription } from 'sdp-transform';

interface Listener {
  onPacket(bytes: Buffer): void;
  onData(label: string, bytes: Buffer): void;
  onLost(): void;
}

/**
 * The encrypted line to one client. The package under it is told of a single audio line, and then hands
 * over every packet untouched; the real media lines are ours to read and write.
 */
export class Transport {
  private readonly connection: PeerConnection;
  private readonly channels: DataChannel[] = [];
  private track?: Track;
  /**
   * Also tells addCandidate() that the remote description is in place.
   */
  private own?: Promise<SessionDescription>;
  /** Candidates that came before the first offer. */
  private readonly early: string[] = [];

  constructor(
    name: string,
    private readonly listener: Listener,
  ) {
    this.connection = new PeerConnection(name, {
      iceServers: [],
      disableAutoNegotiation: true,
      forceMediaTransport: true,
    });
  }

  /** How to reach this side. Only the first offer opens the line, all later ones are about media. */
  describe(offer: SessionDescription) {
    // open() runs through to its last line before it returns, so no candidate can arrive between
    // emptying the early ones and setting this.
    this.own ??= this.open(offer);
    return this.own;
  }

  private open(offer: SessionDescription) {
    const { connection, listener } = this;
    return new Promise<SessionDescription>((resolve) => {
      // Handlers come first, since the descriptions set below start the events.
      connection.onTrack((track) => {
        this.track = track;
        track.onMessage((bytes) => listener.onPacket(bytes));
      });
      connection.onDataChannel((channel) => {
        this.channels.push(channel);
        channel.onMessage((data) =>
          listener.onData(channel.getLabel(), Buffer.from(data as Buffer)),
        );
      });
      connection.onStateChange((state) => {
        if (state === 'failed') listener.onLost();
      });
      connection.onGatheringStateChange((state) => {
        // Waits for the end of gathering, so the description holds every candidate and none need
        // be sent later.
        const description = state === 'complete' && connection.localDescription();
        if (description) resolve(parse(description.sdp));
      });
      connection.setRemoteDescription(oneAudioLine(offer), 'offer');
      connection.setLocalDescription('answer');
      // A candidate needs a remote description first. '0' is the mid of the audio line in
      // oneAudioLine(), whatever the client calls its own.
      for (const candidate of this.early.splice(0)) connection.addRemoteCandidate(candidate, '0');
    });
  }

  addCandidate(candidate: string) {
    if (this.own) this.connection.addRemoteCandidate(candidate, '0');
    else this.early.push(candidate);
  }

  send(bytes: Buffer) {
    if (this.track?.isOpen()) this.track.sendMessageBinary(bytes);
  }

  sendData(label: string, bytes: Buffer) {
    // Several channels may bear the same label; each open one gets the bytes.
    for (const channel of this.channels) {
      if (channel.isOpen() && channel.getLabel() === label) channel.sendMessageBinary(bytes);
    }
  }

  close() {
    this.connection.close();
  }
}

const oneAudioLine = (offer: SessionDescription) => {
  // Credentials may stand on a media line or on the session as a whole, so both places are tried.
  const line: MediaDescription = offer.media.find(({ iceUfrag }) => iceUfrag) ?? offer.media[0];
  const print = line.fingerprint ?? offer.fingerprint;
  const common = [
    'c=IN IP4 0.0.0.0',
    `a=ice-ufrag:${line.iceUfrag ?? offer.iceUfrag}`,
    `a=ice-pwd:${line.icePwd ?? offer.icePwd}`,
    `a=fingerprint:${print?.type} ${print?.hash}`,
    'a=setup:actpass',
  ];
  // However many lines the client offers, the connection sees two, audio and data, bundled on one
  // transport.
  return [
    ...['v=0', 'o=- 1 1 IN IP4 127.0.0.1', 's=-', 't=0 0', 'a=group:BUNDLE 0 1'],
    ...['m=audio 9 UDP/TLS/RTP/SAVPF 111', ...common, 'a=mid:0', 'a=sendrecv'],
    ...['a=rtcp-mux', 'a=rtpmap:111 opus/48000/2'],
    ...['m=application 9 UDP/DTLS/SCTP webrtc-datachannel', ...common, 'a=mid:1'],
    ...['a=sctp-port:5000', 'a=max-message-size:262144', ''],
  ].join('\r\n');
};
