/*
 * Runs the thunk against a store made of the real uploads and messages reducers. The uploads say
 * which message a file was committed to, the optimistic message holds the attachments, and the two
 * meet through the client id. Of three posters, only the one for a committed video may change
 * anything.
 */
import { configureStore } from '@reduxjs/toolkit';

import { uploadsActions, uploadsReducer } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import type { AppDispatch } from '@/store/types';

import { applyCommittedVideoPoster } from './applyCommittedVideoPoster';
import { messagesActions, messagesReducer } from './slice';
import type { Attachment } from './types';

const KEY = 'user:7';

const upload = (clientKey: string, kind: UploadItem['kind'], committedTo?: string) =>
  ({ clientKey, kind, committedTo }) as UploadItem;

test('a late poster finds its video among the photos and videos of its message', () => {
  const store = configureStore({
    reducer: { messages: messagesReducer, uploads: uploadsReducer },
    // The state holds chats in a keyed map, read through `get`, and not in plain objects alone.
    middleware: (defaults) => defaults({ immutableCheck: false, serializableCheck: false }),
  });
  const dispatch = store.dispatch as AppDispatch;
  const video: Attachment = { type: 'video', url: null };
  const photo: Attachment = { type: 'image', url: 'file:///1.jpg' };
  const items = [
    upload('other', 'video', 'client-2'),
    upload('photo', 'image', 'client-1'),
    upload('video', 'video', 'client-1'),
    upload('staged', 'video'),
  ];
  // `clientId` equals the `committedTo` of two uploads, and the attachments stand in the order of
  // those uploads.
  const message = { id: -1, date: 1, clientId: 'client-1', attachments: [photo, video] };
  dispatch(uploadsActions.addItems({ chatKey: KEY, items }));
  dispatch(messagesActions.optimisticAdd({ chatKey: KEY, message }));

  // "staged" has no `committedTo` and "gone" isn't among the uploads, so both end before a
  // dispatch. "video" gets place 1: the photo of "client-1" is 0, and "other" doesn't count, as it
  // went to "client-2".
  for (const key of ['staged', 'gone', 'video']) {
    dispatch(applyCommittedVideoPoster(KEY, key, `file:///${key}.jpg`));
  }
  expect(store.getState().messages.byChat.get(KEY)?.entities.get(-1)?.attachments).toEqual([
    photo,
    { ...video, localPosterUri: 'file:///video.jpg' },
  ]);
});
