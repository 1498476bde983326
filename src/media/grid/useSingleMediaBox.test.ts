// @vitest-environment jsdom
import { act } from 'react';
import { Image } from 'react-native';

import { createStore } from '@/store/store';

import { useSingleMediaBox } from './useSingleMediaBox';
import { renderHook } from '../../../test/renderHook';

const photo = (size: object = {}) => [
  { type: 'image' as const, url: 'https://a.ru/1.png', ...size },
];

it('measures a photo of unknown size once, and then keeps its box', async () => {
  let answer = (_width: number, _height: number) => {};
  const getSize = vi.spyOn(Image, 'getSize').mockImplementation(((
    _: string,
    found: typeof answer,
  ) => {
    answer = found;
  }) as never);

  const { result, render } = await renderHook(createStore(), useSingleMediaBox, photo(), 400);
  expect(result.current).toMatchObject({ usedFallbackRatio: true });
  await act(async () => answer(60, 40));
  const box = { width: 120, height: 80, fit: 'contain', usedFallbackRatio: false };
  expect(result.current).toEqual(box);

  await render(photo({ width: 60, height: 60 }), 400);
  expect(result.current).toEqual(box);

  const again = await renderHook(createStore(), useSingleMediaBox, photo(), 400);
  expect(again.result.current).toEqual(box);
  expect(getSize).toHaveBeenCalledTimes(1);
});
