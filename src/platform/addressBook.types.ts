/** An entry of the phone's address book. */
export interface DeviceContact {
  id?: string;
  firstName?: string | null;
  lastName?: string | null;
  company?: string | null;
  phoneNumbers?: readonly { number?: string | null }[];
  emails?: readonly { email?: string | null }[];
}

/** `undetermined` as long as the system would still ask. */
export type ContactsPermission = 'granted' | 'undetermined' | 'denied';
