/** Direct links between two devices: the globals of WebRTC, and what isn't the same everywhere. */
import { RTCView, type MediaStream as PhoneStream } from '@livekit/react-native-webrtc';

import './webrtcGlobals';
import type { StreamViewProps } from './webrtc.types';

/** The picture of a stream, without its sound. */
export const StreamView = ({ stream, ...look }: StreamViewProps) => (
  <RTCView {...look} streamURL={(stream as unknown as PhoneStream).toURL()} objectFit="cover" />
);

/** The phone plays by itself what arrives. */
export const playSound = (stream: MediaStream) => () => {};
