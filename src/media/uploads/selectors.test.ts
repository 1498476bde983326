/*
 * Runs the upload selectors against a real store, checking both what they select and that they
 * return the same array when nothing relevant has changed. That identity is what `toBe` asks for,
 * where `toEqual` would accept a copy.
 */
import { createStore } from '@/store/store';

import { selectChatUploads, selectMediaCellClientKeys, selectMessageUploads } from './selectors';
import { uploadsActions } from './slice';
import type { UploadItem } from './types';

const KEY = 'user:1';

const item = (clientKey: string, kind: UploadItem['kind']): UploadItem => ({
  clientKey,
  kind,
  localUri: '',
  status: 'uploading',
  progress: 0,
});

test('uploads belong to the composer until a message takes them', () => {
  const { dispatch, getState } = createStore();
  const keysOf = (items: UploadItem[]) => items.map(({ clientKey }) => clientKey);
  dispatch(
    uploadsActions.addItems({ chatKey: KEY, items: [item('a', 'image'), item('b', 'audio')] }),
  );
  // With nothing committed, the stored array itself comes back instead of a filtered copy.
  expect(selectChatUploads(KEY)(getState())).toBe(getState().uploads.byChat[KEY]);

  dispatch(uploadsActions.commitToMessage({ chatKey: KEY, clientKeys: ['a'], localId: 'm' }));
  expect(keysOf(selectChatUploads(KEY)(getState()))).toEqual(['b']);
  expect(keysOf(selectMessageUploads(KEY, 'm')(getState()))).toEqual(['a']);
  // Without a client id, or under a key with no uploads, the result is one shared empty array.
  expect(selectMessageUploads(KEY)(getState())).toBe(
    selectMessageUploads('user:2', 'm')(getState()),
  );
});

test('progress leaves the media cells alone, even when they ask anew', () => {
  const { dispatch, getState } = createStore();
  const items = [item('a', 'image'), item('b', 'audio'), item('c', 'video')];
  const clientKeys = ['a', 'b', 'c'];
  dispatch(uploadsActions.addItems({ chatKey: KEY, items }));
  dispatch(uploadsActions.commitToMessage({ chatKey: KEY, clientKeys, localId: 'm' }));
  // Asks for the selector anew each time, as a caller without memoization would.
  const cells = () => selectMediaCellClientKeys(KEY, 'm')(getState());
  const before = cells();
  // The audio 'b' isn't a cell.
  expect(before).toEqual(['a', 'c']);
  dispatch(uploadsActions.setProgress({ chatKey: KEY, clientKey: 'a', progress: 0.5 }));
  // The item 'a' was replaced in the store, yet the list of keys must stay the same object.
  expect(cells()).toBe(before);
});
