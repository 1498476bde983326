// @vitest-environment jsdom
import { act } from 'react';

import { keepBlob, letGoOf } from '@/platform/files/blobFiles';
import { createStore } from '@/store/store';

import { useOwnFile } from './useOwnFile';
import { renderHook } from '../../../test/renderHook';

// The sent address becomes the server's name for the clip, while the own file stays current until
// a lookup finds it gone.
test('an own clip is played from its file for as long as that is there', async () => {
  const own = { uri: keepBlob(new Blob(['sound'])), durationMs: 900, waveform: [1] };
  const sent = { uri: '/sent.m4a', durationMs: 1000, waveform: [2] };
  const { result, render, unmount } = await renderHook(createStore(), useOwnFile, own);
  await render(sent);
  expect(result.current.clip).toEqual(own);
  expect(await result.current.findClip()).toEqual(own);
  // The hook isn't told of this: the own clip stays current until findClip looks for its file and
  // drops it.
  letGoOf(own.uri);
  await act(async () => expect(await result.current.findClip()).toEqual(sent));
  expect(result.current.clip).toEqual(sent);
  await unmount();
});

test('a clip that takes its place in the message is played itself', async () => {
  const clip = (uri: string) => ({ uri });
  const { result, render, unmount } = await renderHook(createStore(), useOwnFile, clip('blob:1'));
  // The first address is kept as the server's name for blob:1; the second differs from that name,
  // so the own clip is dropped.
  for (const uri of ['/sent.m4a', '/other.m4a']) await render(clip(uri));
  expect(result.current.clip).toEqual(clip('/other.m4a'));
  await unmount();
});
