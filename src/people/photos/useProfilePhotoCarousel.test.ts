// @vitest-environment jsdom
import { act } from 'react';

import type { ActionSheetButton } from '@/ui/sheet';

import { useProfilePhotoCarousel, type CarouselProps } from './useProfilePhotoCarousel';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';

/**
 * Stands in for the action sheet, so a test can read the words of its last call and press its
 * buttons.
 */
const showSheet = vi.fn<(title: string, text: string, buttons?: ActionSheetButton[]) => void>();
vi.mock('@/ui/sheet', () => ({ useActionSheet: () => showSheet }));

let client: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  // A new client for each test keeps its sent requests, faults and photos apart from those of the
  // other tests.
  client = await signedIn(1);
});
afterEach(() => client.close());

/**
 * Capitals are addresses as the server has them, small letters what the hook shows. C has https
 * already, so c is the same string, while A and B must be translated back before a request.
 */
const [A, B, C] = ['//a.ru/a.png', 'http://a.ru/b.png', 'https://a.ru/c.png'];
const [a, b, c] = ['https://a.ru/a.png', 'https://a.ru/b.png', C];
const PHOTOS = [A, B, C].map((original) => ({ original }));

/**
 * Gives the server and the hook the same history, so a test can change either one alone
 * afterwards.
 */
const open = async (changes: Partial<CarouselProps> = {}) => {
  client.server.world.people.get(1)!.photos = [A, B, C];
  const props = { targetType: 'user', id: 1, canEdit: true, photos: PHOTOS, ...changes } as const;
  const shown = { currentPhoto: a, seedRaw: A, ...props };
  const { result, render } = await renderHook(client.store, useProfilePhotoCarousel, shown);
  return {
    uris: () => result.current.photoUris,
    // Each update starts from the first props, not from the previous update: what isn't named
    // again goes back to its first value.
    update: (next: Partial<CarouselProps>) => render({ ...shown, ...next }),
    setMain: (uri: string) => act(async () => result.current.onSetMainPhoto!(uri)),
    /** The user is asked, and says yes; what happens meanwhile comes before. */
    async remove(uri: string, meanwhile = async () => {}) {
      // This only opens the sheet. Its button keeps the functions of the render in which it was
      // opened, so props changed by `meanwhile` don't reach the deletion.
      result.current.onDeletePhoto!(uri);
      const [, , buttons] = showSheet.mock.lastCall!;
      await meanwhile();
      await act(async () => buttons![0].onPress!());
    },
  };
};

const until = (check: () => void) => act(() => vi.waitFor(check));
/**
 * Waits for an exact count, since the requests go on after the call that began them has returned.
 */
const settled = (type: string, times = 1) =>
  until(() => expect(client.sent(type)).toHaveLength(times));
/** In the title and text of the sheet. */
const told = (words: string) =>
  until(() => expect(showSheet.mock.lastCall!.slice(0, 2).join()).toContain(words));

test('a photo made the main one comes first at once, until the record has another', async () => {
  const { uris, update, setMain } = await open();
  await setMain(b);
  expect(uris()).toEqual([b, a, c]);
  await settled('getUsers', 2);
  expect(client.sent('setProfile')).toEqual([{ logo: B }]);
  // Another device was faster with another one.
  await update({ currentPhoto: c, seedRaw: C });
  // The choice of b was made while the record had a. Once the record has c, the choice is dropped
  // and c leads, followed by the history in its own order.
  expect(uris()).toEqual([c, a, b]);

  client.server.faults.answerNext('setProfile', { status: false, error: 'BAD_LOGO' });
  await setMain(a);
  await told('Не получилось сделать фото главным');
  // The refusal withdraws the choice of a, so the record's c leads again.
  expect(uris()).toEqual([c, a, b]);
  await update({ id: 2, currentPhoto: null });
  // Another owner without a current photo shows nothing, though the props still carry three
  // photos.
  expect(uris()).toEqual([]);
});

test('the current photo makes room for the next one, even when the history has yet to come', async () => {
  const { uris, remove } = await open({ photos: null });
  await remove(a);
  await settled('deleteProfilePhoto');
  expect(client.sent('setProfile')).toEqual([{ logo: B }]);
  expect(client.server.world.people.get(1)!.photos).toEqual([B, C]);
  // The record still names a, which is hidden, and the props have no history to fill the gap.
  expect(uris()).toEqual([]);
});

test('no photo that another device has deleted becomes the main one', async () => {
  const { remove } = await open();
  // The server loses b after the sheet has opened. The props still list it, but the history
  // fetched on confirming gives c as the next photo.
  await remove(a, async () => void (client.server.world.people.get(1)!.photos = [A, C]));
  await settled('deleteProfilePhoto');
  expect(client.sent('setProfile')).toEqual([{ logo: C }]);
});

test('a photo that the server kept in the history doesn’t come back as the main one', async () => {
  const { remove, update, uris } = await open();
  client.server.faults.answerNext('deleteProfilePhoto', { status: false, error: 'INTERNAL' });
  await remove(a);
  await told('Фото осталось');
  // The record now names b while a remains hidden. Deleting b must therefore pass over a, though
  // the server still lists it, and choose c.
  await update({ currentPhoto: b, seedRaw: B });
  await remove(b);
  await settled('setProfile', 2);
  expect(client.sent('setProfile')).toEqual([{ logo: B }, { logo: C }]);
  expect(uris()).toEqual([c]);
});

test('what the connection takes away while the user is asked is still known', async () => {
  const { remove, update } = await open();
  // The history vanishes from the props before the user confirms, yet the raw address B is found
  // in the one the button has kept.
  await remove(b, () => update({ photos: null }));
  await settled('deleteProfilePhoto');
  expect(client.sent('deleteProfilePhoto')).toEqual([{ targetType: 'user', id: 1, url: B }]);
});

// Each row holds a name, the request to refuse, the photo to delete, the history in the props,
// words from the sheet and the photos left. Only in the third row does the photo stay hidden, as
// the avatar had already changed by then.
test.each([
  ['the history doesn’t come', 'getProfilePhotos', a, null, 'Не удалось', [a]],
  ['the avatar stays', 'setProfile', a, PHOTOS, 'Не удалось', [a, b, c]],
  [
    'the current one stays in the history',
    'deleteProfilePhoto',
    a,
    PHOTOS,
    'Фото осталось',
    [b, c],
  ],
  ['another one stays', 'deleteProfilePhoto', c, PHOTOS, 'Не удалось', [a, b, c]],
])('a deletion fails: %s', async (_, refused, uri, photos, title, left) => {
  const { uris, remove } = await open({ photos });
  client.server.faults.answerNext(refused, { status: false, error: 'INTERNAL' });
  await remove(uri);
  await told(title);
  expect(uris()).toEqual(left);
});
