import { useEffect, useState } from 'react';

import { warnBg } from '@/lib/warnBg';
import { setScreenOffByProximity } from '@/platform/calls/proximity';
import { useAppSelector } from '@/store/hooks';

import { onSystemAudioRouteChanged } from '../system/systemCalls';
import type { CallMedia } from '../types';
import {
  getAudioOutputs,
  hasExternalAudioRoute,
  holdAudioSession,
  setAudioRoute,
} from './audioRoute';

/** While the sound of a call starts the phone may choose anew, so the route is asked for again. */
const ASKED_AFTER_MS = [0, 1500, 4000];
/** Once the phone has been told where to play, it stays there when somebody puts on a headset, or takes it off. */
const LOOK_FOR_HEADSET_MS = 2000;

/** The user's word in a call. The views come and go, with minimising or with another way of the media. */
let choice: { callId: string; speakerOn: boolean } | null = null;

/** The video call that has been put on the loudspeaker for want of a headset. */
let loudCall: string | null = null;

const choiceIn = (callId: string) => (choice?.callId === callId ? choice.speakerOn : null);

const route = (speakerOn: boolean) => void setAudioRoute(speakerOn ? 'speaker' : 'earpiece');

type Show = (speakerOn: boolean) => void;

/** Sees to it that the call is heard where it should be, until the returned function is called. */
const keepRoute = (callId: string, media: CallMedia, show: Show) => {
  const chosen = choiceIn(callId);
  const waiting = new Set<ReturnType<typeof setTimeout>>();
  let isOver = false;

  /** Until the user flips it. */
  const repeat = (ask: () => void) => {
    for (const delay of ASKED_AFTER_MS) {
      const timer = setTimeout(() => {
        waiting.delete(timer);
        if (choiceIn(callId) === chosen) ask();
      }, delay);
      waiting.add(timer);
    }
  };
  const routeVideo = async (isAnyway: boolean) => {
    const hasHeadset = hasExternalAudioRoute(await getAudioOutputs());
    const isLoud = loudCall === callId;
    if (isOver || choiceIn(callId) !== null || (!isAnyway && isLoud !== hasHeadset)) return;
    show(!hasHeadset);
    // The phone prefers a headset by itself, until it has been told otherwise.
    if (!hasHeadset || isLoud) route(!hasHeadset);
    loudCall = hasHeadset ? null : callId;
  };
  if (chosen !== null) {
    show(chosen);
    repeat(() => route(chosen));
  } else if (media === 'video') repeat(() => void routeVideo(true));
  const watch = setInterval(() => {
    if (media === 'video') void routeVideo(false);
  }, LOOK_FOR_HEADSET_MS);

  const stopListening = onSystemAudioRouteChanged((speakerOn) => {
    show(speakerOn);
    // Also the phone's own call screen offers a choice. While the sound starts, it is none.
    if (!waiting.size && choiceIn(callId) !== null) choice = { callId, speakerOn };
  });
  return () => {
    isOver = true;
    waiting.forEach(clearTimeout);
    clearInterval(watch);
    stopListening();
  };
};

export interface Speaker {
  speakerOn: boolean;
  toggleSpeaker: () => void;
}

/**
 * Where the call is heard. Video calls come from the loudspeaker, unless there is a headset, and what the user
 * chooses holds until the call ends. For the views of a call's media, which stay while it is minimised: the
 * phone's own call screen offers the choice then, too.
 */
export const useCallSound = (media: CallMedia, connected = false): Speaker => {
  const callId = useAppSelector(({ calls }) => calls.current?.callId ?? '');
  const [speakerOn, setSpeakerOn] = useState(() => choiceIn(callId) ?? media === 'video');
  useEffect(() => keepRoute(callId, media, setSpeakerOn), [callId, media, connected]);

  const toggleSpeaker = () => {
    choice = { callId, speakerOn: !speakerOn };
    setSpeakerOn(!speakerOn);
    route(!speakerOn);
  };
  useEffect(holdAudioSession, []);
  useDarkAtEar(!speakerOn && media === 'audio');
  return { speakerOn, toggleSpeaker };
};

/** Dark, so that no cheek presses anything. Without the sensor the call goes on all the same. */
const useDarkAtEar = (isOn: boolean) => {
  useEffect(() => {
    if (!isOn) return;
    const set = (isDark: boolean) => {
      try {
        setScreenOffByProximity(isDark);
      } catch (error) {
        warnBg('setProximityScreenOff', error);
      }
    };
    set(true);
    return () => set(false);
  }, [isOn]);
};
