import { useSyncExternalStore } from 'react';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { setScreenOffByProximity } from '@/platform/calls/proximity';

import { onSystemAudioRouteChanged } from '../system/screenNews';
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

/** The user's word in a call, for as long as it lasts. */
let choice: { callId: string; speakerOn: boolean } | null = null;

/** The video call that has been put on the loudspeaker for want of a headset. */
let loudCall: string | null = null;

/** The call that is heard, and where. */
let heard: { callId: string; media: CallMedia; speakerOn: boolean } | null = null;
const changes = createListeners();

const choiceIn = (callId: string) => (choice?.callId === callId ? choice.speakerOn : null);

const isLoud = (callId: string, media: CallMedia) =>
  heard?.callId === callId ? heard.speakerOn : (choiceIn(callId) ?? media === 'video');

const route = (speakerOn: boolean) => void setAudioRoute(speakerOn ? 'speaker' : 'earpiece');

let isDark = false;

/** Dark at the ear, so that no cheek presses anything. Without the sensor the call goes on all the same. */
const settleDarkness = () => {
  const isAtEar = heard !== null && !heard.speakerOn && heard.media === 'audio';
  if (isAtEar === isDark) return;
  isDark = isAtEar;
  try {
    setScreenOffByProximity(isDark);
  } catch (error) {
    warnBg('setProximityScreenOff', error);
  }
};

const hear = (next: typeof heard) => {
  heard = next;
  settleDarkness();
  changes.tell();
};

const show = (speakerOn: boolean) => hear(heard && { ...heard, speakerOn });

/** Sees to it that the call is heard where it should be, until the returned function is called. */
const keepRoute = (callId: string, media: CallMedia) => {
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
    const wasLoud = loudCall === callId;
    if (isOver || choiceIn(callId) !== null || (!isAnyway && wasLoud !== hasHeadset)) return;
    show(!hasHeadset);
    // The phone prefers a headset by itself, until it has been told otherwise.
    if (!hasHeadset || wasLoud) route(!hasHeadset);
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

/**
 * Where a call is heard. Video calls come from the loudspeaker, unless there is a headset, and what the user chooses
 * holds until the call ends.
 */
export const startCallSound = (callId: string) => {
  const letGo = holdAudioSession();
  let stop = () => {};
  return {
    /** To be told again when the sound starts anew, with another link or once that is connected. */
    play(media: CallMedia) {
      stop();
      hear({ callId, media, speakerOn: isLoud(callId, media) });
      stop = keepRoute(callId, media);
    },
    end() {
      stop();
      hear(null);
      letGo();
    },
  };
};

/** For the buttons of a call. */
export const useSpeaker = (callId: string, media: CallMedia) => {
  const speakerOn = useSyncExternalStore(changes.subscribe, () => isLoud(callId, media));
  const toggleSpeaker = () => {
    choice = { callId, speakerOn: !speakerOn };
    show(!speakerOn);
    route(!speakerOn);
  };
  return { speakerOn, toggleSpeaker };
};
