/*
 * Runs the avatar thunk on a new store with the picker, the JPEG conversion and the upload
 * replaced. It checks the address that comes back, what was sent, and that the session's end makes
 * the result null. After each test it also checks that no temporary file is left.
 */
import { blobAt, keepBlob } from '@/platform/files/blobFiles';
import * as jpeg from '@/platform/files/jpeg';
import * as uploading from '@/platform/files/uploadFile';
import { pickSquarePhoto, type SquarePhoto } from '@/platform/photoPicker';
import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';

import { pickAndUploadAvatar } from './pickAndUploadAvatar';

vi.mock('@/platform/photoPicker', () => ({ pickSquarePhoto: vi.fn() }));

const upload = vi.spyOn(uploading, 'uploadFile');
const ADDRESS = { status: 200, body: '{"data":{"uploadPhoto":{"photo_original":"/a.jpg"}}}' };

/**
 * Holds the address of each blob made in a test, the picked one as well as the converted one, for
 * the check afterwards.
 */
const made: string[] = [];
const newBlob = () => {
  const uri = keepBlob(new Blob(['bytes']));
  made.push(uri);
  return uri;
};
// The result is a file of its own, so a converted photo leaves two files to discard.
vi.spyOn(jpeg, 'toJpeg').mockImplementation(async () => newBlob());

const pick = (photo: Partial<SquarePhoto> | null) =>
  vi
    .mocked(pickSquarePhoto)
    .mockImplementation(async () => photo && { uri: newBlob(), width: 9, height: 9, ...photo });
const run = () => createStore().dispatch(pickAndUploadAvatar());

// The reset also clears the recorded calls, which the tests count from zero. Without void the hook
// would return the mock, and Vitest would call it as a cleanup function.
beforeEach(() => void upload.mockReset().mockResolvedValue(ADDRESS));
afterEach(async () => {
  // Nothing stays behind, however it ended.
  for (const uri of made.splice(0)) await expect(blobAt(uri)).rejects.toThrow();
});

test.each([
  ['me.png', 'image/png', 'me.png', 'image/png'],
  ['me.heic', 'image/heic', 'me.jpg', 'image/jpeg'],
  ['me.webp', 'image/webp', 'me.jpg', 'image/jpeg'],
])('%s is uploaded in a form that the server takes', async (fileName, mimeType, name, mime) => {
  pick({ fileName, mimeType });
  expect(await run()).toBe('/a.jpg');
  expect(upload.mock.calls[0][2]).toMatchObject({ name, mimeType: mime });
});

test('nothing is uploaded for those who choose nothing', async () => {
  pick(null);
  expect(await run()).toBeNull();
  expect(upload).not.toHaveBeenCalled();
});

test.each([
  ['a refusal', { status: 500, body: '' }],
  ['an answer without an address', { status: 200, body: '{}' }],
])('%s changes nothing', async (_, answer) => {
  upload.mockResolvedValue(answer);
  pick({});
  expect(await run()).toBeNull();
});

// The session ends first during the upload, then during the choosing. The second run must stop
// before it sends anything, so the count stays at one.
test('a photo never goes to the next user', async () => {
  pick({});
  upload.mockImplementation(async () => {
    endSession();
    return ADDRESS;
  });
  expect(await run()).toBeNull();
  vi.mocked(pickSquarePhoto).mockImplementation(async () => {
    endSession();
    return { uri: newBlob(), width: 9, height: 9 };
  });
  expect(await run()).toBeNull();
  expect(upload).toHaveBeenCalledTimes(1);
});
