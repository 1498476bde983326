import {
  isTrackReference,
  LiveKitRoom,
  VideoTrack,
  type TrackReferenceOrPlaceholder,
} from '@livekit/components-react';
import type { ComponentProps } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

export {
  RoomAudioRenderer,
  useConnectionState,
  useLocalParticipant,
  useRemoteParticipants,
  useRoomContext,
  useTracks,
} from '@livekit/components-react';
export { ConnectionQuality, RoomEvent, Track } from 'livekit-client';

/** It draws a box of its own around what it holds. */
const FILL = { display: 'contents' } as const;

export const RoomView = (props: ComponentProps<typeof LiveKitRoom>) => (
  <LiveKitRoom {...props} style={FILL} />
);

interface VideoViewProps {
  trackRef: TrackReferenceOrPlaceholder | undefined;
  style?: StyleProp<ViewStyle>;
  objectFit?: 'cover' | 'contain';
  mirror?: boolean;
  zOrder?: number;
}

export const VideoView = ({
  trackRef,
  style,
  objectFit = 'cover',
  mirror,
  zOrder,
}: VideoViewProps) => {
  if (!trackRef || !isTrackReference(trackRef)) return null;
  const transform = mirror ? 'scaleX(-1)' : undefined;
  const box = StyleSheet.flatten(style) as object;
  return (
    <VideoTrack trackRef={trackRef} style={{ ...box, objectFit, zIndex: zOrder, transform }} />
  );
};
