/*
 * Drives createPicking against a faked gallery whose pages are answered by hand, in whatever order
 * a test needs. Each call of fetchRecentAssets adds an entry to readings, and its index tells
 * which request is meant. Assets are single letters, so a string such as 'abc' stands for a whole
 * page. What a sheet has seen outlives it in picking.ts, so a later test may begin with assets
 * from an earlier one.
 */
import { fetchRecentAssets, fileOfAsset, readAlbums } from '@/platform/gallery/gallery';
import type { AssetPage, GalleryAsset } from '@/platform/gallery/gallery.types';

import { createPicking } from './picking';

vi.mock('@/platform/gallery/gallery');

interface Reading {
  first: number;
  album: string | null | undefined;
  after?: string;
  answer: (ids: string, endCursor?: string) => Promise<void>;
  fail: () => Promise<void>;
}

/** The pages that the gallery has been asked for; a test answers them when it likes. */
let readings: Reading[];
/**
 * The letters of the assets whose file can't be had; a test may change it between two calls.
 */
let refused: string;

const asset = (id: string): GalleryAsset => ({ id, uri: id, kind: 'image', durationMs: 0 });
/**
 * A timer fires only after the pending promise callbacks have run, so the state has taken in an
 * answer before a test looks at it.
 */
const settled = () => new Promise<void>((resolve) => setTimeout(resolve));

beforeEach(() => {
  readings = [];
  refused = '';
  // With no albums of its own the phone offers just the recent one, so any album chosen by a test
  // is missing from the list once albums are read again.
  vi.mocked(readAlbums).mockResolvedValue([]);
  vi.mocked(fileOfAsset).mockImplementation(async ({ id, uri }) => {
    if (refused.includes(id)) throw new Error('Gone');
    return uri;
  });
  vi.mocked(fetchRecentAssets).mockImplementation(
    (first, _allowVideo, album, after) =>
      new Promise<AssetPage>((resolve, reject) => {
        readings.push({
          first,
          album,
          after,
          answer(ids, endCursor) {
            resolve({ assets: [...ids].map(asset), endCursor: endCursor ?? null });
            return settled();
          },
          fail() {
            reject(new Error('No library'));
            return settled();
          },
        });
      }),
  );
});

const open = async (ids = 'abcdef', endCursor?: string) => {
  const picking = createPicking('', true);
  picking.read(true);
  await readings[0].answer(ids, endCursor);
  const shown = () =>
    picking
      .get()
      .assets.map(({ id }) => id)
      .join('');
  // A ring always toggles, and touch does so before its first await, so each letter sees the
  // selection that the one before it left.
  const pick = (ids: string) => [...ids].forEach((id) => void picking.touch(id, 'ring', 10, true));
  return { picking, shown, pick };
};

test('what comes for an album that is no longer shown is dropped', async () => {
  const { picking, shown } = await open('ab', '2');
  void picking.readMore();
  picking.showAlbum('trips');
  picking.showAlbum('home');
  // Answered newest first: without the check of the turn, the late pages of trips and of the first
  // list would replace or extend home's.
  const [, more, trips, home] = readings;
  await home.answer('xy', '5');
  await trips.answer('pq', '7');
  await more.answer('cd', '9');
  expect(shown()).toBe('xy');
  // Changes nothing: the page wanted before the switch was carried over, so home's second page was
  // asked for as soon as its first came.
  void picking.readMore();
  expect(readings[4]).toMatchObject({ album: 'home', after: '5' });
});

test('whoever reaches the end before the library has answered sees more, too', async () => {
  await open('ab', '2');
  const picking = createPicking('', true);
  picking.read(true);
  // The cursor is still null here, so nothing is fetched yet; the wish is remembered and met once
  // the first page has come.
  void picking.readMore();
  await readings[1].answer('ab', '2');
  await readings[2].answer('cd');
  expect(picking.get().assets).toHaveLength(4);
});

test('another album keeps of the selection what it shows at first', async () => {
  const { picking, pick } = await open();
  pick('fbd');
  picking.showAlbum('trips');
  await readings[1].answer('bcf');
  // The order is that of picking, not the album's, and d is gone because the new first page lacks
  // it.
  expect(picking.get().selection).toEqual(['f', 'b']);
});

test('read anew, the list goes as far down as it did and as something is picked', async () => {
  const { picking, shown, pick } = await open('abcd', '4');
  pick('cb');
  void picking.readMore();
  picking.read(true);
  const [, more, anew] = readings;
  // The picked c isn't among these five and the cursor says that there is more, so the page isn't
  // shown. Twice as many, 10, are wanted next, which the page size raises to 60.
  await anew.answer('xyzab', '5');
  await more.answer('ef', '6');
  expect(readings[3].first).toBeGreaterThanOrEqual(10);
  await readings[3].answer('xyzabc', '6');
  expect(picking.get().selection).toEqual(['c', 'b']);
  // The page that was on its way is asked for again, from the new place.
  expect(readings[4]).toMatchObject({ after: '6' });
  await readings[4].answer('d');
  expect(shown()).toBe('xyzabcd');

  picking.read(true);
  // Without a cursor there is nothing further down to look for c in, so it leaves the selection.
  await readings[5].answer('xyab');
  expect(picking.get().selection, 'what is gone').toEqual(['b']);
});

test('a list that can’t be read anew goes on from where it ended', async () => {
  const { picking, shown } = await open('ab', '2');
  picking.read(true);
  void picking.readMore();
  // The failed reading keeps the old assets and the cursor '2', from which the page wanted
  // meanwhile is then fetched.
  await readings[1].fail();
  await readings[2].answer('cd');
  expect(shown()).toBe('abcd');
});

test('an album of which nothing is left gives way to all photos', async () => {
  const { picking } = await open();
  picking.showAlbum('trips');
  await readings[1].answer('ab');
  // The reading of trips stays unanswered; the list of albums alone, in which trips is missing,
  // causes the switch.
  picking.read(true);
  await settled();
  expect(picking.get().album).toBeNull();
  expect(readings.at(-1)).toMatchObject({ album: null });
});

test('a page that fails changes nothing, and may be asked for again', async () => {
  const { picking, shown } = await open('ab', '2');
  void picking.readMore();
  void picking.readMore();
  // The second call returned at once, as a page was already on its way.
  expect(readings).toHaveLength(2);
  await readings[1].fail();
  void picking.readMore();
  // The b is known already, so only c is added, and the null cursor ends the list.
  await readings[2].answer('bc');
  expect(shown()).toBe('abc');
  void picking.readMore();
  expect(readings, 'after the last page').toHaveLength(3);

  picking.showAlbum('trips');
  await readings[3].fail();
  expect(shown()).toBe('abc');
  expect(picking.get().isLoading).toBe(false);
});

test('what can be had is sent in its order; a text tells when nothing can', async () => {
  const { picking, pick } = await open();
  pick('dab');
  refused = 'a';
  // One failure doesn't stop the others: a is left out, and d and b keep their order.
  expect((await picking.send())?.map(({ uri }) => uri)).toEqual(['d', 'b']);
  refused = 'abd';
  expect(await picking.send()).toBeUndefined();
  expect(picking.get()).toMatchObject({ error: 'Не удалось прикрепить медиа', isSending: false });
  // Any touch clears the error before it does anything else.
  pick('e');
  expect(picking.get().error).toBeNull();
});

test('while one photo is on its way into the preview no other goes there', async () => {
  const { picking } = await open();
  // The first tap marks its asset as resolving before it awaits, so the second finds the place
  // taken and gives up.
  const touches = [picking.touch('a', 'tap', 10, true), picking.touch('b', 'tap', 10, true)];
  expect((await Promise.all(touches)).map((picked) => picked?.uri)).toEqual(['a', undefined]);
  refused = 'c';
  expect(await picking.touch('c', 'tap', 10, true)).toBeUndefined();
  expect(picking.get().error).toBe('Не удалось прикрепить медиа');
});

test('nothing is sent or shown once the sheet has been closed', async () => {
  const { picking, pick } = await open();
  const preview = picking.touch('a', 'tap', 10, true);
  pick('ab');
  const sent = picking.send();
  // Comes before either promise has settled, so both results are handed to releaseOwnedCopy
  // instead of being returned.
  picking.end();
  expect(await Promise.all([preview, sent])).toEqual([undefined, undefined]);
});

test('after the preview the sheet is as it was left, and goes on reading from there', async () => {
  const { picking } = await open('abc', 'c');
  picking.showAlbum('sea');
  await readings[1].answer('def', 'f');
  // Has to follow the change of album, which sets the offset back to 0.
  picking.scrolled(300);
  picking.end();

  const again = createPicking('Закат', true, picking.left());
  again.read(true);
  // The state left behind wasn't loading, so the first read skips the assets and asks for the
  // albums only.
  expect(readings).toHaveLength(2);
  expect(again.offset()).toBe(300);
  void again.readMore();
  expect(readings[2]).toMatchObject({ album: 'sea', after: 'f' });
});
