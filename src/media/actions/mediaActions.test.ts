import { endSession } from '@/store/sameSession';

import { copyImage, saveAll, saveMedia, shareMedia } from './mediaActions';

/** What a phone has and allows, and what has been done with it. */
const phone = vi.hoisted(() => ({
  isAllowed: true,
  hasShareSheet: true,
  files: [] as string[],
  done: [] as string[],
}));

vi.mock('@/platform/files/downloads', () => ({
  async downloadOnce(address: string) {
    // Logged before the failure below, so that a load which breaks off still shows that it was
    // tried.
    phone.done.push(`load ${address}`);
    if (address.includes('broken')) throw new Error('broken off');
    // Ends the session while the load is under way, when the action has already passed its check
    // at the start. The row that uses it expects no save of this file and no load of the next.
    if (address.includes('logout')) await Promise.resolve().then(endSession);
    return `cache:${address}`;
  },
}));
vi.mock('@/platform/gallery/saveToGallery', () => ({
  mayAddToGallery: async () => phone.isAllowed,
  saveToGallery: async (uri: string) => phone.done.push(`save ${uri}`),
}));
vi.mock('@/platform/files/jpeg', () => ({ toJpeg: async (uri: string) => `jpeg:${uri}` }));
vi.mock('@/platform/files/localFiles', () => ({
  discardFile() {},
  fileInfo: async (uri: string) => ({ exists: phone.files.includes(uri) }),
}));
vi.mock('@/platform/pictureClipboard', () => ({
  // The picture arrives as a promise. If its load fails, the await throws before the push, and the
  // log holds no copy entry.
  copyPicture: async (uri: Promise<string>) => phone.done.push(`copy ${await uri}`),
}));
vi.mock('@/platform/files/shareFile', () => ({
  canShareFiles: async () => phone.hasShareSheet,
  shareFile: async (uri: string, { mimeType }: { mimeType: string }) =>
    phone.done.push(`share ${uri} ${mimeType}`),
}));

beforeEach(() => {
  // The mocks hold on to this very object, so its fields are replaced and not the object itself.
  Object.assign(phone, { isAllowed: true, hasShareSheet: true, files: ['file:///own'], done: [] });
});

const photo = { type: 'image', url: '//media/1.png' } as const;
const video = { type: 'video', url: '/clip' } as const;
const broken = { type: 'image', url: '/broken' } as const;
const own = { type: 'image', url: 'file:///own', localUri: 'file:///own' } as const;
const gone = { type: 'video', url: '/clip', localUri: 'file:///gone' } as const;
/** Somebody would like to have a file of this device. */
const trap = { type: 'image', url: ' File:///own' } as const;

// Each row holds a function, so that the action starts after the reset and within the session of
// its own test. The index in the title tells rows of the same name apart.
test.each([
  [
    'save',
    () => saveMedia(photo),
    'ok',
    ['load https://media/1.png', 'save jpeg:cache:https://media/1.png'],
  ],
  ['save', () => saveMedia(video), 'ok', ['load /clip', 'save cache:/clip']],
  ['save an own', () => saveMedia(own), 'ok', ['save jpeg:file:///own']],
  ['save a gone', () => saveMedia(gone), 'ok', ['load /clip', 'save cache:/clip']],
  ['save a broken', () => saveMedia(broken), 'error', ['load /broken']],
  ['save a blank', () => saveMedia({ type: 'image', url: ' ' }), 'unsupported', []],
  ['save a trap', () => saveMedia(trap), 'unsupported', []],
  ['share a trap', () => shareMedia(trap), 'unsupported', []],
  [
    'share',
    () => shareMedia(photo),
    'ok',
    ['load https://media/1.png', 'share cache:https://media/1.png image/png'],
  ],
  ['share after leaving', () => shareMedia(video, () => false), 'ok', ['load /clip']],
  ['share a broken', () => shareMedia(broken), 'error', ['load /broken']],
  ['copy', () => copyImage(own), 'ok', ['copy jpeg:file:///own']],
  ['copy a broken', () => copyImage(broken), 'error', ['load /broken']],
  ['copy a video', () => copyImage(video), 'unsupported', []],
  [
    'save all',
    () => saveAll([broken, trap, video]),
    'ok',
    ['load /broken', 'load /clip', 'save cache:/clip'],
  ],
  [
    'save all until the logout',
    () => saveAll([video, { type: 'video', url: '/logout' }, photo]),
    'ok',
    ['load /clip', 'save cache:/clip', 'load /logout'],
  ],
  ['save all broken', () => saveAll([broken]), 'error', ['load /broken']],
  ['save nothing', () => saveAll([trap, { type: 'video', url: null }]), 'unsupported', []],
] as const)('%s: %#', async (_, act, result, done) => {
  expect(await act()).toBe(result);
  expect(phone.done).toEqual(done);
});

test('without the right or a share sheet nothing is loaded', async () => {
  // The photo itself is fine, so these answers can come only from what the phone refuses.
  Object.assign(phone, { isAllowed: false, hasShareSheet: false });
  const results = [await saveMedia(photo), await saveAll([photo]), await shareMedia(photo)];
  expect(results).toEqual(['denied', 'denied', 'unsupported']);
  expect(phone.done).toEqual([]);
});
