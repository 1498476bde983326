/** A browser has no address book: this one is made up, and whoever sits there may let the app read it. */
import type { ContactsPermission, DeviceContact } from './addressBook.types';

export const deviceContactsSupported = true;

/** What a phone's settings would hold: "granted", "denied", or nothing as long as it would ask. */
const ACCESS = 'phone:contacts_access';

export const getContactsPermission = async (): Promise<ContactsPermission> => {
  const access = localStorage.getItem(ACCESS);
  return access === 'granted' || access === 'denied' ? access : 'undetermined';
};

/** Like a phone, it asks once more after a first refusal. */
export const requestContactsPermission = async () => {
  const access = await getContactsPermission();
  if (access !== 'undetermined') return access === 'granted';
  const isAllowed = confirm('Разрешить приложению доступ к контактам?');
  const isRefusedAgain = localStorage.getItem(ACCESS) === 'refused';
  localStorage.setItem(ACCESS, isAllowed ? 'granted' : isRefusedAgain ? 'denied' : 'refused');
  return isAllowed;
};

export const fetchDeviceContacts = async (): Promise<DeviceContact[]> => [
  {
    id: '1',
    firstName: 'Максим',
    phoneNumbers: [{ number: '+7 000 000-00-02' }],
    emails: [{ email: 'maxim@example.com' }],
  },
  { id: '2', firstName: 'Мама', phoneNumbers: [{ number: '+70000000003' }] },
  { id: '3', company: 'Автосервис', phoneNumbers: [{ number: '8 800 000-00-00' }] },
  { id: '4', firstName: 'Олег', lastName: 'Письма', emails: [{ email: 'oleg@example.com' }] },
];
