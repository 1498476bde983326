import { asNumber, asText } from '@/lib/readers';
import { chatFields } from '@/store/chatKey';
import { type EventHandlers, on } from '@/sync/onEvent';

import { draftsActions } from './slice';

export const draftEvents: EventHandlers = {
  draft: on({ ...chatFields, text: asText, date: asNumber }, (draft, { dispatch }) =>
    dispatch(draftsActions.applyRemote(draft)),
  ),
};
