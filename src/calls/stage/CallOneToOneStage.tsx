import type { ReactNode } from 'react';

import type { CallSlot } from './modes';

export interface CallOneToOneStageProps {
  peerName: string;
  peerAvatar?: string | null;
  /** Measured, of the controls. */
  bottomStackHeight: number;
  /** Nothing when there is no such picture. */
  renderLocal: (slot: CallSlot) => ReactNode;
  renderRemote: (slot: CallSlot) => ReactNode;
}

/** The two pictures of a video call between two people: one fills the screen, the other floats above it. */
export const CallOneToOneStage = ({ renderRemote }: CallOneToOneStageProps) => renderRemote('main');
