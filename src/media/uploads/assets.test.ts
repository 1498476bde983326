/*
 * Checks when the file behind a staged asset is deleted, and when it must stay. Only a spy on
 * `discardFile` is observed. The registry is shared by the whole module, so assets that one test
 * leaves behind are still there for the next.
 */
import * as localFiles from '@/platform/files/localFiles';

import {
  clearAllAssets,
  dropAsset,
  forgetAssets,
  type LocalAsset,
  registerAsset,
  uploadAsset,
} from './assets';

const discard = vi.spyOn(localFiles, 'discardFile');
/**
 * Empties the record as it reads it, so each check sees only the deletions since the last one.
 */
const discarded = () => discard.mock.calls.splice(0).map(([uri]) => uri);

/**
 * The address serves as the client key too, so the tests need one string per file.
 */
const stage = (uri: string, more: Partial<LocalAsset> = {}) =>
  registerAsset(uri, { uri, kind: 'image', name: 'a.jpg', mime: 'image/jpeg', ...more });
const stageCopy = (uri: string, more: Partial<LocalAsset> = {}) =>
  stage(uri, { ownedCopy: true, ...more });

beforeEach(() => void discard.mockReset());

test('a logout deletes the copies that the app made, and leaves the files of the user', async () => {
  // The first deletion fails, and the second copy must go all the same. The failed call is
  // recorded too.
  discard.mockImplementationOnce(() => {
    throw new Error('busy');
  });
  stageCopy('file:///copy-1');
  stageCopy('file:///copy-2');
  stage('file:///photo');
  clearAllAssets();
  expect(discarded()).toEqual(['file:///copy-1', 'file:///copy-2']);
  // The first logout emptied the registry, so a second one finds nothing to delete, and an upload
  // of a forgotten item never starts.
  clearAllAssets();
  const upload = vi.fn();
  await uploadAsset('file:///photo', upload);
  expect(upload).not.toHaveBeenCalled();
  expect(discarded()).toEqual([]);
});

test('once their message is sent, copies go, but not what it is heard and shown from', () => {
  stageCopy('file:///copy');
  stageCopy('file:///voice', { kind: 'audio' });
  stageCopy('file:///note', { kind: 'videoNote' });
  stage('blob:shown');
  stage('blob:removed');
  // Recordings and blobs leave the registry but keep their files, and an unknown key is skipped.
  forgetAssets(['file:///copy', 'file:///voice', 'file:///note', 'blob:shown', 'unknown']);
  // A removed blob is let go, although the app doesn't own it: no message shows it.
  dropAsset('blob:removed');
  expect(discarded()).toEqual(['file:///copy', 'blob:removed']);
});

test.each([
  ['a logout', clearAllAssets],
  ['its removal', () => dropAsset('file:///copy')],
])('a file stays under its upload until the end, in spite of %s', async (_, remove) => {
  stageCopy('file:///copy');
  let fail = (error: Error) => {};
  // `uploadAsset` calls the upload before its first wait, so `fail` is already the real rejection
  // when the item is removed.
  const upload = uploadAsset(
    'file:///copy',
    () => new Promise((_resolve, reject) => (fail = reject)),
  );
  remove();
  expect(discarded()).toEqual([]);
  fail(new Error('offline'));
  await expect(upload).rejects.toThrow('offline');
  // The end of the upload finds its item gone and deletes the file that the removal had spared.
  expect(discarded()).toEqual(['file:///copy']);
});

// Success alone deletes nothing, because the item is still registered until it is dropped or
// forgotten.
test('an upload leaves the file for another try', async () => {
  stageCopy('file:///copy');
  await uploadAsset('file:///copy', async () => {});
  expect(discarded()).toEqual([]);
});
