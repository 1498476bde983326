import { useEffect, useState } from 'react';

import { isEqual } from '@/lib/isEqual';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { audibleIds, INITIAL_ACTIVE_SPEAKER, reduceActiveSpeaker } from './activeSpeaker';

const SAMPLE_MS = 250;

interface SpeakerEntry {
  id: string;
  /** Of the media server's client, which changes it in place. */
  participant?: { isSpeaking?: boolean; audioLevel?: number; isMicrophoneEnabled?: boolean };
}

interface Speakers {
  activeId: string | null;
  /** Everybody who speaks now, sorted. */
  audible: string[];
}

const sampleOf = ({ id, participant }: SpeakerEntry) => ({
  id,
  speaking: participant?.isSpeaking ?? false,
  level: participant?.audioLevel ?? 0,
  muted: !(participant?.isMicrophoneEnabled ?? true),
});

/** Draws again only when the active speaker or those who speak have changed. */
export const useActiveSpeaker = (entries: readonly SpeakerEntry[]): Speakers => {
  const [speakers, setSpeakers] = useState<Speakers>({ activeId: null, audible: [] });
  const { sample } = useStableFunctions({ sample: () => entries.map(sampleOf) });
  useEffect(() => {
    let state = INITIAL_ACTIVE_SPEAKER;
    let told: Speakers = { activeId: null, audible: [] };
    const timer = setInterval(() => {
      // Unlike the clock, it never goes back.
      const now = performance.now();
      state = reduceActiveSpeaker(state, sample(), now);
      const next = { activeId: state.activeId, audible: audibleIds(state, now) };
      if (!isEqual(next, told)) setSpeakers((told = next));
    }, SAMPLE_MS);
    return () => clearInterval(timer);
  }, [sample]);
  return speakers;
};
