/*
 * Turns one raw row of a people search into a `UserSearchHit`, field by field.
 */
import {
  asFlag,
  asId,
  asNumber,
  asOpenRecord,
  asText,
  eitherOf,
  orNull,
  type Reader,
} from '@/lib/readers';

import type { UserSearchHit } from './types';

const asFields = asOpenRecord(
  {
    id: asId,
    display_name: asText,
    first_name: asText,
    last_name: asText,
    photo_small: asText,
    handle: orNull(asText),
    joined_date: eitherOf(asNumber, asText),
    isAuthenticAccount: asFlag,
  },
  'id',
);

/**
 * Lies under the fields that were read, so a text that came wins: with only `first_name` 'Ян'
 * given, the other three are ''.
 */
const BARE = { display_name: '', first_name: '', last_name: '', photo_small: '' };

/** Texts that the server leaves out, or sends in another form, are empty. */
export const asUserHit: Reader<UserSearchHit> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields };
};
