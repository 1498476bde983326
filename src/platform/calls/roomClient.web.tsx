import {
  isTrackReference,
  RoomAudioRenderer as AllSound,
  setLogLevel,
  useRoomContext,
  VideoTrack,
  type TrackReferenceOrPlaceholder,
} from '@livekit/components-react';
import { useEffect } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

// It tells of every short break, with the names of room and participant.
setLogLevel('silent');

export {
  RoomContext,
  useConnectionState,
  useLocalParticipant,
  useRemoteParticipants,
  useRoomContext,
  useTracks,
} from '@livekit/components-react';
/** Browsers of phones can't. */
export const canPublishScreen = !!navigator.mediaDevices?.getDisplayMedia;
export { ConnectionQuality, DisconnectReason, Room, RoomEvent, Track } from 'livekit-client';

/** A browser may keep the sound back until the page has been touched. */
export function RoomAudioRenderer() {
  const room = useRoomContext();
  useEffect(() => {
    const play = () => {
      if (!room.canPlaybackAudio) void room.startAudio();
    };
    document.addEventListener('click', play, true);
    return () => document.removeEventListener('click', play, true);
  }, [room]);
  return <AllSound />;
}

interface VideoViewProps {
  trackRef: TrackReferenceOrPlaceholder | undefined;
  style?: StyleProp<ViewStyle>;
  objectFit?: 'cover' | 'contain';
  mirror?: boolean;
  zOrder?: number;
}

/** A picture isn't stretched by the edges that it is tied to. */
const FILL = { width: '100%', height: '100%' };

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
    <VideoTrack
      trackRef={trackRef}
      style={{ ...FILL, ...box, objectFit, zIndex: zOrder, transform }}
    />
  );
};
