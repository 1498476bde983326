import { cacheStorage } from '@/lib/storage';

const BOOK_KEY = 'contacts_book_hash_v2';
const CONSENT_KEY = 'contacts_upload_consent';
const DISMISSED_KEY = 'contacts_consent_dismissed';

/** In this run of the app the server has answered already, or there was nothing to tell it. */
let hasSynced = false;
/** Holds even if the storage won't forget the consent. */
let isConsentGone = false;

export const contactsSyncLatch = {
  isSet: () => hasSynced,
  set() {
    hasSynced = true;
  },
};

export const resetContactsSyncLatch = () => {
  hasSynced = false;
};

const isOn = async (key: string) => (await cacheStorage.get(key).catch(() => null)) === '1';

export const hasContactsUploadConsent = async () => !isConsentGone && (await isOn(CONSENT_KEY));

export const grantContactsUploadConsent = async () => {
  await cacheStorage.set(CONSENT_KEY, '1');
  isConsentGone = false;
};

const revokeContactsUploadConsent = () => {
  isConsentGone = true;
  return cacheStorage.set(CONSENT_KEY, '');
};

/** The user has closed the question, or refused the permission. */
export const wasContactsConsentDismissed = () => isOn(DISMISSED_KEY);
export const dismissContactsConsent = () => cacheStorage.set(DISMISSED_KEY, '1');
export const clearContactsConsentDismissal = () => cacheStorage.set(DISMISSED_KEY, '');

/** The fingerprint of the book that the server has. */
export const uploadedBook = () => cacheStorage.get(BOOK_KEY);
export const keepUploadedBook = (fingerprint: string) => cacheStorage.set(BOOK_KEY, fingerprint);

/** The next user has to be asked again. A failure is reported only after everything was tried. */
export const clearContactsSyncState = async () => {
  resetContactsSyncLatch();
  const failures: unknown[] = [];
  for (const clear of [
    () => keepUploadedBook(''),
    revokeContactsUploadConsent,
    clearContactsConsentDismissal,
  ]) {
    await clear().catch((error: unknown) => failures.push(error));
  }
  if (failures.length) throw failures[0];
};
