import { useEffect, useState, useSyncExternalStore } from 'react';
import { makeMutable, type SharedValue } from 'react-native-reanimated';

import { useChatDeletedMeanwhile } from '@/chats/deletion/useChatDeletedMeanwhile';
import { createListeners } from '@/lib/listeners';
import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { discardOwnCopy } from '@/media/uploads/assets';
import { addRecording } from '@/media/uploads/thunks';
import { keepAwake } from '@/platform/keepAwake';
import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { sessionMark } from '@/store/sameSession';

import { isCancelTriggered } from './holdGesture';
import { trimClip } from './review/trimming';
import { createTakes, type Takes, type TakesState } from './takes';
import { createVideoNoteRecorder, type NoteCamera } from './videoNote/recorder';
import { createVoiceRecorder } from './voiceRecorder';
import { audioPlaybackActions } from '../playback/slice';

const HINT_MS = 1600;

/** What a screen and its composer share of the recording there. */
export interface CaptureSession {
  takes: Takes;
  /** For video notes. */
  camera: NoteCamera;
  /** Where the finger has moved the record button: to the left, and up. */
  holdSlide: SharedValue<number>;
  lockRise: SharedValue<number>;
  /** Of what stands under the composer in place of the keyboard, above the system's bar. */
  panelHeight: SharedValue<number>;
  hint: ReturnType<typeof createHint>;
  toggleMode(): void;
  /** Takes up the mode that was chosen last on this device, in whichever chat. */
  restoreMode(): Promise<void>;
}

/** One text at a time, for a moment. */
const createHint = () => {
  const { subscribe, tell } = createListeners();
  let text: string | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const show = (next: string | null) => {
    clearTimeout(timer);
    text = next;
    tell();
    if (next) timer = setTimeout(() => show(null), HINT_MS);
  };
  return { subscribe, get: () => text, show };
};

/** One screen may still be finishing a take when the next one begins to record. */
const recordingNow = new Set<Takes>();

const MODE_KEY = 'composer.captureMode';
const MODE_HINTS = {
  voice: 'Голос — удерживайте для записи',
  video: 'Видео — удерживайте для записи',
};

const createModeSwitch = (takes: Takes, showHint: (text: string) => void) => {
  let isChosen = false;
  return {
    toggleMode() {
      const mode = takes.get().mode === 'voice' ? 'video' : 'voice';
      if (!takes.setMode(mode)) return;
      isChosen = true;
      showHint(MODE_HINTS[mode]);
      cacheStorage
        .set(MODE_KEY, mode)
        .catch((error: unknown) => warnBg('captureMode.persist', error));
    },
    async restoreMode() {
      try {
        const stored = await cacheStorage.get(MODE_KEY);
        if (stored === 'video' && !isChosen) takes.setMode(stored);
      } catch (error) {
        warnBg('captureMode.hydrate', error);
      }
    },
  };
};

const createCaptureSession = (
  { dispatch, getState }: ReturnType<typeof useAppStore>,
  key: ChatKey,
  isChatDeleted: () => boolean,
): CaptureSession => {
  const stillSame = sessionMark(getState);
  const holdSlide = makeMutable(0);
  const hint = createHint();
  const { camera, ...video } = createVideoNoteRecorder();
  const takes = createTakes({
    recorders: { voice: createVoiceRecorder(), video },
    // The player of a review lets go of it first.
    discard: (uri) => void setTimeout(discardOwnCopy, 0, uri),
    trim: trimClip,
    isWanted: () => stillSame() && !isChatDeleted(),
    isSlidAway: () => isCancelTriggered(holdSlide.get()),
    setRecording(isOn) {
      if (isOn) recordingNow.add(takes);
      else recordingNow.delete(takes);
      const isAnyOn = recordingNow.size > 0;
      dispatch(audioPlaybackActions.setRecording(isAnyOn));
      // A locked take would end with the light, which goes out when nobody touches the screen.
      keepAwake('recording', isAnyOn).catch((error) => warnBg('voiceRecord.keepAwake', error));
    },
    stage(clip) {
      dispatch(addRecording(key, { ...clip, ownedCopy: true }));
    },
    hint: hint.show,
  });
  const modeSwitch = createModeSwitch(takes, hint.show);
  const places = { holdSlide, lockRise: makeMutable(0), panelHeight: makeMutable(0) };
  return { takes, camera, ...places, hint, ...modeSwitch };
};

/** For a screen with a composer, whose chat stays the same. */
export const useCaptureSession = (key: ChatKey) => {
  const store = useAppStore();
  const isChatDeleted = useChatDeletedMeanwhile(key);
  const [session] = useState(() => createCaptureSession(store, key, isChatDeleted));
  useEffect(() => void session.restoreMode(), [session]);
  return session;
};

export const useTakes = <Selected extends TakesState[keyof TakesState]>(
  { takes }: CaptureSession,
  select: (state: TakesState) => Selected,
) => useSyncExternalStore(takes.subscribe, () => select(takes.get()));
