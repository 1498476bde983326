/** The two views that show and steer a call's media, each with the package that it needs. */
import { lazySurface } from './lazySurface';
import { CallP2pMedia } from '../p2p/CallP2pMedia';
import { CallLiveMedia } from '../room/CallLiveMedia';
import { loadRoomClient } from '../room/client';

export const loadCallP2pMedia = async () => ({ CallP2pMedia });

export const loadCallLiveMedia = async () => {
  await loadRoomClient();
  return { CallLiveMedia };
};

export const P2pSurface = lazySurface(
  'callOverlay.p2p-media-load',
  async () => (await loadCallP2pMedia()).CallP2pMedia,
);

export const LiveSurface = lazySurface(
  'callOverlay.media-load',
  async () => (await loadCallLiveMedia()).CallLiveMedia,
);
