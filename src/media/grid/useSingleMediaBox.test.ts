// @vitest-environment jsdom
import { act } from 'react';
import { Image } from 'react-native';

import { createStore } from '@/store/store';

import { useMediaGroupBox } from './album/useMediaGroupBox';
import { useSingleMediaBox } from './useSingleMediaBox';
import { renderHook } from '../../../test/renderHook';

const photo = (size: object = {}) => [
  { type: 'image' as const, url: 'https://a.ru/1.png', ...size },
];

it('measures a photo of unknown size once, and then keeps its box', async () => {
  // Holds the success callback of `getSize`, so that the test decides when the measurement
  // arrives.
  let answer = (_width: number, _height: number) => {};
  const getSize = vi.spyOn(Image, 'getSize').mockImplementation(((
    _: string,
    found: typeof answer,
  ) => {
    answer = found;
  }) as never);

  const { result, render } = await renderHook(createStore(), useSingleMediaBox, photo(), 400);
  // Until the answer comes, the box is made from the fallback ratio.
  expect(result.current).toMatchObject({ usedFallbackRatio: true });
  await act(async () => answer(60, 40));
  // The measured 60 by 40 is enlarged by the factor 2.
  const box = { width: 120, height: 80, fit: 'contain', usedFallbackRatio: false };
  expect(result.current).toEqual(box);

  // The address is the same, so the size now declared comes too late: the one kept first wins.
  await render(photo({ width: 60, height: 60 }), 400);
  expect(result.current).toEqual(box);

  // A new mount with a new store has nothing kept in its state. It finds the size in the module's
  // map, which is why one measurement is enough.
  const again = await renderHook(createStore(), useSingleMediaBox, photo(), 400);
  expect(again.result.current).toEqual(box);
  expect(getSize).toHaveBeenCalledTimes(1);
});

/**
 * Both hooks run on each render, as React requires; the single box is null for several items, and
 * then the album's counts.
 */
const use = (...args: Parameters<typeof useSingleMediaBox>) => {
  const [single, album] = [useSingleMediaBox(...args), useMediaGroupBox(...args)];
  return single ?? album;
};

it.each([1, 2])(
  '%i: the box of an own file stays with the server’s copy, not with another',
  async (count) => {
    const sized = (url: string, width: number, localUri?: string) =>
      Array.from({ length: count }, () => ({
        type: 'image' as const,
        url,
        width,
        height: 400,
        localUri,
      }));
    // Mounts afresh, which gives the box these items get with no earlier size to hold on to.
    const box = async (items: ReturnType<typeof sized>) =>
      (await renderHook(createStore(), use, items, 400)).result.current;

    const own = sized('blob:1', 300, 'blob:1');
    const { result, render } = await renderHook(createStore(), use, own, 400);
    // The server's copy declares 800 by 400 instead of 300 by 400, but `localUri` still names the
    // item, so the first shape stays.
    await render(sized('/1.jpg', 800, 'blob:1'), 400);
    expect(result.current).toEqual(await box(own));
    // Without `localUri` the name comes from the new address, and the kept size no longer applies.
    const other = sized('/2.jpg', 800);
    await render(other, 400);
    expect(result.current).toEqual(await box(other));
    // Guards the comparison above: if both shapes gave equal boxes, the test would prove nothing.
    expect(result.current).not.toEqual(await box(own));
  },
);

it.each(['id', 'videoId'])('the box of a video stays when it can be played: %s', async (name) => {
  const video = (url: string | null, size = {}) => [
    { type: 'video' as const, [name]: 7, url, ...size },
  ];
  // No address yet, but a declared size, which is enough for a box.
  const waiting = video(null, { width: 500, height: 900 });
  const { result, render } = await renderHook(createStore(), useSingleMediaBox, waiting, 400);
  const box = result.current;
  // Otherwise two nulls would pass as a box that stayed.
  expect(box).not.toBeNull();
  // The playable video declares no size, so its box can come only from the kept one.
  await render(video('/7.mp4'), 400);
  expect(result.current).toEqual(box);
});
