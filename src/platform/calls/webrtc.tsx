/** Direct links between two devices: the globals of WebRTC, and what isn't the same everywhere. */
import { RTCView, type MediaStream as PhoneStream } from '@livekit/react-native-webrtc';

import './webrtcGlobals';
import type { StreamViewProps } from './webrtc.types';

const onPhone = (stream: MediaStream) => stream as unknown as PhoneStream;

/** The picture of a stream, without its sound. */
export const StreamView = ({ stream, ...look }: StreamViewProps) => (
  <RTCView {...look} streamURL={onPhone(stream).toURL()} objectFit="cover" />
);

/** Closes the microphone or the camera behind a stream. Here that takes more than stopping its tracks. */
export const endStream = (stream: MediaStream) => onPhone(stream).release();

/** The phone plays by itself what arrives. */
export const playSound = (track: MediaStreamTrack) => () => {};
