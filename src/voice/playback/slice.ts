import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import type { ChatKey } from '@/store/chatKey';

import type { Clip, ClipPhase, NowPlaying } from './clip';

interface MessageRef {
  chatKey: ChatKey;
  messageId: number;
}

interface AudioPlaybackState {
  /** The composer is recording a voice message or a video note. */
  recording: boolean;
  /** The address that may sound now. Whoever puts another value here silences the clip player. */
  playingUri: string | null;
  nowPlaying: NowPlaying | null;
  /** The one video-note bubble that shows the shared video. */
  videoViewer: string | null;
  /** The conversation is asked to scroll to this message. */
  jumpRequest: MessageRef | null;
  /** `seq` makes a second failure of the same address a change. */
  failure: { uri: string; seq: number } | null;
}

const initialState: AudioPlaybackState = {
  recording: false,
  playingUri: null,
  nowPlaying: null,
  videoViewer: null,
  jumpRequest: null,
  failure: null,
};

const slice = createSlice({
  name: 'audioPlayback',
  initialState,
  reducers: {
    setRecording(state, { payload }: PayloadAction<boolean>) {
      state.recording = payload;
    },

    setPlaying(state, { payload: uri }: PayloadAction<string | null>) {
      state.playingUri = uri;
    },

    voiceLoaded(state, { payload: clip }: PayloadAction<Clip>) {
      state.nowPlaying = { ...clip, phase: 'loading' };
    },

    voicePhase({ nowPlaying }, { payload: phase }: PayloadAction<ClipPhase>) {
      if (nowPlaying) nowPlaying.phase = phase;
    },

    /** The message of the held clip has got its server id. */
    voiceIdentity({ nowPlaying }, { payload }: PayloadAction<{ uri: string; messageId: number }>) {
      if (nowPlaying?.uri === payload.uri) nowPlaying.messageId = payload.messageId;
    },

    voiceCleared(state) {
      state.nowPlaying = null;
    },

    clipFailed(state, { payload: uri }: PayloadAction<string>) {
      state.failure = { uri, seq: (state.failure?.seq ?? 0) + 1 };
    },

    videoViewerClaimed(state, { payload: bubble }: PayloadAction<string>) {
      state.videoViewer = bubble;
    },

    videoViewerReleased(state, { payload: bubble }: PayloadAction<string>) {
      if (state.videoViewer === bubble) state.videoViewer = null;
    },

    requestJump(state, { payload }: PayloadAction<MessageRef | null>) {
      state.jumpRequest = payload;
    },
  },
});

export const audioPlaybackActions = slice.actions;
export const audioPlaybackReducer = slice.reducer;
