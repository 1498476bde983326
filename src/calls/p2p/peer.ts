/** One direct link between the two devices of a call, from the opening of the microphone to its end. */
import { AppState } from 'react-native';

import { endStream, playSound } from '@/platform/calls/webrtc';

import { createCamera } from './camera';
import {
  describeError,
  parseEnvelope,
  type P2pSignalContent,
  type P2pSignalEnvelope,
  toIceServers,
} from './envelope';
import { createOrderedInbox } from './inbox';
import { createNegotiation } from './negotiation';
import { createOutbox } from './outbox';
import type { CameraFacing } from '../types';

const CONNECT_TIMEOUT_MS = 8000;
const DISCONNECT_GRACE_MS = 10_000;

/** Why a call goes over to the media server. */
export type P2pFallbackReason =
  'error' | 'stalled' | 'timeout' | 'ice-failed' | 'disconnected' | 'media-denied' | 'peer-bye';

interface P2pSetup {
  /** Whoever placed the call offers. */
  role: 'offer' | 'answer';
  micOn: boolean;
  camOn: boolean;
  /** As the server sent them. */
  iceServers: readonly unknown[];
  /** Settles once the server has handed it on. */
  sendSignal: (envelope: P2pSignalEnvelope) => Promise<void>;
  onRemoteStream: (remote: MediaStream, hasVideo: boolean) => void;
  /** Also when the connection is interrupted and when it returns. */
  onConnected: (isConnected: boolean) => void;
  /** Comes once, as the last word. The link has to be closed all the same. */
  onFailed: (reason: P2pFallbackReason, detail?: string) => void;
  /** null: the camera is off. */
  onCamera: (picture: MediaStream | null, facing: CameraFacing) => void;
}

export type P2pSession = ReturnType<typeof createP2pSession>;

export const createP2pSession = ({ role, micOn, camOn, ...setup }: P2pSetup) => {
  const connection = new RTCPeerConnection({ iceServers: toIceServers(setup.iceServers) });
  const group = new MediaStream();
  const inbox = createOrderedInbox();
  const outbox = createOutbox(setup.sendSignal);
  let microphone: MediaStream | null = null;
  let stopSound = () => {};
  let connectTimer: ReturnType<typeof setTimeout> | undefined;
  let graceTimer: ReturnType<typeof setTimeout> | undefined;
  /** Failed or closed. */
  let isOver = false;
  let isClosed = false;

  const send = (content: P2pSignalContent) => {
    if (!isOver) outbox.post(content);
  };

  const end = () => {
    isOver = true;
    outbox.stop();
    clearTimeout(connectTimer);
    clearTimeout(graceTimer);
  };

  const fail = (reason: P2pFallbackReason, detail?: string) => {
    if (isOver) return;
    end();
    setup.onFailed(reason, detail);
  };

  const orFail = (step: string, work: Promise<void>) =>
    work.catch((error) => fail('error', `${step}: ${describeError(error)}`));

  const openMicrophone = async () => {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    if (isOver) return endStream(stream);
    microphone = stream;
    setMicEnabled(micOn);
    connection.addTrack(stream.getAudioTracks()[0], group);
    connectTimer = setTimeout(() => fail('timeout'), CONNECT_TIMEOUT_MS);
  };

  const setMicEnabled = (on: boolean) => {
    micOn = on;
    microphone?.getAudioTracks().forEach((track) => {
      track.enabled = on;
    });
  };

  const isReady = openMicrophone().catch((error) => fail('media-denied', describeError(error)));
  const negotiation = createNegotiation({ connection, role, isReady, send });
  const renegotiate = () => void orFail('offer', negotiation.renew());
  const camera = createCamera({ connection, group, renegotiate, onCamera: setup.onCamera });

  connection.addEventListener('icecandidate', ({ candidate }) => {
    if (!candidate) return send({ kind: 'candidate', candidate: null });
    const { sdpMid, sdpMLineIndex } = candidate;
    send({
      kind: 'candidate',
      candidate: { candidate: candidate.candidate, sdpMid, sdpMLineIndex },
    });
  });

  connection.addEventListener('connectionstatechange', () => {
    if (isOver) return;
    const { connectionState } = connection;
    if (connectionState === 'failed') return fail('ice-failed');
    if (connectionState === 'connected') {
      clearTimeout(connectTimer);
      clearTimeout(graceTimer);
      graceTimer = undefined;
      setup.onConnected(true);
    }
    if (connectionState === 'disconnected') {
      graceTimer ??= setTimeout(() => fail('disconnected'), DISCONNECT_GRACE_MS);
      setup.onConnected(false);
    }
  });

  connection.addEventListener('track', ({ track, streams: [remote] }) => {
    if (isOver) return;
    if (track.kind === 'audio') {
      stopSound();
      stopSound = playSound(track);
    }
    if (!remote) return;
    const tell = () => {
      const hasVideo = remote.getVideoTracks().some(({ muted }) => !muted);
      if (!isOver) setup.onRemoteStream(remote, hasVideo);
    };
    for (const change of ['mute', 'unmute', 'ended']) track.addEventListener(change, tell);
    tell();
  });

  const appState = AppState.addEventListener('change', (state) => {
    if (state === 'active') camera.reopen();
  });

  if (role === 'offer') renegotiate();
  if (camOn) void camera.turnOn();

  let handled = Promise.resolve();
  const handle = (envelope: P2pSignalEnvelope) => {
    if (envelope.kind === 'offer' || envelope.kind === 'answer') outbox.noteReply();
    handled = handled.then(() => orFail(`envelope ${envelope.kind}`, negotiation.take(envelope)));
  };

  return {
    setMicEnabled,
    ingest(payload: unknown) {
      if (isOver) return;
      // Nothing that was said before it matters any more, and another device may say it in the other one's place.
      const envelope = parseEnvelope(payload);
      if (envelope?.kind === 'bye') return fail('peer-bye');
      // The other side still waits for the answer.
      if (envelope?.kind === 'offer' && inbox.hasGiven(envelope.n)) outbox.repeat();
      inbox.push(payload).forEach(handle);
    },
    enableVideo: camera.turnOn,
    disableVideo: camera.turnOff,
    switchCamera: camera.flip,
    /** With a "bye" the other side goes over to the media server, too. */
    close(withBye: boolean) {
      if (isClosed) return;
      isClosed = true;
      end();
      if (withBye) outbox.post({ kind: 'bye' });
      appState.remove();
      stopSound();
      camera.close();
      if (microphone) endStream(microphone);
      connection.close();
      endStream(group);
    },
  };
};
