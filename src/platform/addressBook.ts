import { Contact, ContactField, getPermissionsAsync, requestPermissionsAsync } from 'expo-contacts';

import type { ContactsPermission, DeviceContact } from './addressBook.types';

export const deviceContactsSupported = true;

export const getContactsPermission = async (): Promise<ContactsPermission> => {
  const { granted, canAskAgain } = await getPermissionsAsync();
  if (granted) return 'granted';
  return canAskAgain ? 'undetermined' : 'denied';
};

export const requestContactsPermission = async () => (await requestPermissionsAsync()).granted;

const FIELDS = [
  ContactField.GIVEN_NAME,
  ContactField.FAMILY_NAME,
  ContactField.COMPANY,
  ContactField.PHONES,
  ContactField.EMAILS,
] as const;

export const fetchDeviceContacts = async (): Promise<DeviceContact[]> =>
  (await Contact.getAllDetails(FIELDS)).map(
    ({ id, givenName, familyName, company, phones, emails }) => ({
      id,
      firstName: givenName,
      lastName: familyName,
      company,
      phoneNumbers: phones,
      emails: emails?.map(({ address }) => ({ email: address })),
    }),
  );
