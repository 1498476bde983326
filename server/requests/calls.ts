import { listOf, record } from './check';
import { chatFields, sessionRequest } from './request';

export const callRequests = {
  getActiveCalls: sessionRequest({ chats: listOf(record(chatFields), 1) }, () => ({ calls: [] })),
};
