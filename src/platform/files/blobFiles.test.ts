/*
 * Checks that a blob's address outlives being let go of by a moment, then stops working.
 */
import { resolveObjectURL } from 'node:buffer';

import { keepBlob, letGoOf } from './blobFiles';

test('a picture that goes in the moment in which it is shown still finds its file', async () => {
  const uri = keepBlob(new Blob(['picture']));
  // Runs as a microtask, before the timer that revokes the address.
  const lookUp = Promise.resolve().then(() => resolveObjectURL(uri));
  letGoOf(uri);
  expect(await lookUp).toBeDefined();
  await expect.poll(() => resolveObjectURL(uri)).toBeUndefined();
});
