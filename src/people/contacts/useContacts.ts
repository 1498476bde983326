import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useRef, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';

import { subscribeOnline } from '../online';
import { loadContactsPage } from '../requests';
import { sortContacts } from '../search/rules';
import type { User } from '../types';

const PAGE = 200;
const MOST_CONTACTS = 1000;

/** All or nothing: half of them would pass for the whole. */
const loadContacts = (): AppThunk<Promise<User[] | null>> => async (dispatch, getState) => {
  /** By id: a new one moves others on to the next page while this one is on its way. */
  const contacts = new Map<number, User>();
  for (let offset = 0; offset < MOST_CONTACTS; offset += PAGE) {
    const page = await dispatch(loadContactsPage(PAGE, offset));
    if (!page) return null;
    for (const contact of page) contacts.set(contact.id, contact);
    if (page.length < PAGE) break;
  }
  const { online } = getState().presence;
  subscribeOnline([...contacts.keys()].filter((id) => !online.has(id)));
  return [...contacts.values()];
};

/**
 * Loads the contacts with every look at the screen and every return of the connection; until that works, the
 * list stays as it is. Null before the first time.
 */
export const useContacts = () => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const users = useAppSelector((state) => state.users.entities);
  const [loaded, setLoaded] = useState<User[] | null>(null);
  const latest = useRef(0);

  const reload = useCallback(async () => {
    const mine = ++latest.current;
    const contacts = await dispatch(loadContacts());
    if (contacts && mine === latest.current) setLoaded(contacts);
    return !!contacts;
  }, [dispatch]);
  useFocusEffect(
    useCallback(() => (isConnected ? keepTrying(reload) : undefined), [isConnected, reload]),
  );

  // Their names and photos may have changed since.
  const contacts = useMemo(
    () => loaded && sortContacts(loaded.map((contact) => users.get(contact.id) ?? contact)),
    [loaded, users],
  );
  return { contacts, reload };
};
