'use no memo';
/**
 * The media server's client for the call screens. It is large, so it comes with the first call that needs it:
 * `loadRoomClient` first, then the rest.
 */
import type * as Client from '@/platform/calls/roomClient';

let client: typeof Client | undefined;

export const loadRoomClient = async () => {
  client ??= await import('@/platform/calls/roomClient');
  return client;
};

/** Whoever asks stands on a screen that opened only after the client had come. */
export const roomClient = () => {
  if (!client) throw new Error('The client of the media server has not been loaded');
  return client;
};

type Sources = NonNullable<Parameters<typeof Client.useTracks>[0]>;

/** The live tracks of these sources, of everybody in the room. */
export const useTracks = (sources: Sources) => roomClient().useTracks(sources);
export const useRemoteParticipants = () => roomClient().useRemoteParticipants();
export const useLocalParticipant = () => roomClient().useLocalParticipant();
export const useRoom = () => roomClient().useRoomContext();
