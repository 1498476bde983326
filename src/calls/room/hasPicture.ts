import type { TrackRef } from './client';

export const hasPicture = ({ publication }: TrackRef) =>
  publication?.kind === 'video' && !publication.isMuted;
