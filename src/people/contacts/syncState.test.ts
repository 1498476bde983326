// @vitest-environment jsdom
import { cacheStorage } from '@/lib/storage';

import { clearContactsSyncState } from './syncState';

/**
 * In the order in which clearContactsSyncState empties them; the expected values below rely on it.
 */
const KEYS = ['contacts_book_hash_v2', 'contacts_upload_consent', 'contacts_consent_dismissed'];

test('one key that cannot be written keeps neither the others nor its failure back', async () => {
  for (const key of KEYS) await cacheStorage.set(key, '1');
  const fault = new Error('disk full');
  // Only the first write fails, that of the fingerprint. It keeps its '1', while the two after it
  // are emptied.
  vi.spyOn(cacheStorage, 'set').mockRejectedValueOnce(fault);
  await expect(clearContactsSyncState()).rejects.toBe(fault);
  expect(await Promise.all(KEYS.map(cacheStorage.get))).toEqual(['1', '', '']);
});
