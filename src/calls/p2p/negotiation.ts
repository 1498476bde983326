import { warnBg } from '@/lib/warnBg';

import type { IceCandidateInit, P2pSignalContent } from './envelope';

interface Link {
  connection: RTCPeerConnection;
  /** Whoever placed the call makes every offer, so that two never cross. */
  role: 'offer' | 'answer';
  /** Settles once there is a microphone to speak of. */
  isReady: Promise<unknown>;
  send: (content: P2pSignalContent) => void;
}

/** Agrees with the other side on what is sent, and finds the ways between the two devices. */
export const createNegotiation = ({ connection, role, isReady, send }: Link) => {
  /** Ways that the other side has told before there was a description that they belong to. */
  let early: (IceCandidateInit | null)[] = [];
  let isUnanswered = false;
  let isOutdated = false;

  const sendDescription = (kind: 'offer' | 'answer') => {
    const sdp = connection.localDescription?.sdp;
    if (sdp) send({ kind, sdp });
  };

  /** One at a time: what changes before the answer is there goes into the next. */
  const offer = async () => {
    isOutdated = isUnanswered;
    if (isUnanswered) return;
    isUnanswered = true;
    await isReady;
    await connection.setLocalDescription(await connection.createOffer());
    sendDescription('offer');
  };

  const answer = async () => {
    await isReady;
    await connection.setLocalDescription(await connection.createAnswer());
    sendDescription('answer');
  };

  const addCandidate = (candidate: IceCandidateInit | null) =>
    // One way less does no harm.
    connection.addIceCandidate(candidate).catch((error) => warnBg('p2p addIceCandidate', error));

  const takeDescription = async (type: 'offer' | 'answer', sdp: string) => {
    await connection.setRemoteDescription({ type, sdp });
    const candidates = early;
    early = [];
    for (const candidate of candidates) await addCandidate(candidate);
  };

  /** The other side wants to send video: the next offer needs a line for it. */
  const makeRoomForVideo = () => {
    const lines = connection.getTransceivers();
    if (lines.some(({ receiver }) => receiver.track.kind === 'video')) return;
    connection.addTransceiver('video', { direction: 'recvonly' });
  };

  return {
    /** After what this side sends has changed, and at the start. */
    async renew() {
      if (role === 'offer') await offer();
      else send({ kind: 'renegotiate' });
    },

    async take(content: P2pSignalContent) {
      if (content.kind === 'candidate') {
        if (connection.remoteDescription) await addCandidate(content.candidate);
        else early.push(content.candidate);
      } else if (content.kind === 'offer' && role === 'answer') {
        await takeDescription('offer', content.sdp);
        await answer();
      } else if (content.kind === 'answer' && role === 'offer') {
        await takeDescription('answer', content.sdp);
        isUnanswered = false;
        if (isOutdated) await offer();
      } else if (content.kind === 'renegotiate' && role === 'offer') {
        makeRoomForVideo();
        await offer();
      }
    },
  };
};
