/*
 * Takes a draft pushed by the server, read by its fields, and passes it to `draftReceived`, which
 * settles it against a local edit before the store.
 */
import { asNumber, asText } from '@/lib/readers';
import { chatFields } from '@/store/chatKey';
import { type EventHandlers, on } from '@/store/onEvent';

import { draftReceived } from './requests';

export const draftEvents: EventHandlers = {
  draft: on({ ...chatFields, text: asText, date: asNumber }, (draft, { dispatch }) =>
    dispatch(draftReceived(draft)),
  ),
};
