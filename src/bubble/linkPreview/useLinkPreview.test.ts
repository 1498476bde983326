// @vitest-environment jsdom
import { act } from 'react';

import { config } from '@/lib/config';
import { createStore } from '@/store/store';

import { unfurlActions, type PageFacts } from './slice';
import { useLinkPreview } from './useLinkPreview';
import { renderHook } from '../../../test/renderHook';

// What the service finds is put into the store by hand.
beforeAll(() => Object.assign(config, { apiBaseUrl: '' }));

test('shows the page of the first link once there is something to show', async () => {
  const store = createStore();
  const url = 'https://www.a.ru/?b=1&c=2';
  const find = (preview: PageFacts) =>
    act(async () => store.dispatch(unfurlActions.resolved({ url, preview })));
  // The entity has to be decoded before the link is looked up, or the address would not match the
  // key in the store. The comma ends the first link, and the second link is ignored.
  const text = 'Тут: www.a.ru/?b=1&amp;c=2, https://b.ru';
  const { result, render } = await renderHook(store, useLinkPreview, text);
  const found = { raw: 'www.a.ru/?b=1&c=2', url, preview: null };
  expect(result.current).toEqual(found);

  // The entry is done now, but a site name alone makes no card, so the result stays as it was.
  await find({ siteName: 'А' });
  expect(result.current).toEqual(found);

  const preview = { siteName: 'А', title: 'Б' };
  await find(preview);
  expect(result.current).toEqual({ ...found, preview });

  // A text without a link clears all three fields, though the store still holds the entry.
  await render('Ничего');
  expect(result.current).toEqual({ raw: null, url: null, preview: null });
});
