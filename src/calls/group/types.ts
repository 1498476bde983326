import type { ReactElement } from 'react';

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
  quality: 'excellent' | 'good' | 'poor' | 'lost' | 'unknown';
  state: 'live' | 'reconnecting';
  /** The live picture; absent when there is none or the user has hidden it. */
  video?: ReactElement;
}
