import type { DeviceContact } from '@/platform/addressBook.types';

/** A contact as the server takes it. */
export interface MobileContact {
  recordID: string;
  phoneNumbers: { number: string }[];
  givenName?: string;
  familyName?: string;
  company?: string;
  emailAddresses?: { email: string }[];
}

const filled = (texts: (string | null | undefined)[] = []) =>
  texts.flatMap((text) => text?.trim() || []);

/** Only those with a phone number: the server finds nobody by anything else. */
export const toWireContacts = (deviceContacts: readonly DeviceContact[]): MobileContact[] =>
  deviceContacts.flatMap(({ id, firstName, lastName, company, phoneNumbers, emails }) => {
    const numbers = filled(phoneNumbers?.map(({ number }) => number));
    const addresses = filled(emails?.map(({ email }) => email));
    if (!numbers.length) return [];
    return {
      recordID: id ?? '',
      phoneNumbers: numbers.map((number) => ({ number })),
      ...(firstName && { givenName: firstName }),
      ...(lastName && { familyName: lastName }),
      ...(company && { company }),
      ...(addresses.length && { emailAddresses: addresses.map((email) => ({ email })) }),
    };
  });

const lineOf = (contact: MobileContact) => {
  const { recordID, givenName = '', familyName = '', company = '' } = contact;
  const numbers = contact.phoneNumbers.map(({ number }) => number);
  const addresses = (contact.emailAddresses ?? []).map(({ email }) => email);
  return JSON.stringify([recordID, givenName, familyName, company, numbers, addresses]);
};

/** Tells whether the book has changed, whatever order the phone lists it in: FNV-1a over UTF-16 units. */
export const bookFingerprint = (contacts: readonly MobileContact[]) => {
  const text = contacts.map(lineOf).sort().join('\n');
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return (hash >>> 0).toString(16);
};
