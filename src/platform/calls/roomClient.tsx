/** The client of the media server: the room, its people and their tracks. Loaded with the first call that needs it. */
import { setLogLevel } from '@livekit/components-react';
import { registerGlobals, VideoTrack } from '@livekit/react-native';

registerGlobals();
// It tells of every short break, with the names of room and participant.
setLogLevel('silent');

export { VideoTrack as VideoView };
/** The phone plays what arrives by itself. */
export const RoomAudioRenderer = () => null;
export {
  RoomContext,
  useConnectionState,
  useLocalParticipant,
  useRemoteParticipants,
  useRoomContext,
  useTracks,
} from '@livekit/components-react';
/** Only a browser can show its screen to a call so far. */
export const canPublishScreen = false;
export { ConnectionQuality, DisconnectReason, Room, RoomEvent, Track } from 'livekit-client';
