import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import type { StoryAuthor } from '../types';

export interface StoriesState {
  /** Who has stories, as the server told last. */
  authors: StoryAuthor[];
  /** The row above the chats is shown; while it isn't, a stack in the title stands for it. */
  rowVisible: boolean;
  /** How often the user has asked for the row, which then brings what is new. */
  timesWanted: number;
}

const initialState: StoriesState = { authors: [], rowVisible: false, timesWanted: 0 };

const slice = createSlice({
  name: 'stories',
  initialState,
  reducers: {
    authorsCame(state, { payload }: PayloadAction<StoryAuthor[]>) {
      state.authors = payload;
    },

    setRowVisible(state, { payload }: PayloadAction<boolean>) {
      state.rowVisible = payload;
    },

    rowWanted(state) {
      state.rowVisible = true;
      state.timesWanted += 1;
    },
  },
});

export const storiesActions = slice.actions;
export const storiesReducer = slice.reducer;
