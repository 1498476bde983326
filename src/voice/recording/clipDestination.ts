import type { Release } from './holdMachine';

/** Why a take ends that no finger holds. */
export type TakeEnd = 'review' | 'send' | 'discard' | 'interrupted';

export const takeEndRelease = (end: TakeEnd): Release => ({
  cancelled: end === 'discard',
  interrupted: end === 'interrupted',
  sendNow: end === 'send',
});

interface FinishedClip {
  /** The user cancelled it while it was being finished. */
  cancelRaced: boolean;
  durationMs: number;
  minMs: number;
  locked: boolean;
  interrupted: boolean;
  sendNow: boolean;
  /** The composer that recorded it is still there. */
  mounted: boolean;
}

/** "stage" leaves it among the attachments of its chat, for the next message. */
export const clipDestination = (clip: FinishedClip) => {
  if (clip.cancelRaced || clip.durationMs < clip.minMs) return 'discard';
  if (!clip.mounted) return 'stage';
  return (clip.locked && !clip.sendNow) || clip.interrupted ? 'preview' : 'post';
};
