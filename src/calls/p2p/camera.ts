import { warnBg } from '@/lib/warnBg';
import { endStream } from '@/platform/calls/webrtc';

import type { CameraFacing } from '../types';

interface Link {
  connection: RTCPeerConnection;
  /** Tells the other side which tracks belong together. */
  group: MediaStream;
  /** The other side has to agree to what is sent from now on. */
  renegotiate: () => void;
  /** null: the camera is off, perhaps because it couldn't be opened. */
  onCamera: (picture: MediaStream | null, facing: CameraFacing) => void;
}

/** The user's camera, as far as a link sends it. While it is off, none is open and the other side has no picture. */
export const createCamera = ({ connection, group, renegotiate, onCamera }: Link) => {
  let picture: MediaStream | null = null;
  let facing: CameraFacing = 'user';
  let sender: RTCRtpSender | undefined;
  let opening: Promise<boolean> | undefined;
  /** Counts what the user has wished for: a picture that comes after the next wish is of no use. */
  let wishes = 0;

  const putDown = () => {
    wishes += 1;
    opening = undefined;
    sender?.replaceTrack(null).catch((error) => warnBg('p2p camera', error));
    if (picture) endStream(picture);
    picture = null;
  };

  const setDirection = (direction: RTCRtpTransceiverDirection) => {
    const line = connection.getTransceivers().find((each) => each.sender === sender);
    if (!line || line.direction === direction) return;
    line.direction = direction;
    renegotiate();
  };

  const send = async ([track]: MediaStreamTrack[]) => {
    if (sender) {
      setDirection('sendrecv');
      return sender.replaceTrack(track);
    }
    sender = connection.addTrack(track, group);
    renegotiate();
  };

  /** Tells whether the picture of that side is sent now. */
  const tryIn = async (facingMode: CameraFacing, isWanted: () => boolean) => {
    let next: MediaStream | undefined;
    try {
      next = await navigator.mediaDevices.getUserMedia({ video: { facingMode } });
      if (isWanted()) await send(next.getVideoTracks());
      if (isWanted()) {
        [picture, facing, opening] = [next, facingMode, undefined];
        onCamera(picture, facing);
        return true;
      }
    } catch (error) {
      warnBg('p2p camera', error);
    }
    if (next) endStream(next);
    return false;
  };

  /** The first side that can be had. Many phones open no camera while another is open, so that one goes first. */
  const open = (...sides: CameraFacing[]) => {
    putDown();
    const wish = wishes;
    const isWanted = () => wish === wishes;
    const tryAll = async () => {
      for (const side of sides) if (isWanted() && (await tryIn(side, isWanted))) return true;
      if (isWanted()) turnOff();
      return false;
    };
    opening = tryAll();
    return opening;
  };

  const turnOff = () => {
    putDown();
    setDirection('recvonly');
    onCamera(null, facing);
  };

  return {
    /** Tells whether it is on. Who asks again meanwhile gets the same answer. */
    turnOn: async () => picture !== null || (opening ?? open(facing)),
    turnOff,
    flip() {
      const other = facing === 'user' ? 'environment' : 'user';
      if (picture) void open(other, facing);
    },
    /** The phone may have taken the camera away while the app was in the background. */
    reopen() {
      if (picture) void open(facing);
    },
    close: putDown,
  };
};
