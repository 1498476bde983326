'use no memo';
/**
 * The media server's client for the call screens. It is large, so it comes with the first call that needs it:
 * `loadRoomClient` first, then the rest.
 */
import type { TrackReferenceOrPlaceholder } from '@livekit/components-react';
import type { Room, Track } from 'livekit-client';

import { captureError } from '@/lib/clientLog';
import type * as Client from '@/platform/calls/roomClient';

export { getTrackFacing, onCameraFacingChanged, switchCamera } from './facing';

/** Somebody's camera or screen; without a publication while there is nothing to see. */
export type TrackRef = TrackReferenceOrPlaceholder;

/** Everybody gets the size that the others show, and sends none that nobody looks at. */
export const callRoomOptions = { adaptiveStream: true, dynacast: true };

export const hasPicture = ({ publication }: TrackRef) =>
  publication?.kind === 'video' && !publication.isMuted;

let client: typeof Client | undefined;

export const loadRoomClient = async () => {
  try {
    client ??= await import('@/platform/calls/roomClient');
  } catch (error) {
    captureError(error, 'callOverlay.media-load');
    throw error;
  }
};

/** Whoever asks stands on a screen that opened only after the client had come. */
export const roomClient = () => {
  if (!client) throw new Error('The client of the media server has not been loaded');
  return client;
};

type RoomListener = Readonly<Parameters<Room['on']>>;

/** Tells what happens to the room. Returns how to stop. */
export const listenToRoom = (room: Room, ...listeners: RoomListener[]) => {
  for (const [event, listener] of listeners) room.on(event, listener);
  return () => {
    for (const [event, listener] of listeners) room.off(event, listener);
  };
};

/** The live tracks of these sources, of everybody in the room. */
export const useTracks = (sources: ('camera' | 'screen_share')[]): TrackRef[] =>
  roomClient().useTracks(sources as Track.Source[]);
export const useRemoteParticipants = () => roomClient().useRemoteParticipants();
export const useLocalParticipant = () => roomClient().useLocalParticipant();
export const useRoom = () => roomClient().useRoomContext();
/** False while the room connects for the first time or again: the others have vanished then. */
export const useIsConnected = () => roomClient().useConnectionState() === 'connected';
