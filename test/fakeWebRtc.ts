/** A stand-in for a browser's WebRTC that is strict about the order of things. Nothing arrives on the other side. */
type Kind = 'audio' | 'video';

/**
 * A track goes from 'live' to 'ended' and never back. Stopping it fires no event, as in a browser.
 */
class FakeTrack extends EventTarget {
  enabled = true;
  readyState = 'live';
  constructor(readonly kind: Kind) {
    super();
  }
  stop() {
    this.readyState = 'ended';
  }
}

class FakeStream {
  constructor(private tracks: FakeTrack[] = []) {}
  getTracks = () => this.tracks;
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio');
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video');
}

interface Description {
  type: 'offer' | 'answer';
  sdp: string;
}

/**
 * Keeps the turn-taking of offer and answer: a local offer sets `awaits`, and only a remote answer
 * clears it. Steps out of turn reject, so a test fails where a wrong order would otherwise go
 * unnoticed.
 */
class FakeConnection extends EventTarget {
  connectionState = 'new';
  localDescription: Description | null = null;
  remoteDescription: Description | null = null;
  /** Candidates among them, as they were taken. */
  readonly taken: unknown[] = [];
  /**
   * One entry for each transceiver, in the order of adding, which is also the order of the kinds
   * in the sdp.
   */
  private readonly lines: {
    direction: string;
    sender: { track: FakeTrack | null; replaceTrack: (track: FakeTrack | null) => Promise<void> };
    receiver: { track: FakeTrack };
  }[] = [];
  private awaits: Description['type'] | null = null;

  getTransceivers = () => this.lines;
  /**
   * The receiver has its track at once, before any description is exchanged. The sender may start
   * without one.
   */
  addTransceiver(kind: Kind, { direction }: { direction: string }, track: FakeTrack | null = null) {
    const sender = {
      track,
      // Writes to the same sender object that `lines` holds, so the next description shows the new
      // track.
      async replaceTrack(next: FakeTrack | null) {
        sender.track = next;
      },
    };
    this.lines.push({ direction, sender, receiver: { track: new FakeTrack(kind) } });
    return sender;
  }
  addTrack = (track: FakeTrack) =>
    this.addTransceiver(track.kind, { direction: 'sendrecv' }, track);

  private describe(type: Description['type']) {
    if (this.connectionState === 'closed') throw new Error('closed');
    // The sdp is just the kinds being sent: an audio line with a track and a video line without
    // one give "audio,none".
    return { type, sdp: this.lines.map(({ sender }) => sender.track?.kind ?? 'none').join() };
  }
  createOffer = async () => this.describe('offer');
  createAnswer = async () => this.describe('answer');
  async setLocalDescription(description: Description) {
    if (this.awaits) throw new Error('The last offer has no answer yet');
    this.localDescription = description;
    if (description.type === 'offer') this.awaits = 'answer';
  }
  async setRemoteDescription(description: Description) {
    // An answer is taken only while an own offer is out, and an offer only while none is. For an
    // answer without an offer the comparison is true against false, which throws.
    if ((description.type === 'answer') !== (this.awaits === 'answer')) throw new Error('Unasked');
    this.awaits = null;
    this.remoteDescription = description;
    // Descriptions and candidates go into one list, so a test can check their order relative to
    // each other.
    this.taken.push(description.type);
  }
  async addIceCandidate(candidate: { candidate: string } | null) {
    // As in a browser, a candidate is refused until there is a remote description to apply it to.
    if (!this.remoteDescription) throw new Error('Too early');
    this.taken.push(candidate?.candidate ?? null);
  }

  /**
   * Lets a test play the network. The state is set before the event, because listeners read it
   * from the connection.
   */
  becomes(state: string) {
    this.connectionState = state;
    this.dispatchEvent(new Event('connectionstatechange'));
  }
  /**
   * Fires no event, since a browser does not report a close that the page itself asked for.
   */
  close() {
    this.connectionState = 'closed';
  }
}

/** Devices open when the test lets them. */
export const fakeWebRtc = () => {
  const connections: FakeConnection[] = [];
  const tracks: FakeTrack[] = [];
  const asked: { wanted: string; settle: (isAllowed: boolean) => void }[] = [];

  vi.stubGlobal('MediaStream', FakeStream);
  vi.stubGlobal(
    'RTCPeerConnection',
    class extends FakeConnection {
      /**
       * Registers each connection that the app makes by itself, so that the test can reach it.
       */
      constructor() {
        super();
        connections.push(this);
      }
    },
  );
  // The promise stays open until the test settles it, which leaves room to act while the user is
  // still being asked. Each request yields a single track.
  const getUserMedia = ({ video }: { video?: { facingMode: string } }) =>
    new Promise((resolve, reject) => {
      const settle = (isAllowed: boolean) => {
        if (!isAllowed) return reject(new Error('refused'));
        const track = new FakeTrack(video ? 'video' : 'audio');
        tracks.push(track);
        resolve(new FakeStream([track]));
      };
      asked.push({ wanted: video?.facingMode ?? 'microphone', settle });
    });
  const permissions = { query: async () => ({ state: 'granted' }) };
  vi.stubGlobal('navigator', { userAgent: '', permissions, mediaDevices: { getUserMedia } });

  return {
    connection: () => connections[connections.length - 1],
    tracks,
    /** "microphone", or the side of the camera. */
    asked: () => asked.map(({ wanted }) => wanted),
    // Settles the oldest open request first and throws if there is none. Advancing by 0 lets the
    // app's waiting promises go on before the test does; it needs fake timers.
    async answer(isAllowed = true) {
      asked.shift()!.settle(isAllowed);
      await vi.advanceTimersByTimeAsync(0);
    },
    // Counts only tracks from getUserMedia, not those of receivers, so an empty list means that
    // camera and microphone were released.
    live: () => tracks.filter(({ readyState }) => readyState === 'live').map(({ kind }) => kind),
  };
};
