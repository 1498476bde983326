import { chatKey, parseChatKey } from '@/store/chatKey';

import { between, text } from '../check';
import { chatFields, sessionRequest } from './request';

const milliseconds = between(Date.UTC(2020), Infinity);

export const draftRequests = {
  getDrafts: sessionRequest({}, (_, { person }) =>
    // Those that were sent or removed, too: another device may still hold an older text.
    [...person.drafts].map(([key, draft]) => ({ ...parseChatKey(key), ...draft })),
  ),

  saveDraft: sessionRequest(
    { ...chatFields, text, date: milliseconds },
    ({ chatId, chatType, text, date }, { backend, connection, person }) => {
      const key = chatKey(chatId, chatType);
      if ((person.drafts.get(key)?.date ?? 0) >= date) return;
      person.drafts.set(key, { text, date });
      const data = { chatId, chatType, text, date };
      backend.connections.push(person.id, { type: 'draft', data }, connection);
    },
  ),
};
