/*
 * Pins down which device contacts become wire contacts and which fingerprint a list of those gets.
 */
import { bookFingerprint, toWireContacts } from './book';

const PHONE = [{ number: '123' }];

test('only contacts with a number are sent, without blanks and empty fields', () => {
  const sent = toWireContacts([
    { id: '7', firstName: ' Аня ', lastName: '', phoneNumbers: [{ number: ' +7 900 ' }, {}] },
    { firstName: 'Почта', emails: [{ email: 'a@b.c' }], phoneNumbers: [{ number: ' ' }] },
    { company: 'ООО', phoneNumbers: PHONE, emails: [{ email: ' a@b.c ' }, { email: ' ' }] },
    { id: '8', phoneNumbers: PHONE, emails: [{ email: null }] },
  ]);
  // Compared as text because toEqual would let a key with the value undefined pass, and the order
  // of the keys counts here, too.
  expect(JSON.stringify(sent)).toBe(
    JSON.stringify([
      { recordID: '7', phoneNumbers: [{ number: '+7 900' }], givenName: ' Аня ' },
      {
        recordID: '',
        phoneNumbers: PHONE,
        company: 'ООО',
        emailAddresses: [{ email: 'a@b.c' }],
      },
      { recordID: '8', phoneNumbers: PHONE },
    ]),
  );
});

test('the fingerprint is that of earlier versions, and the same in any order', () => {
  const plain = { recordID: '1', phoneNumbers: PHONE };
  const named = { ...plain, givenName: 'Аня' };
  // Fixed values, since the fingerprint is kept in storage between runs: another formula would
  // match no stored one, and unchanged books would be sent again.
  expect(bookFingerprint([plain])).toBe('d38e5c8c');
  expect(bookFingerprint([named])).toBe('aa9a18a');
  expect(bookFingerprint([plain, named])).toBe(bookFingerprint([named, plain]));
});
