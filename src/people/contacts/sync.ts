import { captureError } from '@/lib/clientLog';
import { getDeviceUuid } from '@/lib/device';
import { isRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { warnBg } from '@/lib/warnBg';
import {
  deviceContactsSupported,
  fetchDeviceContacts,
  getContactsPermission,
  requestContactsPermission,
} from '@/platform/addressBook';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { bookFingerprint, toWireContacts } from './book';
import {
  contactsSyncLatch,
  dismissContactsConsent,
  grantContactsUploadConsent,
  hasContactsUploadConsent,
  keepUploadedBook,
  resetContactsSyncLatch,
  uploadedBook,
} from './syncState';

/** Nothing when it may not be read, or can't. */
const readDeviceBook = async () => {
  try {
    if ((await getContactsPermission()) !== 'granted') return null;
    return toWireContacts(await fetchDeviceContacts());
  } catch (error) {
    captureError(error, 'contacts');
    return null;
  }
};

/**
 * Sends the address book to the server if the user has agreed to that and it has changed; `force` sends an
 * unchanged one, too. Tells whether the server has taken it. Never fails.
 */
export const syncDeviceContacts =
  (force = false): AppThunk<Promise<boolean>> =>
  async (_dispatch, getState) => {
    // What one user has agreed to must not go out, or be noted, in the name of the next.
    const isSameSession = sessionMark(getState);
    try {
      if (!deviceContactsSupported || (!force && contactsSyncLatch.isSet())) return false;
      if (!(await hasContactsUploadConsent())) return false;
      const contacts = await readDeviceBook();
      if (!contacts) return false;
      const fingerprint = bookFingerprint(contacts);
      const isKnown = !force && contacts.length > 0 && (await uploadedBook()) === fingerprint;
      const deviceId = await getDeviceUuid();
      if (!isSameSession()) return false;
      if (!contacts.length || isKnown) {
        contactsSyncLatch.set();
        return false;
      }
      const { ok, raw, error } = await request('saveMobileContacts', { deviceId, contacts });
      if (error || !isSameSession()) return false;
      contactsSyncLatch.set();
      if (!ok || !isRecord(raw)) return false;
      await keepUploadedBook(fingerprint);
      return true;
    } catch (error) {
      warnBg('syncDeviceContacts', error);
      return false;
    }
  };

/** The user agrees, and the system asks them for its own permission. Tells whether they gave that, too. */
export const allowContactsUpload = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const isSameSession = sessionMark(getState);
  const isAllowed = await requestContactsPermission();
  // The system's question can stay open for long.
  if (!isSameSession()) return false;
  if (!isAllowed) {
    dismissContactsConsent().catch((error: unknown) => warnBg('contacts.dismiss', error));
    return false;
  }
  await grantContactsUploadConsent();
  resetContactsSyncLatch();
  await dispatch(syncDeviceContacts(true));
  return true;
};
