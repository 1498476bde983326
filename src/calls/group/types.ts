import type { ReactElement } from 'react';

import type { TrackRef } from '../room/client';
import type { CallConnQuality } from '../room/health/quality';

/** What one sees of a participant of a group call. */
export interface ParticipantCard {
  /** The user's id as decimal text. */
  id: string;
  isLocal: boolean;
  /** Absent in an audio call. */
  cameraOn?: boolean;
  name: string;
  avatarUri?: string;
  micEnabled: boolean;
  speaking: boolean;
  /** By this user, for themself. */
  pinned: boolean;
  /** By a moderator, for everybody. */
  spotlighted: boolean;
  quality: CallConnQuality;
  state: 'live' | 'reconnecting';
  /** The live picture; absent when there is none or the user has hidden it. */
  video?: ReactElement;
}

export interface ScreenShare {
  /** The identity of whoever shares. */
  id: string;
  name: string;
  isOwn: boolean;
  track: TrackRef;
}
