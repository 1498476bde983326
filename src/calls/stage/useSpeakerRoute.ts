import { useState } from 'react';

import type { CallMedia } from '../types';

/** Whether the call is heard from the loudspeaker, and the user's say in it. */
export function useSpeakerRoute(media: CallMedia, _connected = false) {
  const [speakerOn, setSpeakerOn] = useState(media === 'video');
  return { speakerOn, toggleSpeaker: () => setSpeakerOn(!speakerOn) };
}
