import type { LocalParticipant } from 'livekit-client';

/** The browser asks which screen, and its question may outlive the call: then none is opened. */
export const shareScreen = async (me: LocalParticipant, isInCall: () => boolean) => {
  const tracks = await me.createScreenTracks();
  try {
    if (!isInCall()) throw new Error('The call is over');
    await Promise.all(tracks.map((track) => me.publishTrack(track)));
  } catch (error) {
    tracks.forEach((track) => track.stop());
    throw error;
  }
};
