/** The client of the media server: the room, its people and their tracks. Loaded with the first call that needs it. */
import { LiveKitRoom, VideoTrack } from '@livekit/react-native';

import './webrtcGlobals';

export { LiveKitRoom as RoomView, VideoTrack as VideoView };
/** The phone plays what arrives by itself. */
export const RoomAudioRenderer = () => null;
export {
  useConnectionState,
  useLocalParticipant,
  useRemoteParticipants,
  useRoomContext,
  useTracks,
} from '@livekit/components-react';
export { ConnectionQuality, RoomEvent, Track } from 'livekit-client';
