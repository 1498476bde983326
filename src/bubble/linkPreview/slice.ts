import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

/** What the preview service found on a page. */
export interface PageFacts {
  title?: string;
  description?: string;
  image?: string;
  siteName?: string;
}

type LinkPreview =
  { status: 'loading' } | { status: 'done'; preview: PageFacts } | { status: 'error' };

interface UnfurlState {
  /** By absolute address. An address is asked for once, so a failed one keeps its entry. */
  byUrl: Partial<Record<string, LinkPreview>>;
}

const initialState: UnfurlState = { byUrl: {} };

const slice = createSlice({
  name: 'unfurl',
  initialState,
  reducers: {
    requested({ byUrl }, { payload: url }: PayloadAction<string>) {
      byUrl[url] = { status: 'loading' };
    },

    resolved({ byUrl }, { payload }: PayloadAction<{ url: string; preview: PageFacts }>) {
      byUrl[payload.url] = { status: 'done', preview: payload.preview };
    },

    failed({ byUrl }, { payload: url }: PayloadAction<string>) {
      byUrl[url] = { status: 'error' };
    },
  },
});

export const unfurlActions = slice.actions;
export const unfurlReducer = slice.reducer;
