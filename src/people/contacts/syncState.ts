import { cacheStorage } from '@/lib/storage';

/** The book last uploaded, the user's consent to that, and whether they closed the question. */
const KEYS = ['contacts_book_hash_v2', 'contacts_upload_consent', 'contacts_consent_dismissed'];

/** The next user has to be asked again. A failure is reported only after every key was tried. */
export const clearContactsSyncState = async () => {
  const failures: unknown[] = [];
  for (const key of KEYS) {
    await cacheStorage.set(key, '').catch((error: unknown) => failures.push(error));
  }
  if (failures.length) throw failures[0];
};
