/*
 * Decides whether the screen asks for the address book, and carries out the answer. On mounting it
 * puts together the permission, the stored consent and an earlier dismissal. Agreeing runs the
 * permission request and the upload through the store, while closing only notes the dismissal.
 */
import { useEffect, useState } from 'react';

import { captureError } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { deviceContactsSupported, getContactsPermission } from '@/platform/addressBook';
import { useAppDispatch } from '@/store/hooks';

import { shouldShowContactsBanner } from './prompt';
import { allowContactsUpload } from './sync';
import {
  clearContactsConsentDismissal,
  dismissContactsConsent,
  hasContactsUploadConsent,
  wasContactsConsentDismissed,
} from './syncState';

/** Whether the address book may be sent to the server: asked once for as long as the screen is there. */
export const useContactsQuestion = (onSynced: () => void) => {
  const dispatch = useAppDispatch();
  const [isAsking, setAsking] = useState(false);
  const [isBusy, setBusy] = useState(false);

  useEffect(() => {
    // The lookup may end after the screen has gone; its result is then dropped.
    let isMounted = true;
    isQuestionOpen().then(
      (isOpen) => isMounted && setAsking(isOpen),
      noted('ContactsPermissionBanner'),
    );
    return () => {
      isMounted = false;
    };
  }, []);

  const allow = async () => {
    setBusy(true);
    try {
      // True means that the system's permission was given in the same session, even if the upload
      // after it failed.
      if (await dispatch(allowContactsUpload())) onSynced();
    } catch (error) {
      noted('ContactsPermissionBanner.allow')(error);
    }
    setAsking(false);
  };
  // The question goes at once, without waiting for the storage. If the write fails, that is only
  // logged.
  const close = () => {
    setAsking(false);
    dismissContactsConsent().catch((error: unknown) => warnBg('contacts.dismiss', error));
  };

  return { isAsking, isBusy, allow, close };
};

const noted = (tag: string) => (error: unknown) => {
  warnBg(tag, error);
  captureError(error, 'contacts');
};

/**
 * The order matters: an outdated dismissal has to be cleared before it is read, or it would still
 * hide the question this time.
 */
const isQuestionOpen = async () => {
  const permission = await getContactsPermission();
  const hasConsent = await hasContactsUploadConsent();
  // Whoever allowed it in the system's settings has thought better of it.
  if (permission === 'granted' && !hasConsent) await clearContactsConsentDismissal();
  const dismissed = await wasContactsConsentDismissed();
  return shouldShowContactsBanner(hasConsent, {
    supported: deviceContactsSupported,
    permission,
    dismissed,
  });
};
