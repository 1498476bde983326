import { useEffect } from 'react';

import { useAppDispatch } from '@/store/hooks';

import { syncDeviceContacts } from './sync';

/** By then the chats are there, and the user looks at them. */
const DELAY_MS = 3000;

/** Draws nothing; stands beside the chat list and sends the address book once the start is over. */
export function ContactsSync() {
  const dispatch = useAppDispatch();
  useEffect(() => {
    const timer = setTimeout(() => void dispatch(syncDeviceContacts()), DELAY_MS);
    return () => clearTimeout(timer);
  }, [dispatch]);
  return null;
}
